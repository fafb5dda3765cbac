#include "reports/report_service.h"

#include "util/errors.h"
#include "util/files.h"

#include <QFileInfo>
#include <QProcess>
#include <QUrl>
#include <algorithm>

namespace {

bool runs(const QString& program, const QStringList& arguments) {
    return QProcess::execute(program, arguments) == 0;
}

void showInFolder(const QString& path) {
#ifdef Q_OS_MACOS
    const bool shown = QProcess::execute("/usr/bin/open", {"-R", path}) != -2;
#else
    // Many file managers can mark the file; the others open its folder.
    const QString address = QString::fromLatin1(QUrl::fromLocalFile(path).toEncoded()).replace('\'', "%27");
    const bool shown = runs("gdbus", {"call", "--session", "--dest", "org.freedesktop.FileManager1",
                                      "--object-path", "/org/freedesktop/FileManager1", "--method",
                                      "org.freedesktop.FileManager1.ShowItems", "['" + address + "']", ""}) ||
                       runs("xdg-open", {QFileInfo(path).absolutePath()});
#endif
    if (!shown) throw ShownError(tr("The folder could not be opened."));
}

} // namespace

QString safeFileName(QString name) {
    for (QChar& sign : name)
        if (sign == '/' || sign == '\\' || sign == ':' || sign.category() == QChar::Other_Control) sign = '_';
    const bool onlyDots = std::ranges::all_of(name, [](QChar sign) { return sign == '.'; });
    return onlyDots ? QString(std::max<qsizetype>(name.size(), 1), '_') : name;
}

ReportService::ReportService(const QString& documentsFolder, std::unique_ptr<PrintService> printing)
    : documentsFolder(documentsFolder)
    , printing(std::move(printing)) {}

QString ReportService::folder(const char* name) const {
    const QString path = documentsFolder + "/Quelmo/" + name;
    makeFolder(path);
    return path;
}

QString ReportService::reportsDir() const { return folder("Reports"); }
QString ReportService::exportsDir() const { return folder("Exports"); }
QString ReportService::backupsDir() const { return folder("Backups"); }

Task<QByteArray> ReportService::build(JobDoc doc, JobRecords records, Issuer issuer) {
    co_return co_await background.run([=] { return ::build(doc, records, issuer); });
}

Task<QString> ReportService::saveBytes(QByteArray bytes, QString fileName) {
    const QString path = reportsDir() + "/" + safeFileName(fileName);
    co_await background.run([=] { writeFile(path, bytes); });
    co_return path;
}

Task<> ReportService::reveal(QString path) {
    co_await background.run([=] { showInFolder(path); });
}

Task<QList<Printer>> ReportService::printers() {
    co_return co_await background.run([this] { return printing->printers(); });
}

Task<PrintResult> ReportService::print(PrintJob job) {
    co_return co_await background.run([=, this] { return printing->print(job); });
}
