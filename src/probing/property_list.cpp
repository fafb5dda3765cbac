#include "probing/property_list.h"

#include <QXmlStreamReader>

namespace {
constexpr int deepest = 100;
constexpr qsizetype longest = 16 * 1024 * 1024;

struct Unreadable {};

QVariant wholeNumber(const QString& text) {
    bool isNumber = false;
    const bool hex =
        text.startsWith("0x", Qt::CaseInsensitive) || text.startsWith("-0x", Qt::CaseInsensitive);
    const qlonglong number = text.toLongLong(&isNumber, hex ? 16 : 10);
    return isNumber ? QVariant(number) : QVariant(text);
}

QVariant realNumber(const QString& text) {
    bool isNumber = false;
    const double number = text.toDouble(&isNumber);
    return isNumber ? QVariant(number) : QVariant(text);
}

class PlistReader {
public:
    explicit PlistReader(const QString& text)
        : xml(text) {}

    QVariant read() {
        if (!xml.readNextStartElement() || !xml.readNextStartElement()) throw Unreadable();
        return value(0);
    }

private:
    QVariant value(int depth) {
        if (depth > deepest || !xml.attributes().isEmpty()) throw Unreadable();
        const QString kind = xml.name().toString();
        if (kind == "dict") return dict(depth);
        if (kind == "array") return array(depth);
        const QString content = text();
        if (kind == "string" || kind == "date") return content;
        if (kind == "data") return QString(content).remove(' ').remove('\n').remove('\t').remove('\r');
        if (kind == "integer") return content.isEmpty() ? QVariant(0LL) : wholeNumber(content.trimmed());
        if (kind == "real") return content.isEmpty() ? QVariant(0.0) : realNumber(content.trimmed());
        if ((kind == "true" || kind == "false") && content.isEmpty()) return kind == "true";
        throw Unreadable();
    }

    QVariantMap dict(int depth) {
        QVariantMap map;
        while (xml.readNextStartElement()) {
            if (xml.name() != u"key") throw Unreadable();
            const QString key = text();
            if (!xml.readNextStartElement()) throw Unreadable();
            map[key] = value(depth + 1);
        }
        if (xml.hasError()) throw Unreadable();
        return map;
    }

    QVariantList array(int depth) {
        QVariantList list;
        while (xml.readNextStartElement()) list += value(depth + 1);
        if (xml.hasError()) throw Unreadable();
        return list;
    }

    QString text() {
        const QString content = xml.readElementText();
        if (xml.hasError()) throw Unreadable();
        return content;
    }

    QXmlStreamReader xml;
};

// Phones put into their texts what XML forbids.
QString withoutControls(QString text) {
    for (QChar& c : text)
        if ((c < ' ' && c != '\n' && c != '\r' && c != '\t') || c.unicode() >= 0xFFFE) c = ' ';
    return text;
}
} // namespace

QVariant parsePlistXml(const QString& text) {
    // Without what comes before, the text can't declare entities either.
    const qsizetype start = text.indexOf("<plist");
    if (start < 0 || text.size() > longest) return {};
    try {
        return PlistReader(withoutControls(text.mid(start))).read();
    } catch (const Unreadable&) {
        return {};
    }
}

QVariantMap parsePlistDict(const QString& text) { return parsePlistXml(text).toMap(); }
