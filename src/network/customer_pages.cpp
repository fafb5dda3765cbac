/*
 * Answers the browsers that customers see. customerPage() compares the token in the address and
 * then chooses by the last part of the path: the board and the counter screen each have a page and
 * JSON data, and the check-in has a form. A form that was sent is read by formIn(), checked and
 * saved by problemOfKeeping(), and answered with thanks or with the same form and the problem. The
 * store is written only on that last way.
 */
#include "network/customer_pages.h"

#include "data/secrets.h"
#include "models/format.h"
#include "network/counter_screen.h"
#include "network/customer_html.h"
#include "network/json.h"

#include <QCryptographicHash>
#include <QRegularExpression>
#include <QStringDecoder>

namespace {

// --- What the screens show ---

Json readyJobs(const AppStore& store) {
    // An array from the start, so that no ready job gives [] and not null.
    Json ready = Json::array();
    for (const Ref<Job>& job : store.jobs)
        if (job->status == JobStatus::ready) ready.push_back(job->number.toStdString());
    return {{"shop", store.settings.businessName.toStdString()}, {"ready", ready}};
}

// Amounts go out as finished text. The total is the one that the counter gives and isn't added up
// from the lines here; with no sale, the lines and the total are empty.
Json saleAtTheCounter(const AppStore& store) {
    const auto sale = counterScreen();
    Json lines = Json::array();
    if (sale)
        for (const LineItem& line : sale->lines)
            lines.push_back({{"text", line.description.toStdString()},
                             {"qty", fmtNum(line.qty).toStdString()},
                             {"amount", fmtMoney(line.qty * line.unitPrice).toStdString()}});
    return {{"shop", store.settings.businessName.toStdString()},
            {"lines", lines},
            {"total", sale ? fmtMoney(sale->total).toStdString() : std::string()}};
}

// --- The self check-in ---

// Empty when it can't be read.
CheckInForm formIn(const QByteArray& body) {
    // Finds a percent sign without two hex digits after it, as in "50%" or "%zz". Such a body is
    // refused as a whole, and the customer is then asked for the name as with an empty form.
    static const QRegularExpression broken("%(?![0-9A-Fa-f]{2})");
    if (QString::fromLatin1(body).contains(broken)) return {};
    CheckInForm form;
    for (QByteArray field : body.split('&')) {
        // Before the percent signs are decoded, as a real plus is sent as %2B: "a+b%2Bc" has to
        // become "a b+c".
        field.replace('+', ' ');
        const auto sign = field.indexOf('=');
        // A new decoder for each field, so that no state is carried over. It runs when its result
        // becomes a QString, so hasError() must be asked after that.
        QStringDecoder decode(QStringDecoder::Utf8);
        QString value = decode(QByteArray::fromPercentEncoding(sign < 0 ? "" : field.mid(sign + 1)));
        if (decode.hasError()) return {};
        // Browsers send the line breaks of a text area as two signs.
        value.replace("\r\n", "\n");
        // When a name comes twice, the last value counts.
        form[QString::fromUtf8(QByteArray::fromPercentEncoding(field.left(sign)))] = value;
    }
    return form;
}

// Spaces at the ends go first and don't use up the length. The cut counts UTF-16 units, so an
// emoji of two units can be split at the limit; its first half is then dropped.
QString shortened(const QString& typed, int longest) {
    QString text = typed.trimmed().left(longest);
    if (!text.isEmpty() && text.back().isHighSurrogate()) text.chop(1); // half a sign
    return text;
}

// The same form sent again, by two quick taps or after a failure, is the same check-in.
QString idOf(const CheckInForm& form) {
    QStringList fields;
    for (auto it = form.begin(); it != form.end(); ++it) fields << it.key() + '=' + it.value();
    // A QHash has no fixed order, and it can differ from one run of the program to the next.
    // Without sorting, the same form could get another id.
    fields.sort();
    const QByteArray all = fields.join('\n').toUtf8();
    return QString::fromLatin1(QCryptographicHash::hash(all, QCryptographicHash::Sha256).toHex().left(32));
}

// Keeps the check-in, and gives back what the customer has to be told instead; empty when all is well.
Task<QString> problemOfKeeping(AppStore& store, CheckInForm form) {
    // The id is made first, from the form as it was sent, because form["..."] adds an empty entry
    // for a field that is missing. A type that isn't known becomes "other" and doesn't stop the
    // customer.
    const SelfCheckIn checkIn{
        .id = idOf(form),
        .name = shortened(form["name"], 200),
        .phone = shortened(form["phone"], 40),
        .email = shortened(form["email"], 200),
        .type = enumNamed<DeviceType>(form["type"].toStdString()).value_or(DeviceType::other),
        .brand = shortened(form["brand"], 200),
        .model = shortened(form["model"], 200),
        .problem = shortened(form["problem"], 2000)};
    // The checks look at the shortened values, so a name of spaces alone counts as empty.
    if (checkIn.name.isEmpty()) co_return tr("Please write your name.");
    if (checkIn.phone.isEmpty() && checkIn.email.isEmpty())
        co_return tr("Please give a phone number or an email.");
    if (checkIn.problem.isEmpty()) co_return tr("Please tell us what is wrong.");
    if (form["terms"] != "yes") co_return tr("Please accept the terms.");
    bool saved = false;
    try {
        store.addSelfCheckIn(checkIn);
        // Only a flush that reports success counts as saved; false and a ShopError lead to the
        // same message.
        saved = co_await store.flush();
    } catch (const ShopError&) { // another computer has the data open
    }
    co_return saved ? QString() : tr("Your details could not be saved. Please tell us at the counter.");
}

Task<QByteArray> answerToForm(AppStore& store, CheckInForm form) {
    // The form is passed as a copy, because it is needed again to show the customer what was
    // typed.
    const QString problem = co_await problemOfKeeping(store, form);
    const AppSettings& shop = store.settings;
    co_return problem.isEmpty() ? thanksPage(shop.businessName)
                                : checkInPage(shop.businessName, shop.intakeTerms, form, problem);
}

// --- All pages ---

HttpAnswer answerWith(const QByteArray& type, const QByteArray& body) {
    // With no-store the browser asks anew each time and keeps no customer's details, and
    // no-referrer keeps the address, which contains the token, from being passed on by links.
    return {.type = type + "; charset=utf-8",
            .body = body,
            .headers = {{"Cache-Control", "no-store"},
                        {"X-Content-Type-Options", "nosniff"},
                        {"Referrer-Policy", "no-referrer"}}};
}
HttpAnswer page(const QByteArray& html) { return answerWith("text/html", html); }
HttpAnswer data(const Json& json) {
    return answerWith("application/json", QByteArray::fromStdString(jsonText(json)));
}

} // namespace

Task<HttpAnswer> customerPage(AppStore& store, HttpRequest request) {
    const auto path = request.path.split('/'); // "", "d", the token, the page
    const AppSettings& shop = store.settings;
    // "/d/token/board" splits into four parts. The minimum length matters while no token is set:
    // an empty one would match the empty part in "/d//board". A wrong token and an unknown page
    // get the same 404.
    if (path.size() != 4 || shop.displayToken.size() < 16 ||
        !sameSecret(QString::fromUtf8(path[2]), shop.displayToken))
        co_return HttpAnswer{404};
    const QByteArray& name = path[3];
    if (name == "board") co_return page(boardPage(shop.businessName));
    if (name == "board.json") co_return data(readyJobs(store));
    if (name == "screen") co_return page(counterScreenPage(shop.businessName));
    if (name == "screen.json") co_return data(saleAtTheCounter(store));
    if (name != "checkin") co_return HttpAnswer{404};
    // Anything but a POST shows the empty form and changes nothing.
    if (request.method != "POST") co_return page(checkInPage(shop.businessName, shop.intakeTerms));
    const QByteArray answer = co_await answerToForm(store, formIn(request.body));
    co_return page(answer);
}
