#include "ui/frame/root.h"
#include "data/store.h"
#include "ui/frame/doors.h"
#include "ui/frame/shell.h"
#include "ui/kit/labels.h"
#include "ui/lock/lock_screen.h"
#include "ui/network/awaited_shop.h"
#include "ui/network/link_dot.h"
#include "ui/setup/setup_page.h"

static Notifier& storeOpened() {
    static Notifier opened;
    return opened;
}
void showOpenedStore() { storeOpened().notify(); }

Root::Root() {
    hangDoors(); // the setup leads to another shop
    if (store) opened();
    follow(storeOpened(), [this] { opened(); });
}

// Whoever worked here a moment ago is told why the shop is gone.
static Element setup() {
    if (!shopLink || shopLink->view().connection != LinkStatus::removed) return view<SetupPage>();
    const auto dot = linkDot(shopLink->view());
    const auto notice = row({dotOf(dot->color, 10), text(dot->text).weight(theme::semibold).grow()}).gap(10);
    return column({box(notice).look({.fill = theme::at(0.18, theme::error)}).padding(16, 12),
                   view<SetupPage>().grow()});
}

void Root::opened() {
    isOpen = true;
    follow(*store, [this] {
        coverWhenLocked();
        refresh();
    });
    coverWhenLocked();
    refresh();
}

Element Root::build() {
    // A window that is resized or changes its language builds everything, also while the shop still opens.
    if (!isOpen) return centered(brandMark());
    if (store->memberClient && store->dataWasLost()) return awaitedShop();
    return store->settings.setupDone ? Element(view<Shell>()) : setup();
}

// What lies beneath stays as it was, but can be neither seen nor reached.
void Root::coverWhenLocked() {
    const bool locked = store->settings.setupDone && store->locked();
    if (locked && !cover)
        cover = openLayer([](Leave) { return view<LockScreen>(); }, {.kind = LayerKind::cover});
    else if (!locked && cover)
        (*std::exchange(cover, std::nullopt))();
}
