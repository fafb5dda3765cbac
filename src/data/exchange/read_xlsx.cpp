#include "data/errors.h"
#include "data/exchange/read_table.h"
#include "l10n/l10n.h"

#include <QRegularExpression>
#include <charconv>
#include <cmath>
#include <exception>
#include <expat.h>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <zip.h>

namespace {

struct Close {
    void operator()(zip_t* zip) const { zip_discard(zip); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
    void operator()(XML_Parser parser) const { XML_ParserFree(parser); }
};

[[noreturn]] void refuse() {
    throw ShopFormatError(
        tr("This is not an Excel workbook (.xlsx). Save the list as CSV or XLSX and try again."));
}

// One part of the workbook, read while it is unpacked. Names are told without their prefix.
class Part {
public:
    virtual ~Part() = default;
    void read(zip_t* zip, zip_uint64_t index) {
        const std::unique_ptr<zip_file_t, Close> file(zip_fopen_index(zip, index, 0));
        if (!file) refuse();
        XML_SetUserData(parser.get(), this);
        XML_SetElementHandler(parser.get(), begin, end);
        XML_SetCharacterDataHandler(parser.get(), characters);
        // Workbooks have none, and what it declares can grow without end.
        XML_SetStartDoctypeDeclHandler(
            parser.get(), [](void* self, auto...) { XML_StopParser(of(self).parser.get(), false); });
        constexpr int piece = 1 << 16;
        qint64 unpacked = 0;
        for (zip_int64_t got = 1; got > 0;) {
            void* buffer = XML_GetBuffer(parser.get(), piece);
            got = buffer ? zip_fread(file.get(), buffer, piece) : -1;
            if (got < 0) refuse();
            if ((unpacked += got) > largestTableFile) refuseLargeTable();
            const auto status = XML_ParseBuffer(parser.get(), int(got), got == 0);
            if (error) std::rethrow_exception(error);
            if (status != XML_STATUS_OK) refuse();
        }
    }

protected:
    virtual void begins(std::string_view element, const char** attributes) = 0;
    virtual void ends(std::string_view element) = 0;

    // Texts are made of runs; phonetic guides beside them aren't part of them.
    void beginsRun(std::string_view element) {
        if (element == "rPh") guide = true;
        if (element == "t") listening = !guide;
    }
    void endsRun(std::string_view element) {
        if (element == "rPh") guide = false;
        if (element == "t") listening = false;
    }
    std::string text;
    bool listening = false;

private:
    static Part& of(void* self) { return *static_cast<Part*>(self); }
    static std::string_view plain(std::string_view name) { return name.substr(name.find(':') + 1); }
    // Errors must not pass through the parser.
    template <class Step> void attempt(Step step) {
        if (error) return;
        try {
            step();
        } catch (...) {
            error = std::current_exception();
            XML_StopParser(parser.get(), false);
        }
    }
    static void begin(void* self, const char* name, const char** attributes) {
        of(self).attempt([&] { of(self).begins(plain(name), attributes); });
    }
    static void end(void* self, const char* name) {
        of(self).attempt([&] { of(self).ends(plain(name)); });
    }
    static void characters(void* self, const char* text, int length) {
        if (of(self).listening) of(self).text.append(text, size_t(length));
    }

    std::unique_ptr<XML_ParserStruct, Close> parser{XML_ParserCreate(nullptr)};
    std::exception_ptr error;
    bool guide = false;
};

// The texts that cells share: each cell has the number of its own.
class SharedTexts : public Part {
public:
    const QStringList& all() const { return texts; }

private:
    void begins(std::string_view element, const char**) override {
        if (element == "si") text.clear();
        beginsRun(element);
    }
    void ends(std::string_view element) override {
        endsRun(element);
        if (element != "si") return;
        if (texts.size() == mostTexts) refuseLargeTable();
        texts << trimmedCell(QString::fromUtf8(text));
    }
    static constexpr qsizetype mostTexts = 10'000'000;
    QStringList texts;
};

enum class CellType { number, shared, inlineText, yesNo, asItStands };

CellType typeOf(std::string_view name) {
    if (name == "s") return CellType::shared;
    if (name == "inlineStr") return CellType::inlineText;
    if (name == "b") return CellType::yesNo;
    return name == "str" || name == "e" || name == "d" ? CellType::asItStands : CellType::number;
}

struct NumberText {
    QString text;
    bool thousandths = false;
};

// Digits, perhaps with a point among them, that stand as people write them. Most numbers do.
bool isPlain(std::string_view value) {
    if (value.size() > 15 || value.empty() || (value[0] == '0' && value.size() > 1 && value[1] != '.'))
        return false;
    size_t point = std::string_view::npos;
    for (size_t i = 0; i < value.size(); ++i)
        if (value[i] == '.' && point == std::string_view::npos)
            point = i;
        else if (value[i] < '0' || value[i] > '9')
            return false;
    const bool whole = point == std::string_view::npos;
    return whole || (point > 0 && value.size() - point <= 11 && value.back() != '0' && value.back() != '.');
}

// The shortest usual way to write it: 2.5E-3 is 0.0025, and 0.30000000000000004 is 0.3.
QString usualText(const std::string& value) {
    if (isPlain(value)) return QString::fromLatin1(value);
    bool isNumber = false;
    const double number = QByteArray::fromStdString(value).toDouble(&isNumber);
    if (!isNumber || !std::isfinite(number) || std::fabs(number) >= 1e15)
        return trimmedCell(QString::fromUtf8(value));
    if (number == std::trunc(number)) return QString::number(qint64(number));
    QString text = QString::number(number, 'f', 10);
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return text;
}

NumberText numberText(const std::string& value) {
    const QString text = usualText(value);
    return {text, text.size() > 4 && text[text.size() - 4] == '.'};
}

// AA12 is 26; none for what lies beyond the last column, XFD.
std::optional<qsizetype> columnOf(std::string_view reference) {
    qsizetype number = 0;
    for (const char c : reference) {
        const char letter = char(c & ~0x20);
        if (letter < 'A' || letter > 'Z') break;
        number = number * 26 + letter - 'A' + 1;
        if (number > 16384) return {};
    }
    return number ? std::optional(number - 1) : std::nullopt;
}

class Sheet : public Part {
public:
    explicit Sheet(const QStringList& shared)
        : shared(shared) {}
    Table take() { return table.take(); }

private:
    void begins(std::string_view element, const char** attributes) override {
        if (element == "row") {
            inRow = true;
            next = 0;
        } else if (element == "c")
            beginCell(attributes);
        else if (element == "v" && !hasValue && type != CellType::inlineText) {
            text.clear();
            listening = true;
        } else if (!hasValue)
            beginsRun(element);
    }

