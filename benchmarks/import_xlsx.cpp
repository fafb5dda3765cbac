/*
 * Makes a workbook of 300,000 rows and times readXlsx on it against merely decompressing the same
 * bytes. The ratio of both tells how much the reading costs beyond the unzipping, whatever the
 * speed of the machine. The bytes are made once and serve both timings. A table that comes back
 * with another number of rows ends the program with 1 before a figure is printed.
 */
#include "data/exchange/read_table.h"
#include "support/figure.h"

#include <QFile>
#include <QTemporaryDir>
#include <random>
#include <zip.h>

static constexpr int rows = 300'000;

// A stock list as office programs write it: texts are shared, numbers stand in their cells.
static QByteArray stockList() {
    // The fixed seed gives the same numbers at each start, so the figures of two runs speak of the
    // same list.
    std::mt19937 random(1);
    const auto upTo = [&](int most) { return QByteArray::number(qulonglong(random() % unsigned(most))); };
    const QByteArrayList parts{"Battery",    "Screen",  "Charging port", "Rear camera",
                               "Back glass", "Speaker", "Keyboard"};

    QByteArray sheet = "<worksheet><sheetData>", texts = "<sst>";
    for (int row = 0; row < rows; ++row) {
        const QByteArray n = QByteArray::number(row + 1);
        // kind is put right behind the closing quote of the reference, so it has to bring its own
        // leading space.
        const auto cell = [&](char column, const QByteArray& value, const char* kind = "") {
            sheet += "<c r=\"" + (column + n) + "\"" + kind + "><v>" + value + "</v></c>";
        };
        sheet += "<row r=\"" + n + "\" spans=\"1:6\">";
        // A cell of type s holds an index into the shared texts. Here it is the row's own text, in
        // F one of the first 60. One text is added per row, so both exist.
        cell('A', QByteArray::number(row), " s=\"1\" t=\"s\"");
        cell('B', "57" + upTo(100'000) + upTo(1'000'000));
        cell('C', upTo(3000) + "." + upTo(100), " s=\"2\"");
        cell('D', upTo(1500) + "." + upTo(100), " s=\"2\"");
        cell('E', upTo(40));
        cell('F', upTo(60), " t=\"s\"");
        sheet += "</row>";
        texts += "<si><t>" + parts[random() % 7] + " " + upTo(100'000) + " for model " + upTo(10'000) +
                 "</t></si>";
    }
    sheet += "</sheetData></worksheet>";
    texts += "</sst>";

    const QTemporaryDir folder;
    const QString path = folder.filePath("stock.xlsx");
    zip_t* zip = zip_open(QFile::encodeName(path).constData(), ZIP_CREATE, nullptr);
    const auto add = [zip](const char* name, const QByteArray& part) {
        // The 0 leaves the buffer with the caller: libzip reads it only in zip_close, so sheet and
        // texts must live until then. The order of adding gives the indexes 0 and 1 that unpack
        // opens.
        zip_file_add(zip, name, zip_source_buffer(zip, part.constData(), zip_uint64_t(part.size()), 0), 0);
    };
    add("xl/worksheets/sheet1.xml", sheet);
    add("xl/sharedStrings.xml", texts);
    zip_close(zip);
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

static qint64 unpack(const QByteArray& bytes) {
    zip_t* zip = zip_open_from_source(
        zip_source_buffer_create(bytes.constData(), zip_uint64_t(bytes.size()), 0, nullptr), ZIP_RDONLY,
        nullptr);
    qint64 size = 0;
    static char buffer[1 << 16];
    for (zip_uint64_t part = 0; part < 2; ++part) {
        zip_file_t* file = zip_fopen_index(zip, part, 0);
        // got starts at 1 only to enter the loop. A part of 100,000 bytes gives 65,536, then
        // 34,464, then 0, which ends it.
        for (zip_int64_t got = 1; got > 0; size += got) got = zip_fread(file, buffer, sizeof buffer);
        zip_fclose(file);
    }
    zip_discard(zip);
    return size;
}

int main() {
    const QByteArray file = stockList();
    if (readXlsx(file).rows.size() != rows) return 1;
    const double reading = milliseconds(5, [&] { return readXlsx(file); });
    const double unpacking = milliseconds(5, [&] { return unpack(file); });
    figure("import_xlsx", reading, "ms");
    figure("import_xlsx_vs_unzip", reading / unpacking, "times");
}
