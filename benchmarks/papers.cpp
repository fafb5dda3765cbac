/*
 * Times the building of an invoice, once with 6 lines and once with 500, from the same records and
 * the same issuer. The two figures show how the time grows with the lines.
 */
#include "reports/job_doc.h"
#include "support/figure.h"

#include <QGuiApplication>
#include <QPainter>
#include <QTemporaryDir>

// An invoice with the shop's logo and codes to scan.
int main(int argc, char** argv) {
    const QGuiApplication app(argc, argv);
    const QTemporaryDir folder;
    QImage logo(1200, 400, QImage::Format_RGB32);
    logo.fill(Qt::darkCyan);
    logo.save(folder.filePath("logo.png"));

    Issuer issuer{.media = QDir(folder.path())};
    AppSettings& shop = issuer.settings;
    shop.businessName = "Harbour Repairs";
    shop.logoFile = "logo.png";
    // Width by height of the image above: 1200 / 400.
    shop.logoAspect = 3;
    shop.iban = "DE89370400440532013000";
    shop.paymentLink = "https://pay.example/?amount={amount}&invoice={invoice}";
    shop.reviewUrl = "https://review.example/harbour";

    JobRecords records{.customer = Customer{.name = "Mette Holm"}, .device = Device{.model = "iPhone 13"}};
    records.job.invoiceNumber = "INV-2026-0097";
    // Lines are only added, never taken away, so the short invoice must come first: the second
    // call adds 494 to the 6. The filling is done before the timing starts.
    const auto invoiceOf = [&](int lines) {
        while (records.job.lineItems.size() < lines)
            records.job.lineItems.push_back(
                {.description = "Display, iPhone 13, OLED", .qty = 1, .unitPrice = 99});
        return milliseconds(10, [&] { return build(JobDoc::invoice, records, issuer); });
    };
    figure("invoice_ms", invoiceOf(6), "ms");
    figure("invoice_500_lines_ms", invoiceOf(500), "ms");
}
