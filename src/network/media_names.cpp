#include "network/media_names.h"

#include "data/media_name.h"
#include "models/fields.h"

namespace {
QStringList safe(const QStringList& names) {
    QStringList kept;
    for (const QString& name : names)
        if (isSafeMediaName(name) && !kept.contains(name)) kept.append(name);
    return kept;
}
} // namespace

QStringList mediaNames(const Job& job) { return safe(job.mediaFiles()); }
QStringList mediaNames(const ManualEntry& manual) { return safe({manual.file.value_or(QString())}); }
QStringList mediaNames(const Purchase& purchase) { return safe({purchase.photo.value_or(QString())}); }
QStringList mediaNames(const UsedDevice& device) { return safe({device.signature.value_or(QString())}); }
QStringList mediaNames(const AppSettings& settings) { return safe({settings.logoFile}); }

QStringList mediaNamesIn(std::string_view col, const std::string& record) {
    if (col == "settings") return mediaNames(readRecord<AppSettings>(record));
    QStringList names;
    ShopData::eachList(std::as_const(*std::make_unique<ShopData>()),
                       [&]<class T>(const char* name, const Records<T>&) {
                           if (col == name) names = mediaNames(readRecord<T>(record));
                       });
    return names;
}
