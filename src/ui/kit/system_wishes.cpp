/*
 * Passes the system's text size and wish for less motion to a callback. On Linux a Follower asks
 * over the session bus and listens for changes; on a Mac the setting is read at once and again
 * when the program becomes active. The callback gets the whole set of wishes, in which whatever
 * isn't known keeps its default. Elsewhere it isn't called.
 */
#include "ui/kit/system_wishes.h"

#include <QtGlobal>
#ifdef Q_OS_LINUX

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusVariant>

// Desktops answer through one common service, whatever they are made with.
namespace {

const QString service = QStringLiteral("org.freedesktop.portal.Desktop");
const QString path = QStringLiteral("/org/freedesktop/portal/desktop");
const QString settings = QStringLiteral("org.freedesktop.portal.Settings");
const QString group = QStringLiteral("org.gnome.desktop.interface");
const QString textScale = QStringLiteral("text-scaling-factor"),
              animations = QStringLiteral("enable-animations");

class Follower : public QObject {
    Q_OBJECT
public:
    explicit Follower(std::function<void(const SystemWishes&)> tell)
        : QObject(QCoreApplication::instance())
        , tell(std::move(tell)) {
        auto bus = QDBusConnection::sessionBus();
        // Listens before it asks, so that a change made between the two isn't missed. The slot is
        // found by its written signature, which has to match changed().
        bus.connect(service, path, settings, QStringLiteral("SettingChanged"), this,
                    SLOT(changed(QString, QString, QDBusVariant)));
        for (const QString& key : {textScale, animations}) {
            auto question = QDBusMessage::createMethodCall(service, path, settings, QStringLiteral("Read"));
            question << group << key;
            // The answers come later, through the event loop, and each in its own time: the
            // callback may run once for the text size and again for the animations. A failed or
            // empty answer leaves the default.
            auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
            connect(answer, &QDBusPendingCallWatcher::finished, this, [this, key, answer] {
                const QDBusMessage reply = answer->reply();
                if (!answer->isError() && !reply.arguments().isEmpty()) take(key, reply.arguments()[0]);
                answer->deleteLater();
            });
        }
    }

private Q_SLOTS:
    void changed(const QString& where, const QString& key, const QDBusVariant& value) {
        if (where == group) take(key, value.variant());
    }

private:
    void take(const QString& key, QVariant value) {
        while (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
        // A size of 0 or one that isn't a number is passed over, and the callback isn't run.
        if (key == textScale && value.toDouble() > 0)
            wishes.textScale = value.toDouble();
        else if (key == animations)
            wishes.lessMotion = !value.toBool();
        else
            return;
        tell(wishes);
    }
    SystemWishes wishes;
    std::function<void(const SystemWishes&)> tell;
};

} // namespace

void followSystemWishes(std::function<void(const SystemWishes&)> tell) {
    // Without a session there is nobody to ask, and looking for one would start it.
    if (!qEnvironmentVariableIsEmpty("DBUS_SESSION_BUS_ADDRESS")) new Follower(std::move(tell));
}

#include "system_wishes.moc"

#elif defined(Q_OS_MACOS)

#include <QGuiApplication>
#include <objc/message.h>
#include <objc/runtime.h>

// A Mac has no text size for all programs, but may be asked for less movement.
static bool wantsLessMotion() {
    // objc_msgSend has to be called through a pointer of the method's exact type, as arguments and
    // result are passed according to it.
    const auto workspace = reinterpret_cast<id (*)(Class, SEL)>(objc_msgSend)(
        objc_getClass("NSWorkspace"), sel_registerName("sharedWorkspace"));
    return reinterpret_cast<BOOL (*)(id, SEL)>(objc_msgSend)(
        workspace, sel_registerName("accessibilityDisplayShouldReduceMotion"));
}

void followSystemWishes(std::function<void(const SystemWishes&)> tell) {
    const auto ask = [tell = std::move(tell)] { tell({.lessMotion = wantsLessMotion()}); };
    // Runs the callback before followSystemWishes returns, unlike on Linux, so whatever it touches
    // must be ready by then.
    ask();
    // It is changed in another program, from which one comes back.
    QObject::connect(qApp, &QGuiApplication::applicationStateChanged, qApp, [ask](Qt::ApplicationState now) {
        // Asks at each return to the program, so the callback also runs when nothing has changed.
        if (now == Qt::ApplicationActive) ask();
    });
}

#else
void followSystemWishes(std::function<void(const SystemWishes&)>) {}
#endif
