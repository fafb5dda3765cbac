#include "ui/frame/shell.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/frame/data_lock.h"
#include "ui/frame/focused_job.h"
#include "ui/frame/global_search.h"
#include "ui/frame/menu_bar.h"
#include "ui/frame/sidebar.h"
#include "ui/frame/toolbar.h"
#include "ui/frame/ui_prefs.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/settings/recovery_code.h"

#include <QTimer>

namespace {
// A frame that is made anew, after the lock screen for example, opens where the last one stood.
int lastPage = -1;
Shell* frame = nullptr;

QString failureNow() {
    const QString error = store->lastError();
    return error.isEmpty() ? QString() : QString::number(store->saveFailures()) + ":" + error;
}
} // namespace

void shellGoTo(int page) {
    if (frame) frame->go(page);
}

Shell::Shell()
    : current(lastPage < 0 ? homePage() : lastPage) {
    frame = this;
    follow(uiPrefs());
    follow(focusedJob());
    follow(*store, [this] {
        announceFailedSave();
        offerRecoveryCode();
        refresh();
    });
    seenFailure = failureNow();
    if (const QString error = store->lastError(); !error.isEmpty())
        QTimer::singleShot(0, QCoreApplication::instance(), [error] { snack(error); });
    sidebar.jump(uiPrefs().sidebarHidden() ? 0 : 1);
}

Shell::~Shell() {
    if (frame == this) frame = nullptr;
}

void Shell::go(int page) {
    if (page != current) toolbarTitle->set(std::nullopt);
    lastPage = current = page;
    closeOverlay();
    refresh();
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

Element Shell::page() const {
    const auto pages = allDestinations();
    const Destination* shown = destination(pages, destinationVisible(current) ? current : homePage());
    return shown ? Element(view<DataLockGuard>(shown->page()).key(QString::number(shown->index))) : Element();
}

// One tree for every width: the page, and what is typed there, outlives a change of the layout.
Element Shell::build() {
    const bool wide = isWide();
    const Element content =
        toolbarScope(wide ? toolbarTitle : nullptr,
                     column({wide ? toolbar() : topBar(), filling(page()),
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
        stack({row({over ? Element() : navigation, content}).gap(0).across(Across::stretch), dim,
               when(over, row({navigation, fill()}).gap(0).across(Across::stretch))}));
}

Element Shell::withMenusAndKeys(Element content) {
    const auto menus = frameMenus({.go = [this](int page) { go(page); },
                                   .toggleSidebar = [this] { toggleSidebar(); },
                                   .sidebarShown = sidebarShown()});
    auto keys = keysOf(menus);
    keys.push_back({QKeySequence(Qt::CTRL | Qt::Key_K), action([] { return showGlobalSearch(); })});
    keys.push_back({QKeySequence(Qt::META | Qt::Key_K), action([] { return showGlobalSearch(); })});
    keys.push_back({QKeySequence(Qt::Key_F10), [] { openFirstMenu(); }});
    keys.push_back({QKeySequence(Qt::Key_Escape), [this] { closeOverlay(); }, [this] { return overlay; }});
    return withKeys(std::move(keys),
                    column({when(isWide(), [&] { return menuBar(menus); }), filling(std::move(content))}));
}

Element Shell::toolbar() {
    const auto pages = allDestinations();
    const Destination* shown = destination(pages, destinationVisible(current) ? current : homePage());
    return view<ShellToolbar>(
        toolbarTitle,
        ShellToolbar::Options{.usual = {shown ? shown->label : QString(),
                                        current == todayPage ? fmtDate(Time::now()) : QString()},
                              .go = [this](int page) { go(page); },
                              .toggleSidebar = [this] { toggleSidebar(); },
                              .sidebarShown = sidebarShown()});
}

Element Shell::slidingSidebar() {
    sidebar.to(sidebarShown() ? 1 : 0);
    return slide(sidebar.at(),
                 view<Sidebar>(Sidebar::Options{.selected = current,
                                                .go = [this](int page) { go(page); },
                                                .close = docked() ? std::function<void()>()
                                                                  : [this] { closeOverlay(); }}));
}

Element Shell::topBar() {
    return box(row({brandMark(true), fill(),
                    iconButton("search", tr("Search"), [] { return showGlobalSearch(); })})
                   .padding({16, 0, 4, 0})
                   .height(60))
        .look({.fill = theme::black});
}

Element Shell::bottomNavigation() {
    const auto pages = allDestinations();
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
    for (int index : {todayPage, jobsPage, counterPage, customersPage})
        if (const Destination* row = destinationVisible(index) ? destination(pages, index) : nullptr) {
            isListed |= index == current;
            entry(row->icon, row->label, index == current, [this, index] { go(index); });
        }
    entry("menu", tr("More"), !isListed, [this] {
        openLayer(
            [this](Leave leave) {
                return view<Sidebar>(Sidebar::Options{.selected = current,
                                                      .go = [](int page) { shellGoTo(page); },
                                                      .close = leave,
                                                      .touch = true});
            },
            {.kind = LayerKind::drawer});
    });
    return box(row(std::move(entries)).gap(4).padding(8, 4).height(64)).look({.fill = theme::black});
}