    void ends(std::string_view element) override {
        if (element == "row") {
            table.endRow();
            inRow = false;
        } else if (element == "c" && inRow)
            endCell();
        else if (element == "v" && listening) {
            listening = false;
            hasValue = true;
        } else
            endsRun(element);
    }

    void beginCell(const char** attributes) {
        column = next;
        type = CellType::number;
        text.clear();
        hasValue = false;
        for (; *attributes; attributes += 2) {
            const std::string_view name = attributes[0];
            if (name == "t")
                type = typeOf(attributes[1]);
            else if (name == "r")
                column = columnOf(attributes[1]);
        }
    }

    void endCell() {
        if (!column || *column >= 16384) return;
        const bool beyondEnd = *column >= next;
        next = std::max(next, *column + 1);
        NumberText cell = cellText();
        if (!cell.text.isEmpty() || !beyondEnd) table.put(*column, std::move(cell.text), cell.thousandths);
    }

    NumberText cellText() const {
        if (!hasValue) return {trimmedCell(QString::fromUtf8(text))};
        switch (type) {
        case CellType::number: return numberText(text);
        case CellType::shared: {
            size_t index = 0;
            const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), index);
            const bool isIndex = problem == std::errc() && index < size_t(shared.size());
            return {isIndex ? shared[qsizetype(index)] : QString()};
        }
        case CellType::yesNo: return {text == "1" ? "TRUE" : "FALSE"};
        case CellType::inlineText:
        case CellType::asItStands: break;
        }
        return {trimmedCell(QString::fromUtf8(text))};
    }

    const QStringList& shared;
    TableInMaking table;
    CellType type = CellType::number;
    std::optional<qsizetype> column; // none: beyond the last one
    qsizetype next = 0;              // where a cell without a reference stands
    bool inRow = false, hasValue = false;
};

using Archive = std::unique_ptr<zip_t, Close>;

Archive openArchive(const QByteArray& bytes) {
    zip_source_t* source =
        zip_source_buffer_create(bytes.constData(), zip_uint64_t(bytes.size()), 0, nullptr);
    Archive zip(source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr);
    if (zip) return zip;
    zip_source_free(source);
    refuse();
}

// By name, as some programs write capitals and backslashes.
std::map<QString, zip_uint64_t> partsOf(zip_t* zip) {
    std::map<QString, zip_uint64_t> parts;
    const zip_int64_t count = zip_get_num_entries(zip, 0);
    for (zip_uint64_t i = 0; i < zip_uint64_t(count); ++i) {
        zip_stat_t stat;
        if (zip_stat_index(zip, i, 0, &stat) != 0 || !(stat.valid & ZIP_STAT_NAME)) continue;
        if (stat.valid & ZIP_STAT_ENCRYPTION_METHOD && stat.encryption_method != ZIP_EM_NONE)
            throw ShopFormatError(
                tr("The file is protected with a password. Save it without one and try again."));
        QString name = QString::fromUtf8(stat.name).replace('\\', '/').toLower();
        while (name.startsWith('/')) name.remove(0, 1);
        parts[name] = i;
    }
    return parts;
}

std::optional<zip_uint64_t> firstSheet(const std::map<QString, zip_uint64_t>& parts) {
    static const QRegularExpression sheet("^xl/worksheets/sheet(\\d*)\\.xml$");
    std::map<qint64, zip_uint64_t> sheets;
    for (const auto& [name, index] : parts)
        if (const auto match = sheet.match(name); match.hasMatch())
            sheets.emplace(match.captured(1).toLongLong(), index);
    return sheets.empty() ? std::nullopt : std::optional(sheets.begin()->second);
}

} // namespace

Table readXlsx(const QByteArray& bytes) {
    const Archive zip = openArchive(bytes);
    const auto parts = partsOf(zip.get());
    const auto first = firstSheet(parts);
    if (!first) refuse();

    SharedTexts shared;
    if (const auto part = parts.find("xl/sharedstrings.xml"); part != parts.end())
        shared.read(zip.get(), part->second);
    Sheet sheet(shared.all());
    sheet.read(zip.get(), *first);
    return sheet.take();
}
