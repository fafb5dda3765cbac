#pragma once

#include "data/store.h"
#include "monkey/other_computer.h"
#include "monkey/play.h"
#include "support/user.h"
#include "support/wait.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QAccessible>
#include <QApplication>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QWheelEvent>
#include <unistd.h>

#if __has_feature(address_sanitizer)
extern "C" size_t __sanitizer_get_current_allocated_bytes();
extern "C" void __sanitizer_print_memory_profile(size_t percent, size_t places);
#else
inline size_t __sanitizer_get_current_allocated_bytes() { return 0; }
inline void __sanitizer_print_memory_profile(size_t, size_t) {}
#endif

// Somebody at the window who does whatever comes to mind.
class Person {
public:
    Person()
        : window(*Window::current())
        , mayClose(std::exchange(window.mayClose, [] { return false; })) // nobody quits before the end
        , user(window) {}

    void act() {
        if (store->locked() && play.chance(15)) return signIn();
        const int kind = play.below(100);
        if (play.chance(controls().size() < 4 ? 30 : 3))
            return play.say("leaves"), user.press(Qt::Key_Escape);
        if (kind < 3) return clickAnywhere();
        if (kind < 48) return press();
        if (kind < 62) return type();
        if (kind < 76) return pressKeys();
        if (kind < 82) return drag();
        if (kind < 87) return scroll();
        if (kind < 89) return resize();
        news();
    }

    // What is typed must never go to something that is covered, and whoever listens hears all there is.
    void check() {
        if (play.step % 10 == 0) listen(QAccessible::queryAccessibleInterface(&window));
        const QWidget *focused = window.focusWidget(), *top = window.top()->widget();
        const bool covered = focused && focused != top && !top->isAncestorOf(focused) && layerOf(*focused);
        if (covered && !floats(*layerOf(*focused)))
            fail("the keyboard is at something covered: " + nameOf(*focused));
    }

    void quit() {
        play.say("quits");
        window.mayClose = mayClose;
        play.chance(50) ? user.press(QKeySequence("Ctrl+Q")) : void(window.QWidget::close());
    }

    // Leaves whatever is open, and looks whether the keyboard still works and what has piled up.
    void rest() {
        play.say("rests");
        openElsewhere(false);
        QTest::qWait(300); // what was begun ends
        if (store->readOnly()) finished(shopKeeper().takeOver());
        if (!comesTrue([] { return !store->readOnly(); })) fail("the shop can't be taken over");
        prepareShop();
        shopKeeper().settings.staffLock = false;
        shopKeeper().changed();
        leaveAll();
        restoreShop();
        window.resize(1440, 900);
        settle();
        leaveAll();
        user.press(QKeySequence("Ctrl+K"));
        user.type("abc");
        const auto* search = qobject_cast<QLineEdit*>(window.focusWidget());
        if (!search || search->text() != "abc") fail("the keyboard is dead");
        leaveAll();
        openPage(todayPage);
        QTest::qWait(6000); // short messages go
        play.say(QString("at rest: %1 KB, %2 widgets")
                     .arg(__sanitizer_get_current_allocated_bytes() / 1024)
                     .arg(QApplication::allWidgets().size()));
        if (play.step == play.steps) __sanitizer_print_memory_profile(90, 25); // what has piled up
    }

private:
    static void listen(QAccessibleInterface* one) {
        if (!one || !one->isValid()) qFatal("somebody who listens finds nothing");
        one->text(QAccessible::Name), one->text(QAccessible::Description);
        one->role(), one->state(), one->rect();
        for (int i = 0; i < one->childCount(); ++i) listen(one->child(i));
    }

    [[noreturn]] void fail(const QString& problem) {
        window.grab().save(QString("monkey-%1.png").arg(getpid()));
        play.say("On the screen: " + user.texts().join(" | "));
        qFatal("%s", qPrintable(problem));
    }

    // Escape, and the last button of whatever asks back.
    void leaveAll() {
        for (int tried = 0; openLayers() > 1; ++tried) {
            if (tried == 30) fail("a layer can't be closed");
            const int before = openLayers();
            user.press(Qt::Key_Escape);
            QTest::qWait(20);
            const auto buttons = controls();
            if (openLayers() >= before && !buttons.empty()) click(*buttons.back());
        }
    }
    static const Layer* layerOf(const QWidget& widget) {
        if (const auto* canvas = dynamic_cast<const Canvas*>(&widget))
            if (const auto* layer = dynamic_cast<Layer*>(canvas->node)) return layer;
        return widget.parentWidget() ? layerOf(*widget.parentWidget()) : nullptr;
    }
    static bool floats(const Layer& layer) {
        return layer.options.kind == LayerKind::note || layer.options.kind == LayerKind::tip;
    }
    int openLayers() const {
        int open = 0;
        for (QObject* child : window.children())
            if (const auto* widget = qobject_cast<QWidget*>(child))
                if (const Layer* layer = layerOf(*widget)) open += !floats(*layer);
        return open;
    }

    static QPoint middle(const QWidget& widget) { return widget.visibleRegion().boundingRect().center(); }

