/*
 * Builds the parts that the shop's documents share, and joins header, footer and a given body into
 * an A4 document. The issuer's settings decide what appears: the shop's logo and name, or the
 * product's where the shop has no name of its own, and details that are blank are left out. The
 * header is built once for a document, while the footer is built by a callback that gets the page
 * number. Pictures are kept in static variables shared by all kits, with a lock around the logos,
 * which can change while the program runs.
 */
#include "reports/pdf_kit.h"

#include "l10n/l10n.h"
#include <QMutex>
#include <algorithm>

using namespace paper;

namespace {

const Picture& mark() {
    // Read at the first call and kept until the program ends; the language lets one thread read it
    // while others wait.
    static const Picture picture = Picture::fromFile(":/assets/brand/mark.png", 30, 30);
    return picture;
}

const Picture& blackMark() {
    static const Picture picture = Picture::black(":/assets/brand/mark.png", 30, 30);
    return picture;
}

double logoWidth(const AppSettings& settings) {
    // The logo is 28 high with 3 of padding on each side. An aspect of 2 gives 62; an aspect of 1
    // or less gives 34, a square tile; from about 3.9 on the width stays at 115.6.
    return std::clamp(settings.logoAspect * 28 + 6, 34.0, 115.6);
}

BlockPtr wordmark() {
    const TextStyle look{.color = white, .size = 15, .bold = true, .spacing = 2};
    TextStyle second = look;
    second.color = amber;
    return text({{"QUEL ", look}, {"MO", second}});
}

} // namespace

bool PdfKit::isQuelmo(const AppSettings& settings) {
    // Case and outer blanks make no difference, and a name of blanks counts as none.
    const QString name = settings.businessName.trimmed().toLower();
    return name.isEmpty() || name == "quelmo";
}

// A new logo has a new file name, so a logo once read stays good. One that wasn't found may still arrive from
// another computer, and is looked for again.
Picture PdfKit::shopLogo(Printed printed) const {
    struct Read {
        QString path;
        Picture picture;
    };
    static QMutex mutex;
    // One logo is remembered for each kind of print, so that sheets and rolls in turn don't push
    // out each other's version.
    static Read lastOnSheet, lastOnRoll;

    if (issuer.settings.logoFile.isEmpty()) return {};
    const QString path = issuer.mediaFile(issuer.settings.logoFile);
    // Held while the file is read, so that threads neither read the same logo twice nor change the
    // remembered one while another copies it.
    const QMutexLocker lock(&mutex);
    Read& last = printed == Printed::onRoll ? lastOnRoll : lastOnSheet;
    if (path == last.path) return last.picture;
    const auto read = printed == Printed::onRoll ? Picture::black : Picture::fromFile;
    const Picture found = read(path, 130, 30);
    if (found) last = {path, found};
    return found;
}

BlockPtr PdfKit::logoTile(const Picture& logo) const {
    const double width = logoWidth(issuer.settings);
    // The picture gets what the padding leaves: 28 by 28 in the smallest tile of 34 by 34.
    return box(picture(logo, width - 6, 28),
               {.padding = Sides::all(3), .fill = white, .radius = 4, .width = width, .height = 34});
}

BlockPtr PdfKit::identity() const {
    const AppSettings& settings = issuer.settings;
    const TextStyle name{.color = white, .size = 15, .bold = true};
    Blocks lines{isQuelmo(settings) ? wordmark()
                                    : text(settings.businessName.trimmed(), name, {.maxLines = 1})};
    if (const QString location = settings.location(); !location.isEmpty()) {
        lines.push_back(space(1));
        lines.push_back(text(location, {.color = light, .size = 7.5}, {.maxLines = 1}));
    }
    return column(lines);
}

