#include "support/user.h"
#include "ui/kit/canvas.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTest>
#include <QTimer>
#include <QWheelEvent>
#include <QWindow>
#include <optional>

void settle() {
    // What is done at once may ask for more.
    for (int round = 0; round < 5; ++round) {
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

bool eventually(const std::function<bool()>& condition, int ms) {
    QElapsedTimer time;
    time.start();
    QTimer tick; // for conditions that no event tells of
    tick.start(5);
    settle();
    while (!condition()) {
        if (time.elapsed() > ms) return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    return true;
}

namespace {

// Layers from the lowest to the highest.
std::vector<Node*> layersOf(const QWidget& window) {
    std::vector<Node*> layers;
    for (QObject* child : window.children())
        if (auto* canvas = dynamic_cast<Canvas*>(child); canvas && canvas->isVisible() && canvas->node)
            layers.push_back(canvas->node);
    return layers;
}

QWidget* editOf(const Node& node) {
    const QWidget* widget = node.widget();
    if (!widget) return nullptr;
    if (auto* line = widget->findChild<QLineEdit*>({}, Qt::FindDirectChildrenOnly)) return line;
    return widget->findChild<QPlainTextEdit*>({}, Qt::FindDirectChildrenOnly);
}
QString typedInto(const QWidget* edit) {
    if (auto* line = qobject_cast<const QLineEdit*>(edit)) return line->displayText();
    auto* text = qobject_cast<const QPlainTextEdit*>(edit);
    return text ? text->toPlainText() : QString();
}

bool isHidden(const Node& node) { return node.widget() && node.widget()->isHidden(); }

void collectTexts(const Node& node, QStringList& found) {
    if (isHidden(node)) return;
    if (!node.shownText().isEmpty()) found << node.shownText();
    if (const QString typed = typedInto(editOf(node)); !typed.isEmpty()) found << typed;
    node.visit([&](Node& child) { collectTexts(child, found); });
}

void collectCutTexts(const Node& node, QStringList& found) {
    if (isHidden(node)) return;
    if (node.isCut()) found << (editOf(node) ? editOf(node)->accessibleName() : node.shownText());
    node.visit([&](Node& child) { collectCutTexts(child, found); });
}

struct Match {
    Node* node = nullptr;
    int rank = 0; // the lower the better
};

// As somebody hears it.
QString nameOf(const QWidget& widget) {
    return QAccessible::queryAccessibleInterface(const_cast<QWidget*>(&widget))->text(QAccessible::Name);
}

// How well a node fits what somebody looks for; the control before the words on it.
std::optional<int> fit(const Node& node, const QString& what) {
    const QWidget* widget = node.widget();
    const auto* press = dynamic_cast<const PressWidget*>(widget);
    const bool control = press || editOf(node);
    const QString words = press ? wordsIn(node) : node.shownText();
    const bool exact =
        node.spec().name == what || words == what || node.shownText() == what ||
        (control && (nameOf(*widget) + ", ").startsWith(what + ", ")); // a picker's value follows
    if (exact) return control && widget->isEnabled() ? 0 : 1;
    if (!words.contains(what)) return std::nullopt;
    return control ? 2 : 3;
}

void search(const Node& in, const QString& what, Match& best) {
    in.visit([&](Node& child) {
        if (isHidden(child)) return;
        const auto rank = fit(child, what);
        // A control inside another one is the closer match.
        if (rank && (!best.node || *rank < best.rank || (*rank == best.rank && best.node == &in)))
            best = {&child, *rank};
        search(child, what, best);
    });
}

Node* findNode(const QWidget& window, const QString& what) {
    const auto layers = layersOf(window);
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        Match best;
        search(**layer, what, best);
        if (best.node) return best.node;
    }
    return nullptr;
}

QWidget* surfaceOf(const Node& node) { return node.parent()->canvas(); }

void scrollTo(const Node& node) {
    const QRect part = node.rect();
    QWidget* surface = surfaceOf(node);
    for (auto* scroll = node.ancestor<ScrollNode>(); scroll; scroll = scroll->ancestor<ScrollNode>()) {
        const QRect there(surface->mapTo(scroll->canvas(), part.topLeft()), part.size());
        if (!scroll->seen().contains(there)) scroll->reveal(there);
    }
}

// In the middle of what is seen of it.
QPoint middle(const Node& node, const QWidget& window) {
    QWidget* surface = surfaceOf(node);
    const QRect seen = node.rect() & surface->visibleRegion().boundingRect();
    return surface->mapTo(&window, (seen.isEmpty() ? node.rect() : seen).center());
}

bool isReached(const Node& node, const QWidget& window, QPoint at) {
    const QWidget* there = window.childAt(at);
    const QWidget* wanted = node.widget() ? node.widget() : surfaceOf(node);
    return there && (there == wanted || wanted->isAncestorOf(there));
}

} // namespace

User::User(Window& window)
    : window(window) {
    window.show();
    window.activateWindow();
    waitFor([&] { return window.isActiveWindow() && window.windowHandle()->isExposed(); }, "the window");
}

void User::fail(const QString& problem) {
    screenshot("failed");
    throw std::runtime_error((problem + "\nOn the screen: " + texts().join(" | ")).toStdString());
}

void User::waitFor(const std::function<bool()>& condition, const QString& what) {
    if (!eventually(condition)) fail("Waited in vain for " + what);
}

QPoint User::reach(const QString& what) {
    QPoint at;
    QString problem = "There is no ";
    const bool reached = eventually([&] {
        const Node* node = findNode(window, what);
        if (!node) return false;
        scrollTo(*node);
        at = middle(*node, window);
        problem = "Can't reach ";
        return isReached(*node, window, at);
    });
    if (!reached) fail(problem + '"' + what + '"');
    return at;
}

void User::clickAt(QPoint at) {
    QTest::mouseMove(window.windowHandle(), at);
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, at);
    settle();
}
void User::click(const QString& what) { clickAt(reach(what)); }
void User::doubleClick(const QString& what) {
    const QPoint at = reach(what);
    QTest::mouseMove(window.windowHandle(), at);
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, at);
    settle();
}
void User::doubleClickSlowly(const QString& what) { clickInHaste(what, 2); }
void User::tripleClick(const QString& what) { clickInHaste(what, 3); }
void User::clickInHaste(const QString& what, int times) {
    const QPoint at = reach(what);
    for (int i = 0; i < times; ++i) {
        clickAt(at);
        QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
    }
    QTest::lastMouseTimestamp += QTest::mouseDoubleClickInterval;
}
void User::rightClick(const QString& what) {
    const QPoint at = reach(what);
    QTest::mouseMove(window.windowHandle(), at);
    QTest::mouseClick(window.windowHandle(), Qt::RightButton, {}, at);
    settle();
}
void User::hover(const QString& what) {
    QTest::mouseMove(window.windowHandle(), reach(what));
    settle();
}
void User::drag(const QString& from, const QString& to) {
    QWindow* handle = window.windowHandle();
    // Bringing one into view may have moved the other.
    reach(to), reach(from);
    const QPoint start = middle(*findNode(window, from), window), end = middle(*findNode(window, to), window);
    QTest::mouseMove(handle, start);
    QTest::mousePress(handle, Qt::LeftButton, {}, start);
    for (int step = 1; step <= 8; ++step) QTest::mouseMove(handle, start + (end - start) * step / 8);
    QTest::mouseRelease(handle, Qt::LeftButton, {}, end);
    settle();
}
void User::draw(const QString& on, const QList<QPointF>& points) {
    reach(on);
    const QWidget* area = find(on);
    QList<QPoint> way;
    for (const QPointF& share : points)
        way << area->mapTo(&window, QPointF(share.x() * area->width(), share.y() * area->height()).toPoint());
    QWindow* handle = window.windowHandle();
    QTest::mouseMove(handle, way[0]);
    QTest::mousePress(handle, Qt::LeftButton, {}, way[0]);
    for (int i = 1; i < way.size(); ++i)
        for (int step = 1; step <= 8; ++step)
            QTest::mouseMove(handle, way[i - 1] + (way[i] - way[i - 1]) * step / 8);
    QTest::mouseRelease(handle, Qt::LeftButton, {}, way.last());
    settle();
}
void User::turnWheel(const QString& over, int down, Qt::KeyboardModifiers held) {
    const QPoint at = reach(over);
    QWidget* there = window.childAt(at);
    QWheelEvent event(there->mapFrom(&window, at), window.mapToGlobal(at), {0, -down}, {0, -down},
                      Qt::NoButton, held, Qt::NoScrollPhase, false);
    QSpontaneKeyEvent::setSpontaneous(&event); // others stay with the innermost widget
    qApp->notify(there, &event);
    settle();
}

