#include "data/manual_sources.h"
#include "l10n/l10n.h"

#include <QUrl>

namespace {

QString withQuery(const char* page, const QString& words) {
    return page + QString::fromLatin1(QUrl::toPercentEncoding(words.trimmed(), " ").replace(' ', '+'));
}

bool beginsWithOne(const QString& text, std::initializer_list<const char*> beginnings) {
    return std::ranges::any_of(beginnings,
                               [&](const char* one) { return text.startsWith(QLatin1String(one)); });
}

QList<ManualSource> applePages(const QString& model, DeviceType type) {
    const auto [family, path] =
        model.startsWith("iphone") || type == DeviceType::phone  ? std::pair(QString("iPhone"), "iphone")
        : model.startsWith("ipad") || type == DeviceType::tablet ? std::pair(QString("iPad"), "ipad")
        : model.contains("display")                              ? std::pair(tr("displays"), "displays")
                                                                 : std::pair(QString("Mac"), "mac");
    return {{.title = tr("Apple repair manuals"),
             .subtitle = tr("Official manuals for {family}: parts, tools and step-by-step procedures",
                            {{"family", family}}),
             .url = QString("https://support.apple.com/en-us/docs/") + path,
             .official = true},
            {.title = tr("Apple Self Service Repair"),
             .subtitle = tr("Genuine parts and tool rental, with the manual for each repair"),
             .url = "https://selfservicerepair.com/en-US/manuals",
             .official = true}};
}

} // namespace

QList<ManualSource> manualSourcesFor(const Device& device) {
    const QString brand = device.brand.trimmed().toLower(), model = device.model.trimmed().toLower();
    const QString name = brandAndModel(device.brand, device.model);
    if (name.isEmpty()) return {};

    QList<ManualSource> found;
    if (brand == "apple" || beginsWithOne(model, {"iphone", "ipad", "macbook", "imac", "mac "}))
        found = applePages(model, device.type);
    const bool google = brand == "google" || model.startsWith("pixel");
    const bool published = found.isEmpty() && (google || brand == "samsung" || model.startsWith("galaxy"));
    found << ManualSource{
        .title = tr("iFixit guides for {device}", {{"device", name}}),
        .subtitle = published
                        ? tr("{brand}'s official repair guides and genuine parts are published on iFixit",
                             {{"brand", google ? "Google" : "Samsung"}})
                        : tr("Free step-by-step repair guides written by the repair community"),
        .url = withQuery("https://www.ifixit.com/Search?query=", name),
        .official = published};
    found << ManualSource{
        .title = tr("Find the service manual"),
        .subtitle = tr("Web search for \"{device} service manual\". Schematics, parts lists and adjustments",
                       {{"device", name}}),
        .url = withQuery("https://www.google.com/search?q=", name + " service manual")};
    return found;
}
