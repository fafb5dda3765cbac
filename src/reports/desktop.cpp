/*
 * Hands files to the desktop by running its command-line programs: `open` on macOS, and `gdbus`,
 * `xdg-open` and `xdg-email` elsewhere. Each public function is defined once for either side of
 * the platform switch and turns failure into a `ShownError` with a translated message. The two
 * helpers differ in what they count as failure.
 */
#include "reports/desktop.h"

#include "l10n/l10n.h"
#include "util/errors.h"

#include <QFileInfo>
#include <QProcess>
#include <QUrl>

namespace {

// The exit code says nothing about what was shown: only a program that isn't there counts.
[[maybe_unused]] bool starts(const QString& program, const QStringList& arguments) {
    // `QProcess::execute` returns -2 when the program can't be started; a crash (-1) or an exit
    // code other than 0 still passes here.
    return QProcess::execute(program, arguments) != -2;
}

[[maybe_unused]] bool succeeds(const QString& program, const QStringList& arguments) {
    return QProcess::execute(program, arguments) == 0;
}

} // namespace

#ifdef Q_OS_MACOS

void showInFolder(const QString& path) {
    if (!starts("/usr/bin/open", {"-R", path})) throw ShownError(tr("The folder could not be opened."));
}

void openFile(const QString& path) {
    if (!succeeds("/usr/bin/open", {path})) throw ShownError(tr("The document could not be opened."));
}

void attachToEmail(const QString& path) {
    if (!succeeds("/usr/bin/open", {"-a", "Mail", path}))
        throw ShownError(tr("The email program could not be opened."));
}

#else

void showInFolder(const QString& path) {
    // Many file managers can mark the file; for the others its folder is opened.
    const QString address = QString::fromLatin1(QUrl::fromLocalFile(path).toEncoded()).replace('\'', "%27");
    // `gdbus` reads the list of addresses as text with each string in single quotes, so an
    // apostrophe left in the address would end the string early. A file named it's.pdf is
    // therefore passed as it%27s.pdf. The call fails where no file manager offers this D-Bus
    // service.
    const bool marked =
        succeeds("gdbus", {"call", "--session", "--dest", "org.freedesktop.FileManager1", "--object-path",
                           "/org/freedesktop/FileManager1", "--method",
                           "org.freedesktop.FileManager1.ShowItems", "['" + address + "']", ""});
    // The error comes only when both ways fail. For /home/shop/a.pdf the second way opens
    // /home/shop, without marking the file.
    if (!marked && !succeeds("xdg-open", {QFileInfo(path).absolutePath()}))
        throw ShownError(tr("The folder could not be opened."));
}

void openFile(const QString& path) {
    if (!succeeds("xdg-open", {path})) throw ShownError(tr("The document could not be opened."));
}

void attachToEmail(const QString& path) {
    if (!succeeds("xdg-email", {"--attach", path}))
        throw ShownError(tr("The email program could not be opened."));
}

#endif
