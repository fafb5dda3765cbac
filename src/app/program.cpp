#include "app/program.h"
#include "app/main_runtime.h"
#include "data/device_catalog.h"
#include "data/edit.h"
#include "data/price_list.h"
#include "data/search_index.h"
#include "network/shop_link.h"
#include "ui/frame/lost_data.h"
#include "ui/frame/root.h"
#include "ui/frame/update_check.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/messages.h"
#include "ui/kit/window.h"
#include "ui/shop/quitting.h"
#include "ui/shop/ui_prefs.h"
#include "util/pause.h"

#include <QApplication>
#include <QEvent>
#include <QScopedValueRollback>
#include <QScreen>
#include <QThreadPool>

using namespace std::chrono_literals;

namespace {
// The menu, the Dock and the end of the person's session ask the whole program to quit. Closing the window
// may mean less.
class QuitRequests : public QObject {
public:
    explicit QuitRequests(std::function<bool()> mayQuit)
        : mayQuit(std::move(mayQuit)) {
        qApp->installEventFilter(this);
    }
    bool eventFilter(QObject* to, QEvent* event) override {
        if (event->type() != QEvent::Quit || to != qApp || mayQuit()) return false;
        event->ignore();
        return true;
    }

private:
    const std::function<bool()> mayQuit;
};
} // namespace

Program::Program()
    : window(std::make_unique<Window>(view<Root>())) {
    window->setWindowTitle("Quelmo");
    window->setMinimumSize(700, 560);
    const QSize frame(8, 40); // what the system draws around it, or nearly
    window->resize(QSize(1440, 900).boundedTo(window->screen()->availableSize() - frame));
    window->mayClose = [this] { return mayClose(); };
    quitRequests = std::make_unique<QuitRequests>([this] {
        const QScopedValueRollback whole(wholeProgram, true);
        return window->mayClose();
    });
    theme::followSystem();
    window->show();
    startFlow(open());
}

Program::~Program() {
    quitRequests.reset();
    // A page that goes keeps its draft, which would be told to what has gone already.
    for (auto* one : {&following, &followingData, &followingShop, &followingNetwork}) *one = {};
    runtime.reset();
    window.reset();
    shopLink = nullptr;
    network.reset();
    store = nullptr;
}

// What nobody needs before the shop is on the screen. Somebody may be typing there by now, so that each part
// has a turn of its own.
static Task<> prepareForWork(QObject* window) {
    QThreadPool::globalInstance()->start([] { DeviceCatalog::load(); });
    if (store) {
        store->search().prepare();
        co_await pause(10ms, window);
        priceSearch().find(store->items, {});
        co_await pause(10ms, window);
    }
    startFlow(checkForUpdate());
}

Task<> Program::open() {
    QString failure;
    try {
        shop = co_await AppStore::open({.backupCopyDir = [] { return uiPrefs().backupCopyDir(); }});
    } catch (const std::exception&) {
        failure = friendlyError(std::current_exception());
    }
    if (!shop) co_return explain(failure);

    store = shop.get();
    uiPrefs().load(store->folder());
    followLanguageAndTextSize();
    followWindowState();
    co_await joinNetwork();
    stayReachable();
    showOpenedStore();
    startFlow(settleLostData());
    co_await pause(1500ms, window.get());
    co_await prepareForWork(window.get());
}

// Before anybody can change something, so that no change escapes the other computers. A shop with one
// computer has nothing to wait for.
Task<> Program::joinNetwork() {
    network = std::make_unique<ShopLink>(*shop);
    shopLink = network.get();
    // Of two programs with the same data only the one that may write it is in the network.
    inNetwork = !shop->readOnly();
    followingData = shop->listen([this] {
        const bool mayWrite = !shop->readOnly();
        if (std::exchange(inNetwork, mayWrite) != mayWrite)
            startFlow(mayWrite ? takePlace() : network->close());
    });
    if (inNetwork) co_await network->start();
}

Task<> Program::takePlace() {
    co_await network->start();
    co_await settleLostData();
}

Task<> Program::settleLostData() {
    if (!shop->dataWasLost() || shop->memberClient) co_return; // a member's comes from the main computer
    if (std::exchange(settling, true)) co_return;
    co_await decideAboutLostData();
    settling = false;
    co_await network->start(); // a main computer waited for its data
}

