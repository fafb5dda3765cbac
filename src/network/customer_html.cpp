/*
 * Builds the complete pages for customers as UTF-8 HTML. Each public function puts a body together
 * from the small helpers and hands it to html(), which adds the frame, the style and, for pages
 * that follow the shop, the script with the address of their data. The body goes in as markup, so
 * texts of the shop and of customers have to pass through escaped() while it is built. The fields
 * of the check-in form are named here and read by those names when the form comes back.
 */
#include "network/customer_html.h"

#include "models/device.h"

#include <QFile>

namespace {

// toHtmlEscaped() deals with the ampersand, so it must run first; otherwise it would spoil the two
// signs written after it. Quotes are covered as well, so the result also fits into a quoted
// attribute.
QString escaped(const QString& text) {
    return text.toHtmlEscaped().replace('\'', QLatin1String("&#39;")).replace('/', QLatin1String("&#47;"));
}
QString shownText(const QString& english) { return escaped(tr(english)); }

// The assets are compiled into the program. One that is missing is a mistake in the build, and
// ends the program.
QString asset(const char* name) {
    QFile file(QStringLiteral(":/assets/pages/") + name);
    if (!file.open(QIODevice::ReadOnly)) qFatal("a page for customers is missing");
    return QString::fromUtf8(file.readAll());
}

// The body must be finished markup, while shop and title are plain text that html() escapes.
struct Page {
    QString shop;
    const char* title = ""; // in English
    QString body;
    QString from = {}; // where a page that follows the shop gets its data
    int every = 0;     // seconds
};

QByteArray html(const Page& page) {
    // Read once, for the first page, and kept until the program ends.
    static const QString style = asset("customers.css"), script = asset("customers.js");
    const bool follows = !page.from.isEmpty();
    // A page without a title, such as the one that says thanks, gets no empty span.
    const QString title = *page.title ? "<span>" + shownText(page.title) + "</span>" : QString();
    // All values go into a single arg() call, which fills the places in one pass. With one call
    // after another, a %1 in the shop's name, the style or the body would be taken for a place to
    // fill.
    return QStringLiteral("<!doctype html><html lang=\"%1\"%2><meta charset=\"utf-8\">"
                          "<meta name=\"viewport\" content=\"width=device-width\"><title>%3</title>"
                          "<style>%4</style><body%5><header><b>%3</b>%6</header><main>%7</main>%8")
        .arg(L10n::active(), follows ? QStringLiteral(" class=\"wide\"") : QString(), escaped(page.shop),
             style,
             follows ? QStringLiteral(" data-from=\"%1\" data-every=\"%2\"").arg(page.from).arg(page.every)
                     : QString(),
             title, page.body, follows ? "<script>" + script + "</script>" : QString())
        .toUtf8();
}

QString quiet(const char* english) { return "<p class=\"quiet\">" + shownText(english) + "</p>"; }

// The name is the key in CheckInForm, the label is English and translated by input(), and look is
// a class of the style.
struct Field {
    const char *name, *label, *type = "text", *look = "";
};

// A field that isn't in the form yet gives an empty value, so the same code draws the fresh form
// and the one that comes back with an error.
QString input(const Field& field, const CheckInForm& typed) {
    return QStringLiteral("<label class=\"%1\">%2<input name=\"%3\" type=\"%4\" value=\"%5\"></label>")
        .arg(QLatin1String(field.look), shownText(field.label), QLatin1String(field.name),
             QLatin1String(field.type), escaped(typed[field.name]));
}

// The option's value is the name of the type, which the check-in turns back into a DeviceType;
// only the label is for reading. When nothing was chosen, no option is marked, and the browser
// shows the first.
QString typeChoice(const QString& chosen) {
    QString options;
    for (const DeviceType type : allOf<DeviceType>()) {
        const QString name = QString::fromLatin1(nameOf(type).data());
        options += QStringLiteral("<option value=\"%1\"%2>%3</option>")
                       .arg(name, QLatin1String(name == chosen ? " selected" : ""), escaped(labelOf(type)));
    }
    return "<label>" + shownText(trLater("Device")) + "<select name=\"type\">" + options +
           "</select></label>";
}

// Blank terms are left out, and when none remain there is no list at all.
QString bullets(const QStringList& terms) {
    QString items;
    for (const QString& term : terms)
        if (!term.trimmed().isEmpty()) items += "<li>" + escaped(term) + "</li>";
    return items.isEmpty() ? QString() : "<ul>" + items + "</ul>";
}

} // namespace

QByteArray boardPage(const QString& shop) {
    // The data's address is relative: from /d/token/board it leads to /d/token/board.json, so the
    // page needn't know the token.
    return html({.shop = shop,
                 .title = trLater("Ready for pickup"),
                 .body = "<div class=\"ready\"></div>" + quiet(trLater("Nothing ready yet.")),
                 .from = "board.json",
                 .every = 10});
}

QByteArray counterScreenPage(const QString& shop) {
    return html({.shop = shop,
                 .title = trLater("Your purchase"),
                 .body = "<table></table><div class=\"total\"></div>" + quiet(trLater("Welcome!")),
                 .from = "screen.json",
                 .every = 2});
}

QByteArray checkInPage(const QString& shop, const QStringList& terms, const CheckInForm& typed,
                       const QString& error) {
    // The next customer at the tablet must not be offered what the last one typed.
    QString form = "<form method=\"post\" action=\"checkin\" autocomplete=\"off\">";
    if (!error.isEmpty()) form += "<p class=\"error\" role=\"alert\">" + escaped(error) + "</p>";
    // A fresh form gets a new id, and one shown again with an error keeps its own. The check-in's
    // id is made from all fields, this one too, so two customers who type the same remain two
    // check-ins.
    form += "<input type=\"hidden\" name=\"visit\" value=\"" + escaped(typed.value("visit", newId())) + "\">";
    form += input({"name", trLater("Your name")}, typed);
    form += input({"phone", trLater("Phone"), "tel"}, typed);
    form += input({"email", trLater("Email"), "email"}, typed);
    form += typeChoice(typed["type"]);
    form += input({"brand", trLater("Brand"), "text", "half"}, typed);
    form += input({"model", trLater("Model"), "text", "half"}, typed);
    // The line break is the one that browsers drop after the tag.
    form += "<label>" + shownText(trLater("What is wrong?")) + "<textarea name=\"problem\">\n" +
            escaped(typed["problem"]) + "</textarea></label>";
    form += bullets(terms);
    // The tick isn't put back after an error, so the terms have to be accepted again. Browsers
    // send nothing for an empty box, and the check-in looks for exactly "yes".
    form += "<label class=\"tick\"><input type=\"checkbox\" name=\"terms\" value=\"yes\"><span>" +
            shownText(trLater("I accept the terms for repairs.")) + "</span></label>";
    form += "<button>" + shownText(trLater("Send")) + "</button></form>";
    return html({.shop = shop, .title = trLater("Check in your device"), .body = form});
}

// The link fetches the check-in page anew, which gives the next customer an empty form with a
// visit of its own.
QByteArray thanksPage(const QString& shop) {
    return html({.shop = shop,
                 .body = "<div class=\"thanks\"><h1>" + shownText(trLater("Thank you!")) + "</h1><p>" +
                         shownText(trLater("We have your details. Please wait at the counter.")) +
                         "</p><a class=\"button\" href=\"checkin\">" + shownText(trLater("Next customer")) +
                         "</a></div>"});
}
