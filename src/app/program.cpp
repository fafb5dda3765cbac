#include "app/program.h"
#include "data/device_catalog.h"
#include "data/edit.h"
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

#include <QApplication>
#include <QScreen>
#include <QThreadPool>
#include <QTimer>

Program::Program()
    : window(std::make_unique<Window>(view<Root>())) {
    window->setWindowTitle("Quelmo");
    window->setMinimumSize(700, 560);
    window->resize(QSize(1440, 900).boundedTo(window->screen()->availableSize()));
    window->mayClose = [this] { return mayClose(); };
    theme::followSystem();
    window->show();
    startFlow(open());
}

Program::~Program() {
    window.reset();
    shopLink = nullptr;
    network.reset();
    store = nullptr;
}

// What nobody needs before the shop is on the screen.
static void prepareForWork() {
    QThreadPool::globalInstance()->start([] { DeviceCatalog::load(); });
    if (store) store->search().prepare();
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
    showOpenedStore();
    startFlow(settleLostData());
    QTimer::singleShot(1500, window.get(), prepareForWork);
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
                     [](Qt::ApplicationState state) {
                         if (state == Qt::ApplicationActive)
                             startFlow(shopKeeper().resume());
                         else
                             startFlow([]() -> Task<> { co_await shopKeeper().flush(); }());
                     });
}

bool Program::mayClose() {
    if (released) return true;
    if (!std::exchange(quitting, true)) startFlow(quit());
    return false;
}

Task<> Program::quit() {
    if (shop) {
        aboutToQuit().notify();
        const bool saved = co_await shop->flush() || shop->readOnly();
        if (!saved) {
            const bool anyway = co_await confirm({.title = tr("Quit without saving?"),
                                                  .message = tr("Your changes could not be saved. Check that "
                                                                "the disk is not full and the data folder is "
                                                                "still there."),
                                                  .confirmLabel = tr("Quit"),
                                                  .destructive = true,
                                                  .aboveCover = true});
            if (!anyway) {
                quitting = false;
                co_return;
            }
        }
        if (network) co_await network->close();
        co_await shop->close();
    }
    released = true;
    QCoreApplication::quit();
}
