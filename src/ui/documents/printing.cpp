#include "ui/documents/printing.h"
#include "l10n/l10n.h"
#include "reports/pdf_preview.h"
#include "ui/documents/reports.h"
#include "ui/kit/messages.h"

#include <QSettings>
#include <algorithm>
#include <cmath>

namespace {

// Labels come from another printer than letters, so each paper has its own.
class LastPrinters {
public:
    explicit LastPrinters(const paper::PageFormat& format)
        : paper(QString("%1x%2")
                    .arg(std::lround(format.width / paper::perMillimetre))
                    .arg(std::lround(format.height / paper::perMillimetre))) {}
    QString printer() const { return file.value(paper).toString(); }
    void remember(const QString& printer) { file.setValue(paper, printer); }

private:
    const QString paper;
    QSettings file{store->folder() + "/printers.ini", QSettings::IniFormat};
};

} // namespace

QString printerFor(const paper::PageFormat& format, const QList<Printer>& printers) {
    const QString last = LastPrinters(format).printer();
    const auto find = [&](auto fits) {
        const auto found = std::ranges::find_if(printers, fits);
        return found == printers.end() ? QString() : found->name;
    };
    const QString same = find([&](const Printer& printer) { return printer.name == last; });
    const QString usual = find([](const Printer& printer) { return printer.isDefault; });
    if (!same.isEmpty()) return same;
    return usual.isEmpty() && !printers.isEmpty() ? printers.first().name : usual;
}

Task<> printDocument(FinishedDocument document, QString printer, int copies) {
    LastPrinters(document.format).remember(printer);
    QString problem;
    try {
        const PrintResult result = co_await reports().print({.printer = printer,
                                                             .title = document.fileName,
                                                             .pdf = document.pdf,
                                                             .paper = PdfPreview(document.pdf).pageSize(0),
                                                             .copies = copies});
        snack(result == PrintResult::printed
                  ? tr("{document} is printed.", {{"document", document.title}})
                  : tr("{document} is waiting at the printer. Check that it is switched on and has paper.",
                       {{"document", document.title}}));
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (problem.isEmpty()) co_return;
    const bool again =
        co_await confirm({.title = tr("{document} was not printed", {{"document", document.title}}),
                          .message = problem,
                          .confirmLabel = tr("Try again")});
    if (again) co_await previewDocument(document);
}
