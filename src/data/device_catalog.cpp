#include "data/device_catalog.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QLocale>
#include <algorithm>
#include <stdexcept>
#include <vector>

namespace {

constexpr size_t mostSuggestions = 12;

// What a name is compared by: small letters, digits and "+", with single blanks for all else.
QByteArray normalised(const QString& text) {
    QByteArray result;
    for (const QChar c : text.toLower()) {
        const bool kept = (c >= u'a' && c <= u'z') || (c >= u'0' && c <= u'9') || c == u'+';
        if (kept)
            result += c.toLatin1();
        else if (!result.isEmpty() && !result.endsWith(' '))
            result += ' ';
    }
    return result.trimmed();
}

struct Names {
    explicit Names(const CatalogDevice& device)
        : brand(normalised(device.brand))
        , model(normalised(device.model))
        , full(normalised(device.brand + ' ' + device.model)) {}
    QByteArray brand, model, full;
};

struct Catalog {
    QList<CatalogDevice> devices;
    std::vector<Names> names; // of each device, made once: a search runs at every letter typed
};

// Read by whoever needs it first, on whatever thread.
const Catalog& catalog() {
    static const Catalog read = [] {
        Catalog the;
        QFile file(":/assets/catalog/devices.json");
        if (file.open(QIODevice::ReadOnly)) the.devices = DeviceCatalog::read(file.readAll());
        for (const auto& device : std::as_const(the.devices)) the.names.emplace_back(device);
        return the;
    }();
    return read;
}

bool beginsAWord(const QByteArray& part, const QByteArray& text) {
    auto at = text.indexOf(part);
    while (at > 0 && text[at - 1] != ' ') at = text.indexOf(part, at + 1);
    return at >= 0;
}

int scoreOf(const Names& names, const QByteArray& query, const QList<QByteArray>& words) {
    if (names.full == query || names.model == query) return 300;
    if (names.model.startsWith(query) || names.full.startsWith(query)) return 200;
    const auto beginsAWordOfModel = [&](const QByteArray& word) { return beginsAWord(word, names.model); };
    return std::all_of(words.begin(), words.end(), beginsAWordOfModel) ? 100 : 0;
}

double numberOf(const QJsonValue& value) {
    if (!value.isDouble()) throw std::invalid_argument("a number is missing in the device catalog");
    return value.toDouble();
}

template <class E> E namedOr(E fallback, const QJsonValue& name) {
    return enumNamed<E>(name.toString().toStdString()).value_or(fallback);
}

} // namespace

CatalogDevice CatalogDevice::fromJson(const QJsonObject& json) {
    CatalogDevice device;
    device.brand = json["brand"].toVariant().toString();
    device.model = json["model"].toVariant().toString();
    device.type = namedOr(DeviceType::other, json["type"]);
    device.os = namedOr(DeviceOs::other, json["os"]);
    device.year = int(numberOf(json["year"]));
    device.screen = numberOf(json["screen"]);
    const auto battery = json["battery"];
    if (!battery.isUndefined() && !battery.isNull()) device.battery = int(numberOf(battery));
    return device;
}

QString CatalogDevice::specs() const {
    QStringList parts{QString::number(year)};
    if (screen > 0) parts << QString::number(screen, 'g', QLocale::FloatingPointShortest) + "″";
    if (battery) parts << QString::number(*battery) + " mAh";
    return parts.join(" · ");
}

void DeviceCatalog::load() { catalog(); }
const QList<CatalogDevice>& DeviceCatalog::all() { return catalog().devices; }

QList<CatalogDevice> DeviceCatalog::read(const QByteArray& json) {
    const auto document = QJsonDocument::fromJson(json);
    QList<CatalogDevice> devices;
    try {
        for (const auto& entry : document.array()) devices << CatalogDevice::fromJson(entry.toObject());
    } catch (const std::invalid_argument&) {
        return {};
    }
    return devices;
}

QList<CatalogDevice> DeviceCatalog::search(const QString& text) {
    const auto query = normalised(text);
    if (query.isEmpty()) return {};
    const auto words = query.split(' ');

    struct Candidate {
        int rank;
        size_t index;
    };
    std::vector<Candidate> candidates;
    const auto& [devices, names] = catalog();
    for (size_t i = 0; i < names.size(); ++i) {
        const auto& full = names[i].full;
        const auto inFull = [&full](const QByteArray& word) { return full.contains(word); };
        if (!std::all_of(words.begin(), words.end(), inFull)) continue;
        candidates.push_back({scoreOf(names[i], query, words) * 10000 + devices[qsizetype(i)].year, i});
    }

    const auto best = candidates.begin() + std::ptrdiff_t(std::min(candidates.size(), mostSuggestions));
    std::partial_sort(candidates.begin(), best, candidates.end(), [](const auto& a, const auto& b) {
        return a.rank != b.rank ? a.rank > b.rank : a.index < b.index;
    });
    QList<CatalogDevice> found;
    for (auto it = candidates.begin(); it != best; ++it) found << devices[qsizetype(it->index)];
    return found;
}

std::optional<CatalogDevice> DeviceCatalog::forDevice(const Device& device) {
    const auto brand = normalised(device.brand), model = normalised(device.model);
    if (model.isEmpty()) return {};
    const auto& names = catalog().names;
    const auto it = std::find_if(names.begin(), names.end(), [&](const Names& known) {
        return known.model == model && (brand.isEmpty() || known.brand == brand);
    });
    if (it == names.end()) return {};
    return all()[it - names.begin()];
}

std::optional<CatalogDevice> DeviceCatalog::named(const QString& typedBrand, const QString& typedModel) {
    const auto brand = normalised(typedBrand), model = normalised(typedModel);
    if (model.isEmpty()) return {};
    std::optional<CatalogDevice> found;
    const auto& [devices, names] = catalog();
    for (size_t i = 0; i < names.size(); ++i) {
        const bool isNamedSo = names[i].model == model || names[i].full == model;
        if (!isNamedSo || (!brand.isEmpty() && names[i].brand != brand)) continue;
        if (found) return {};
        found = devices[qsizetype(i)];
    }
    return found;
}

void DeviceCatalog::nameAsKnown(Device& device) {
    if (const auto known = named(device.brand, device.model))
        device.brand = known->brand, device.model = known->model;
}

QString DeviceCatalog::brandsSummary() {
    return tr("Apple, Samsung, Google and Xiaomi phones, tablets and MacBooks");
}