void User::type(const QString& text) {
    for (const QChar letter : text) {
        const bool isReturn = letter == u'\n';
        const auto key = isReturn ? Qt::Key_Return : Qt::Key(letter.toUpper().unicode());
        QTest::sendKeyEvent(QTest::Click, window.windowHandle(), key, isReturn ? QString("\r") : letter, {});
    }
    settle();
}
void User::fill(const QString& field, const QString& text) {
    click(field);
    press(QKeySequence::SelectAll);
    text.isEmpty() ? press(Qt::Key_Delete) : type(text);
}
void User::press(const QKeySequence& keys) {
    QTest::keySequence(window.windowHandle(), keys);
    settle();
}

void User::scan(const QString& field, const QString& code) {
    fill(field, {});
    for (const QChar letter : code + u'\r') {
        QKeyEvent event(QEvent::KeyPress, letter == u'\r' ? Qt::Key_Return : 0, Qt::NoModifier, letter);
        qApp->notify(window.focusWidget(), &event);
    }
    settle();
}

void User::hold(Qt::Key key) {
    for (int times = 0; times < 3; ++times) {
        QWidget* focused = window.focusWidget();
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, {}, true);
        qApp->notify(focused ? focused : &window, &event);
        settle();
    }
}

QStringList User::texts() {
    settle();
    QStringList found;
    for (const Node* layer : layersOf(window)) collectTexts(*layer, found);
    return found;
}
QStringList User::cutTexts() {
    settle();
    QStringList found;
    for (const Node* layer : layersOf(window)) collectCutTexts(*layer, found);
    return found;
}
bool User::sees(const QString& text) {
    for (const QString& shown : texts())
        if (shown.contains(text)) return true;
    return false;
}
QWidget* User::find(const QString& what) {
    settle();
    const Node* node = findNode(window, what);
    if (!node) return nullptr;
    return editOf(*node) ? editOf(*node) : node->widget() ? node->widget() : surfaceOf(*node);
}
QString User::valueOf(const QString& field) {
    reach(field);
    return typedInto(find(field));
}
QString User::focused() {
    settle();
    const QWidget* widget = window.focusWidget();
    if (!widget) return {};
    if (!widget->objectName().isEmpty()) return widget->objectName();
    return nameOf(*widget);
}

void User::waitToSee(const QString& text) {
    waitFor([&] { return sees(text); }, "the text \"" + text + '"');
}
void User::waitUntilGone(const QString& text) {
    waitFor([&] { return !sees(text); }, "\"" + text + "\" to go");
}

void User::screenshot(const QString& name) {
    const QString folder = qEnvironmentVariable("QUELMO_SCREENSHOTS");
    if (folder.isEmpty()) return;
    QDir().mkpath(folder);
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const QString title = test ? QString("%1.%2 %3").arg(test->test_suite_name(), test->name(), name) : name;
    window.grab().save(folder + '/' + QString(title).replace(u'/', u'-') + ".png");
}