    // What can be pressed or typed into and isn't covered.
    std::vector<QWidget*> controls() const {
        std::vector<QWidget*> found;
        for (auto* widget : window.findChildren<QWidget*>()) {
            const bool control = dynamic_cast<PressWidget*>(widget) || qobject_cast<QLineEdit*>(widget) ||
                                 qobject_cast<QPlainTextEdit*>(widget);
            if (!control || !widget->isVisible() || widget->visibleRegion().isEmpty()) continue;
            const QWidget* there = window.childAt(widget->mapTo(&window, middle(*widget)));
            if (there == widget || widget->isAncestorOf(there)) found.push_back(widget);
        }
        return found;
    }
    static QString nameOf(const QWidget& widget) {
        const auto* canvas = dynamic_cast<const Canvas*>(&widget);
        const QString words = canvas && canvas->node ? wordsIn(*canvas->node).left(60) : QString();
        return widget.objectName() + " \"" + words + '"';
    }
    void click(QWidget& widget) { user.clickAt(widget.mapTo(&window, middle(widget))); }

    void press() {
        const auto all = controls();
        if (all.empty()) return;
        QWidget* widget = play.oneOf(all);
        for (int look = 0; look < 4; ++look) // rather something new
            if (QWidget* other = play.oneOf(all); pressed[nameOf(*other)] < pressed[nameOf(*widget)])
                widget = other;
        const QString name = nameOf(*widget);
        ++pressed[name];
        const QPoint at = widget->mapTo(&window, middle(*widget));
        const int way = play.below(20);
        play.say((way == 0 ? "right-clicks " : way == 1 ? "double-clicks " : "clicks ") + name);
        if (way > 2) return user.clickAt(at);
        QTest::mouseMove(window.windowHandle(), at);
        if (way == 2)
            return QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, at), news(); // at once
        if (way == 1) return QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, at);
        QTest::mouseClick(window.windowHandle(), Qt::RightButton, {}, at);
    }

    void clickAnywhere() {
        const QPoint at(play.below(window.width()), play.below(window.height()));
        if (play.chance(20))
            return QTest::mouseMove(window.windowHandle(), at), QTest::qWait(800); // for a tooltip
        play.say(QString("clicks at %1, %2").arg(at.x()).arg(at.y()));
        user.clickAt(at);
    }

    void type() {
        static const QStringList words{"1234\n",      "Anna",       "iphone",   "a",        "0",  "-1,5",
                                       "99999999999", "31.12.2026", "æøå 漢",   "\n",       "  ", "QM",
                                       "(\"'%1",      "x@y.z",      "1.000,50", "samsung s"};
        std::vector<QWidget*> fields;
        for (QWidget* widget : controls())
            if (!dynamic_cast<PressWidget*>(widget)) fields.push_back(widget);
        if (QWidget* field = play.oneOf(fields); field && play.chance(70)) {
            play.say("goes to " + nameOf(*field));
            click(*field);
        }
        const QString text = play.oneOf(words);
        play.say("types " + text.trimmed());
        user.type(text);
    }

    void pressKeys() {
        static const QStringList all{"Escape",      "Escape",
                                     "Return",      "Return",
                                     "Tab",         "Tab",
                                     "Tab",         "Shift+Tab",
                                     "Space",       "Up",
                                     "Down",        "Down",
                                     "Left",        "Right",
                                     "Home",        "End",
                                     "PgUp",        "PgDown",
                                     "Backspace",   "Del",
                                     "Ctrl+A",      "Ctrl+V",
                                     "Ctrl+X",      "Ctrl+Z",
                                     "Ctrl+N",      "Ctrl+K",
                                     "Ctrl+1",      "Ctrl+2",
                                     "Ctrl+3",      "Ctrl+4",
                                     "Ctrl+5",      "Ctrl+,",
                                     "Ctrl+R",      "Ctrl+Alt+S",
                                     "Ctrl+Alt+I",  "Ctrl+P",
                                     "Ctrl+Return", "Ctrl+Shift+Return"};
        const QString keys = play.oneOf(all);
        play.say("presses " + keys);
        user.press(QKeySequence(keys));
    }

    void drag() {
        const QWidget* from = play.oneOf(controls());
        if (!from) return;
        const QPoint start = from->mapTo(&window, middle(*from));
        const QPoint end(play.below(window.width()),
                         play.chance(50) ? start.y() : play.below(window.height()));
        play.say(QString("drags to %1, %2: ").arg(end.x()).arg(end.y()) + nameOf(*from));
        QWindow* handle = window.windowHandle();
        QTest::mouseMove(handle, start);
        QTest::mousePress(handle, Qt::LeftButton, {}, start);
        if (play.chance(20)) QTest::qWait(200);
        for (int part = 1; part <= 5; ++part) QTest::mouseMove(handle, start + (end - start) * part / 5);
        if (play.chance(25)) news(), settle();
        if (play.chance(10)) user.press(QKeySequence(play.chance(50) ? "Escape" : "Ctrl+2"));
        QTest::mouseRelease(handle, Qt::LeftButton, {}, end);
    }

    void scroll() {
        const QPoint at(play.below(window.width()), play.below(window.height())),
            by(play.chance(20) ? 300 : 0, play.below(1600) - 1000);
        QWidget* there = window.childAt(at);
        if (!there) return;
        play.say(QString("scrolls by %1 at %2, %3").arg(by.y()).arg(at.x()).arg(at.y()));
        QWheelEvent event(there->mapFrom(&window, at), window.mapToGlobal(at), by, by, Qt::NoButton, {},
                          Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&event);
        qApp->notify(there, &event);
    }

    void resize() {
        const QSize size =
            play.chance(40) ? QSize(1440, 900) : QSize(700 + play.below(1000), 560 + play.below(600));
        play.say(QString("window of %1 x %2").arg(size.width()).arg(size.height()));
        window.resize(size);
    }

    Window& window;
    const std::function<bool()> mayClose;
    QHash<QString, int> pressed;
    User user;
};