void Program::explain(const QString& failure) {
    const auto content = [failure](Leave) {
        return dialogPanel({.title = tr("The shop's data could not be opened"),
                            .body = text(failure).color(theme::secondary),
                            .actions = {filledButton(tr("Quit"), [] { QCoreApplication::quit(); })}});
    };
    released = true; // there is nothing to save
    openLayer(content, {.escapeLeaves = false});
}

// Every screen changes at once, and texts of the settings that nobody has edited follow the language.
void Program::followLanguageAndTextSize() {
    const auto follow = [this] {
        const AppSettings& settings = store->settings;
        const bool sameLanguage = settings.appLanguage() == L10n::language();
        const bool sameSize = !theme::setTextScale(settings.largeText ? 1.15 : 1);
        if (sameLanguage && sameSize) return;
        if (!sameLanguage) L10n::use(settings.appLanguage());
        L10n::ensure(settings.documentLanguageFor());
        if (!store->readOnly()) edit([](AppStore& shop) { shop.settings.localizeDefaults(); });
        window->renew();
    };
    following = store->listen(follow);
    follow();
}

void Program::followWindowState() {
    QObject::connect(qApp, &QGuiApplication::applicationStateChanged, window.get(),
                     [this](Qt::ApplicationState state) {
                         if (state != Qt::ApplicationActive)
                             return startFlow([]() -> Task<> { co_await shopKeeper().flush(); }());
                         startFlow(shopKeeper().resume());
#ifdef Q_OS_MACOS // a click on its icon in the Dock
                         if (window->isHidden()) showWindow();
#endif
                     });
}

void Program::stayReachable() {
    runtime = std::make_unique<MainRuntime>(MainRuntime::Doors{
        .open = [this] { showWindow(); },
        .quit = [this] { askToQuit(); },
        .failed =
            [this] {
                if (shop->readOnly()) return;
                shop->log(tr("The main computer could not stay running in the background."));
                shop->saveQuietly();
            }});
    const auto follow = [this] {
        const LinkView& now = network->view();
        runtime->follow({.main = now.role == LinkRole::main,
                         .devices = now.devices,
                         .startWithComputer = shop->settings.startWithComputer});
        // Somebody stands at another computer and waits for the owner's answer here.
        if (!now.joiningDigits.isEmpty() && window->isHidden()) showWindow();
    };
    followingShop = shop->listen(follow);
    followingNetwork = network->listen(follow);
    follow();
}

void Program::showWindow() {
    window->setWindowState(window->windowState() & ~Qt::WindowMinimized);
    window->show();
    window->raise();
    window->activateWindow();
}

bool Program::mayClose() {
    if (released) return true;
    if (!wholeProgram && runtime && runtime->outlivesWindow())
        window->hide();
    else
        askToQuit();
    return false;
}

void Program::askToQuit() {
    if (std::exchange(quitting, true)) return showWindow(); // a question may stand there
    startFlow(quit());
}

Task<> Program::quit() {
    const auto mayAskAgain = qScopeGuard([this] { quitting = false; }); // whatever went wrong
    const bool sure = co_await mayQuit();
    if (!sure) co_return;
    if (shop) co_await shop->close();
    released = true;
    QCoreApplication::quit();
}

Task<bool> Program::mayQuit() {
    if (runtime && runtime->isMain()) {
        showWindow();
        const bool sure = co_await confirm({.title = tr("Quit Quelmo?"),
                                            .message = tr("Other devices will lose their connection."),
                                            .confirmLabel = tr("Quit"),
                                            .destructive = true,
                                            .aboveCover = true});
        if (!sure) co_return false;
    }
    if (!shop) co_return true;
    for (auto waited = 0ms; Unfinished::any() && waited < 10s; waited += 50ms)
        co_await pause(50ms, window.get());
    aboutToQuit().notify(); // somebody may have typed on meanwhile
    const bool saved = co_await shop->flush() || shop->readOnly();
    if (!saved && !co_await leavesUnsaved()) co_return false;
    if (!network) co_return true;
    co_await network->close(); // which saves once more
    if (!saved || shop->readOnly() || co_await shop->flush()) co_return true;
    const bool anyway = co_await leavesUnsaved();
    if (!anyway) co_await network->start();
    co_return anyway;
}

Task<bool> Program::leavesUnsaved() {
    showWindow();
    const bool anyway =
        co_await confirm({.title = tr("Quit without saving?"),
                          .message = tr("Your changes could not be saved. Check that the disk is not full "
                                        "and the data folder is still there."),
                          .confirmLabel = tr("Quit"),
                          .destructive = true,
                          .aboveCover = true});
    co_return anyway;
}
