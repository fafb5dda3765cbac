#include "data/exchange/read_table.h"

#include "data/errors.h"
#include "data/exchange/decode_text.h"
#include "l10n/l10n.h"

// A workbook with a password is a compound file too, which holds the real one under this name.
static bool isEncryptedWorkbook(const QByteArray& bytes) {
    static const QByteArray name = [] {
        const QString text("EncryptedPackage");
        return QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
    }();
    return bytes.contains(name);
}

Table readTable(const QString& fileName, const QByteArray& bytes) {
    if (bytes.size() > largestTableFile) refuseLargeTable();
    const QString ending = fileName.contains('.') ? fileName.section('.', -1).trimmed().toLower() : QString();
    const bool compoundFile = bytes.startsWith("\xD0\xCF\x11\xE0");
    if (compoundFile && isEncryptedWorkbook(bytes))
        throw ShopFormatError(
            tr("The file is protected with a password. Save it without one and try again."));
    if (ending == "xls" || compoundFile)
        throw ShopFormatError(
            tr("Old Excel files (.xls) cannot be read. Open the file in Excel and save it as "
               "CSV or XLSX."));
    if (ending == "xlsx" || ending == "xlsm" || bytes.startsWith("PK\x03\x04")) return readXlsx(bytes);
    return parseCsv(decodeText(bytes));
}
