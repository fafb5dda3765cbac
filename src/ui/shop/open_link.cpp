#include "ui/shop/open_link.h"
#include "l10n/l10n.h"
#include "ui/kit/messages.h"

#include <QDesktopServices>
#include <QUrl>

bool tryToOpen(const QString& address) {
    const QUrl url(address, QUrl::StrictMode);
    return url.isValid() && !url.scheme().isEmpty() && QDesktopServices::openUrl(url);
}

void openLink(const QString& address) {
    if (!tryToOpen(address)) snack(tr("Could not open {url}", {{"url", address}}));
}
