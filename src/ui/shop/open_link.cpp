#include "ui/shop/open_link.h"
#include "l10n/l10n.h"
#include "ui/kit/messages.h"

#include <QDesktopServices>
#include <QUrl>

void openLink(const QString& address) {
    const QUrl url(address, QUrl::StrictMode);
    if (!url.isValid() || url.scheme().isEmpty() || !QDesktopServices::openUrl(url))
        snack(tr("Could not open {url}", {{"url", address}}));
}
