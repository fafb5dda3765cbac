#include "data/backup_secrets.h"

#include "data/archive.h"
#include "data/shop_data.h"
#include "models/big_json.h"

void removeSecrets(const QString& backup, const QString& madeBy) {
    const QByteArray text = documentOf(backup, Document::last);
    ShopDocument document = ShopDocument::read(BigJson({text.constData(), size_t(text.size())}));
    if (document.deviceId != madeBy) return;
    AppSettings& settings = document.data.settings;
    const auto staff = settings.staff;
    for (const auto& [name, profile] : staff) {
        settings.staff[name].pinHash.clear();
        settings.staff[name].salt.clear();
    }
    for (QString* secret : {&settings.recoveryHash, &settings.recoverySalt, &settings.displayToken})
        secret->clear();
    replaceDocument(backup, backupText(document.text({.secrets = false})));
}
