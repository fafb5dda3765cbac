#include "ui/frame/update_notice.h"
#include "l10n/l10n.h"
#include "ui/frame/update_check.h"
#include "ui/kit/theme.h"
#include "ui/shop/open_link.h"
#include "ui/today/notices.h"

UpdateNotice::UpdateNotice() { follow(updateFound()); }

Element UpdateNotice::build() {
    const auto& update = availableUpdate();
    if (!update) return {};
    return notice({.icon = "system_update_alt",
                   .color = theme::lavender,
                   .words = tr("Version {version} is available", {{"version", update->version}}),
                   .button = tr("Download"),
                   .act = [url = update->url] { openLink(url); }});
}
