#include "ui/frame/shell.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/frame/data_lock.h"
#include "ui/frame/doors.h"
#include "ui/frame/global_search.h"
#include "ui/frame/sidebar.h"
#include "ui/frame/toolbar.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/staying.h"
#include "ui/network/join_request.h"
#include "ui/network/link_dot.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/ui_prefs.h"
#include "ui/today/attention_bell.h"

#include <QCoreApplication>
#include <QTimer>

namespace {
// A frame that is made anew, after the lock screen for example, opens where the last one stood.
PageIndex lastPage = todayPage;
Shell* frame = nullptr;

QString failureNow() {
    const QString error = store->lastError();
    return error.isEmpty() ? QString() : QString::number(store->saveFailures()) + ":" + error;
}
} // namespace

void Shell::show(PageIndex page) {
    if (frame) frame->go(page);
}

Shell::Shell()
    : current(pageOrHome(lastPage).page) {
    frame = this;
    hangDoors();
    follow(uiPrefs(), [this] { changed(); });
    follow(focusedJob(), [this] { changed(); });
    follow(*store, [this] {
        announceFailedSave();
        offerRecoveryCode();
        changed();
    });
    seenFailure = failureNow();
    if (const QString error = store->lastError(); !error.isEmpty())
        QTimer::singleShot(0, QCoreApplication::instance(), [error] { snack(error); });
    sidebar.jump(uiPrefs().sidebarHidden() ? 0 : 1);
}

Shell::~Shell() {
    if (frame != this) return;
    frame = nullptr;
    tellSystemMenus({}); // which last longer
}

// The system's menus are there while a page lies over the frame, which isn't built then.
void Shell::changed() {
    if (hasSystemMenus) tellSystemMenus(menus());
    refresh();
}

void Shell::go(PageIndex page) {
    if (page != current) {
        toolbarTitle->set(std::nullopt);
        focusedJob().set({}); // of the page that is left
    }
    lastPage = current = page;
    closeOverlay();
    refresh();
    if (page == counterPage) counterOpened.notify();
}

void Shell::announceFailedSave() {
    const QString failure = failureNow();
    if (failure == std::exchange(seenFailure, failure) || failure.isEmpty()) return;
    snack(tr("Your changes could not be saved. Check that the disk is not full and the data folder is still "
             "there."));
}

void Shell::offerRecoveryCode() {
    if (recoveryAsked || !store->lockEnabled() || !store->signedIn || !store->isOwner() ||
        !store->settings.recoveryHash.isEmpty())
        return;
    recoveryAsked = true;
    start(showNewRecoveryCode());
}

bool Shell::sidebarShown() const { return docked() ? !uiPrefs().sidebarHidden() : overlay; }

void Shell::toggleSidebar() {
    if (docked()) return uiPrefs().setSidebarHidden(!uiPrefs().sidebarHidden());
    overlay = !overlay;
    refresh();
}

void Shell::closeOverlay() {
    overlay = false;
    refresh();
}

// The others stay as they were left.
Element Shell::pages() const {
    const PageIndex shown = pageOrHome(current).page;
    Elements all;
    for (const PageRow* row : visiblePages())
        all.push_back(staying(row->page == shown, [make = row->make] { return view<DataLockGuard>(make()); })
                          .page(tr(row->label))
                          .key(QString::number(row->page)));
    return stack(std::move(all)).grow();
}

// One tree for every width: the page, and what is typed there, outlives a change of the layout.
Element Shell::build() {
    const bool wide = isWide();
    const Element content =
        toolbarScope(wide ? toolbarTitle : nullptr,
                     column({wide ? toolbar() : topBar(), pages(),
                             wide ? Element(view<ShellBottomBar>()) : bottomNavigation()}))
            .grow();
    const Element navigation = when(wide, [this] { return slidingSidebar(); });
    const bool over = wide && !docked();
    const Element dim = when(over && overlay, [this] {
        return press({})
            .look({.fill = theme::at(0.4, theme::black)})
            .label(tr("Close"))
            .focusable(false)
            .onTap([this] { closeOverlay(); });
    });
    return withMenusAndKeys(
        stack({joinRequests(), row({over ? Element() : navigation, content}).gap(0).across(Across::stretch),
               dim, when(over, row({navigation, fill()}).gap(0).across(Across::stretch))}));
}

std::vector<CommandMenu> Shell::menus() {
    return frameMenus({.toggleSidebar = [this] { toggleSidebar(); }, .sidebarShown = sidebarShown()});
}

Element Shell::withMenusAndKeys(Element content) {
    const auto menus = this->menus();
    tellSystemMenus(menus);
    auto keys = keysOf(menus);
    keys.push_back({QKeySequence(Qt::CTRL | Qt::Key_K), action([] { return showGlobalSearch(); })});
    keys.push_back({QKeySequence(Qt::META | Qt::Key_K), action([] { return showGlobalSearch(); })});
    keys.push_back({QKeySequence(Qt::Key_F10), [] { openFirstMenu(); }});
    keys.push_back({QKeySequence(Qt::Key_Escape), [this] { closeOverlay(); }, [this] { return overlay; }});
    return withKeys(std::move(keys),
                    column({when(isWide(), [&] { return menuBar(menus); }), filling(std::move(content))}));
}

Element Shell::toolbar() {
    const PageRow& shown = pageOrHome(current);
    return view<ShellToolbar>(toolbarTitle,
                              ShellToolbar::Options{.usual = {tr(shown.label), {}},
                                                    .toggleSidebar = [this] { toggleSidebar(); },
                                                    .sidebarShown = sidebarShown()});
}

Element Shell::slidingSidebar() {
    sidebar.to(sidebarShown() ? 1 : 0);
    return slide(sidebar.at(), view<Sidebar>(Sidebar::Options{
                                   .selected = current, .close = docked() ? std::function<void()>() : [this] {
                                       closeOverlay();
                                   }}));
}

Element Shell::topBar() {
    return box(row({brandMark(true), fill(),
                    iconButton("search", tr("Search"), [] { return showGlobalSearch(); }), statusDot(false),
                    view<AttentionBell>()})
                   .gap(4)
                   .padding({16, 0, 8, 0})
                   .height(60))
        .look({.fill = theme::black});
}

Element Shell::bottomNavigation() {
    Elements entries;
    bool isListed = false;
    const auto entry = [&](const QString& iconName, const QString& label, bool selected, Action act) {
        const QRgb ink = selected ? theme::white : theme::secondary;
        entries.push_back(press(column({centered(icon(iconName, 22, ink)),
                                        text(label)
                                            .font(12, selected ? theme::semibold : theme::medium)
                                            .color(ink)
                                            .cut()
                                            .align(Qt::AlignHCenter)})
                                    .gap(2)
                                    .along(Along::center))
                              .look({.fill = selected ? theme::at(0.2, theme::indigo) : 0, .radius = 16})
                              .height(56)
                              .grow()
                              .role(Role::tab, selected)
                              .onTap(std::move(act)));
    };
    for (const PageRow* row : visiblePages())
        if (row->inNarrowBar) {
            isListed |= row->page == current;
            entry(row->icon, tr(row->label), row->page == current, [to = row->page] { openPage(to); });
        }
    entry("menu", tr("More"), !isListed, [this] {
        openLayer(
            [this](Leave leave) {
                return view<Sidebar>(Sidebar::Options{.selected = current, .close = leave, .touch = true});
            },
            {.kind = LayerKind::drawer});
    });
    return box(row(std::move(entries)).gap(4).padding(8, 4).height(64)).look({.fill = theme::black});
}
