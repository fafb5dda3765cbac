#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/messages.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <QApplication>

class Gallery : public View {
    Element build() override {
        const Look panelLook{.fill = 0xA6232528, .fillTo = 0x9C18191C, .border = 0x1AFFFFFF, .radius = 28};
        Elements tiles{
            title("Buttons"),
            wrap({filledButton("Confirm", [this] { return question(); }),
                  outlinedButton(
                      "Scan label", [] { snack("Scanned"); }, "qr_code_scanner"),
                  textButton("Cancel", [] {}), dangerButton("Delete", [] {}),
                  iconButton("close", "Close", [] {})}),
            field("Model", model),
            field("Serial number / IMEI (optional)", serial),
            field("", search).icon("search").hint("Search job number, customer, device, serial, problem…"),
            field("In the customer's words", words).lines(2, 5),
            list(2000,
                 [](int i) {
                     return press(row({icon("smartphone", 20, 0xFF6A70FF),
                                       column({text(QString("J-2026-%1 · iPhone 13").arg(i)).weight(600),
                                               caption("Mette Holm · Cracked screen, battery")})
                                           .grow(),
                                       caption("4 min ago")}))
                         .look({.fill = 0xA6232528, .fillTo = 0x9C18191C, .border = 0x1AFFFFFF, .radius = 24})
                         .padding(18, 14)
                         .shadow()
                         .onTap([i] { snack(QString("Job %1").arg(i)); });
                 }),
        };
        return scroll(column({box(column(tiles).gap(12)).look(panelLook).padding(22).shadow().upTo(760)})
                          .across(Across::center)
                          .padding(28));
    }
    Task<> question() {
        const bool yes = co_await shown(confirm({.title = "Delete this job?",
                                                 .message = "The customer stays.",
                                                 .confirmLabel = "Delete",
                                                 .destructive = true}));
        snack(yes ? "Deleted" : "Kept");
    }
    FieldText model{"iPhone 13"}, serial, search, words;
};

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    Window window(view<Gallery>());
    const QStringList size = app.arguments().value(1, "1440x900").split('x');
    window.resize(size[0].toInt(), size[1].toInt());
    window.show();
    return app.exec();
}