BlockPtr PdfKit::header(const QString& number, const QString& title) const {
    Cells cells;
    // The shop's logo goes first. The product's mark stands in only for a shop without a name of
    // its own; a named shop without a logo gets a header that starts with its name.
    if (const Picture logo = shopLogo()) {
        cells = {logoTile(logo), gap(10)};
    } else if (isQuelmo(issuer.settings) && mark()) {
        cells = {picture(mark(), 30, 30), gap(10)};
    }
    cells.push_back(flexible(identity()));
    cells.push_back(gap(12));
    cells.push_back(column({text(title.toUpper(), {.color = light, .size = 7.5, .spacing = 1.5}), space(1),
                            text(number, {.color = white, .size = 12, .bold = true})},
                           Align::right));
    return column({box(row(cells, Stand::center), {.padding = Sides::even(14, 11), .fill = ink, .radius = 6}),
                   space(12)});
}

BlockPtr PdfKit::footer(PageNumber at) const {
    const AppSettings& settings = issuer.settings;
    const bool registered = !settings.registrationNo.trimmed().isEmpty();
    QStringList parts{settings.businessName,
                      registered ? settings.registrationTitle() + " " + settings.registrationNo : QString(),
                      settings.location(),
                      settings.phone,
                      settings.email,
                      settings.website};
    // Must come before the marks are added below: a part that holds only those marks is no longer
    // empty after trimming.
    parts.removeIf([](const QString& part) { return part.trimmed().isEmpty(); });
    // Arabic parts keep their order and don't turn the whole line round.
    for (QString& part : parts) part = QChar(0x2068) + part + QChar(0x2069);
    // The left-to-right mark in front sets the direction of the whole line, because text within
    // the isolating marks isn't counted when the direction is found.
    const QString details = QChar(0x200E) + parts.join("  ·  ");

    const TextStyle look{.color = muted, .size = 7};
    Cells cells{flexible(text(details, look)), gap(12)};
    // A shop without a name already shows the product's in the header, so this would repeat it.
    if (!isQuelmo(settings)) {
        cells.push_back(madeWith());
        cells.push_back(gap(12));
    }
    cells.push_back(text(tr("Page {page} of {pages}", {{"page", at.page}, {"pages", at.pages}}), look));
    return column({line(rule), space(6), row(cells)});
}

BlockPtr PdfKit::madeWith(double size, Color color) {
    // The colour of the text picks the mark, so a caller that asks for black gets both in black.
    const Picture& picture = color.rgb == black.rgb ? blackMark() : mark();
    Cells cells;
    // The local picture hides the function of that name, hence the namespace. The mark is a little
    // larger than the text: 7.5 for a size of 6.5.
    if (picture) cells = {paper::picture(picture, size + 1, size + 1), gap(3)};
    cells.push_back(text(tr("Made with Quelmo"), {.color = color, .size = size}));
    return row(cells, Stand::center);
}

Blocks PdfKit::reviewInvite(bool centered, Printed printed) const {
    const std::optional<QString> address = issuer.settings.reviewLink();
    // An empty list lets callers append the result without asking whether there is a link.
    if (!address) return {};
    const QString invitation = tr("Happy with our service? Leave us a review.");
    if (!centered)
        return {space(16), neverAlone(row({qrCode(*address, 58, Correction::medium), gap(12),
                                           flexible(text(invitation, {.size = 9, .bold = true}))},
                                          Stand::center))};
    return {space(10),
            neverAlone(
                column({column({qrCode(*address, 62, Correction::medium, printed)}, Align::center), space(4),
                        text(invitation, {.color = printed == Printed::onRoll ? black : ink, .size = 7.5},
                             {.align = Align::center})}))};
}

QByteArray PdfKit::a4Document(const QString& documentTitle, const QString& number, const QString& title,
                              Blocks body, Sides margins) const {
    Pdf pdf(documentTitle, issuer.settings.businessName);
    pdf.addPages({.format = a4(margins),
                  .header = header(number, title),
                  .footer = [this](PageNumber at) { return footer(at); },
                  .body = std::move(body)});
    return pdf.finish();
}
