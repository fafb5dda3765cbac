#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/settings/notices.h"
#include "ui/settings/panels.h"
#include "ui/shop/open_link.h"

#include <QUrl>

Element aboutPanel() {
    const auto writeToSupport = [] {
        const QString subject = QString("Quelmo ") + QUELMO_VERSION;
        openLink(QString("mailto:") + QUELMO_SUPPORT + "?subject=" + QUrl::toPercentEncoding(subject));
    };
    const auto openWebsite = [] { openLink(QUELMO_WEBSITE); };
    const auto product =
        row({productMark(44), column({text("Quelmo Technician Console").weight(theme::bold),
                                      caption(tr("Version {version}", {{"version", QUELMO_VERSION}}))})})
            .gap(14);
    return panel(column({sectionTitle(tr("About")), product, space(16),
                         wrap({outlinedButton(tr("Website"), openWebsite, "language"),
                               outlinedButton(tr("Contact support"), writeToSupport, "mail_outline"),
                               outlinedButton(tr("Third-party licences"), showNotices, "gavel")})}));
}
