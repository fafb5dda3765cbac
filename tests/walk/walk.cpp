/*
 * Drives the window from screen to screen, saves numbered pictures and collects what looks wrong
 * into a report. opened() and clicked() hand their steps to attempt(), which begins and ends with
 * extra layers being left; both finish in look(), which runs check() beside each picture.
 * Everything found goes through note() into the shared map of faults, so writeReport() has to come
 * after the screens have been met.
 */
#include "walk/walk.h"

#include "support/wait.h"
#include "ui/kit/box.h"
#include "ui/kit/field.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/text.h"
#include "ui/kit/window.h"

#include <QDir>
#include <QPixmap>

Walk::Walk(Window& window, const QString& language, const QString& folder)
    : window(window)
    , user(window)
    , english(language)
    , folder(folder) {
    QDir().mkpath(folder);
}

// --- Looking ---

static bool isHidden(const Node& node) { return node.widget() && node.widget()->isHidden(); }

// A hidden widget cuts off its whole subtree, so nothing inside it is visited.
static void visitSeen(Node& node, const std::function<void(Node&)>& visitor) {
    if (isHidden(node)) return;
    visitor(node);
    node.visit([&](Node& child) { visitSeen(child, visitor); });
}

// The largest area that goes on below what is seen.
static ScrollNode* longest(Node& top) {
    ScrollNode* found = nullptr;
    int area = 0;
    visitSeen(top, [&](Node& node) {
        auto* scroll = dynamic_cast<ScrollNode*>(&node);
        // Areas that move less than 8 are passed over. On a tie in size the first one found stays,
        // as the comparison below is strict.
        if (!scroll || scroll->isSideways() || scroll->furthest() < 8) return;
        const QSize size = scroll->seen().size();
        if (size.width() * size.height() > area) found = scroll, area = size.width() * size.height();
    });
    return found;
}

void Walk::look(const QString& name) {
    settle();
    // The number goes up once per call, so all parts of a long screen share it: "007 name.png",
    // then "007 name 2.png".
    const QString title = QString("%1/%2 %3").arg(folder).arg(++count, 3, 10, QChar('0')).arg(name);
    for (int part = 1; part <= 5; ++part) {
        window.grab().save(title + (part > 1 ? QString(" %1").arg(part) : QString()) + ".png");
        check(name);
        ScrollNode* scroll = longest(*window.top());
        if (!scroll || scroll->offset() >= scroll->furthest()) break;
        // A step of nine tenths leaves a strip of overlap between pictures. With 400 seen and 500
        // to scroll, the offsets are 0, 360 and 500, which makes three pictures.
        scroll->moveTo(std::min(scroll->furthest(), scroll->offset() + scroll->seen().height() * 9 / 10));
        settle();
    }
    if (ScrollNode* scroll = longest(*window.top())) scroll->moveTo(0);
}

static QList<Layer*> layersOf(const Window& window) {
    QList<Layer*> layers;
    for (QObject* child : window.children())
        if (auto* canvas = dynamic_cast<Canvas*>(child))
            if (auto* layer = dynamic_cast<Layer*>(canvas->node)) layers << layer;
    return layers;
}

void Walk::leaveAll() {
    // The first layer stays. The limit of ten keeps a layer that does not leave from holding up
    // the walk for good.
    for (int tries = 0; tries < 10 && layersOf(window).size() > 1; ++tries) {
        layersOf(window).back()->leave();
        settle();
    }
}

void Walk::attempt(const QString& name, const std::function<void()>& step) {
    leaveAll();
    try {
        step();
    } catch (const std::exception& error) {
        // A failed step becomes a fault under the screen's name, so the walk goes on. Only the
        // first line of the message is kept.
        note("Could not be reached", QString(error.what()).section('\n', 0, 0), name);
    }
    leaveAll();
}

void Walk::opened(const QString& name, std::function<Task<>()> flow, int loading) {
    attempt(name, [&] {
        startFlow(kept(std::move(flow)));
        if (!comesTrue([&] { return layersOf(window).size() > 1; }, 4000))
            throw std::runtime_error("nothing opened");
        QTest::qWait(loading);
        look(name);
    });
}

void Walk::clicked(const QString& name, const QString& what) {
    attempt(name, [&] {
        if (!user.find(what)) throw std::runtime_error("not there");
        user.click(what);
        look(name);
    });
}

// --- What is wrong ---

void Walk::note(const QString& kind, const QString& text, const QString& screen) {
    // Line breaks are replaced because the report gives each text one line. The same text on
    // several screens remains one fault with several screens.
    QStringList& screens = faults[kind][QString(text).replace('\n', " / ")];
    if (!screens.contains(screen)) screens << screen;
}

// What is seen of it.
static QRect onWindow(const Node& node, const Window& window) {
    // Clipped first in the canvas's own coordinates, then moved to the window's, so that texts
    // from different canvases can be compared.
    const QRect seen = node.canvas()->visibleRegion().boundingRect() & node.rect();
    return {node.canvas()->mapTo(&window, seen.topLeft()), seen.size()};
}

void Walk::checkText(const QString& screen, const Node& node) {
    const QString text = node.shownText();
    if (const QString found = english.in(text); !found.isEmpty())
        note("English", text + (found == text ? QString() : "   [" + found + "]"), screen);
    // QRect::right() is left plus width minus one: on a canvas 300 wide the edge is 299, and a
    // text is noted from 302 on.
    const QRect place = node.rect(), around(QPoint(), node.canvas()->size());
    if (place.width() < 2)
        note("No room at all", text, screen);
    else if (place.right() > around.right() + 2 || place.left() < around.left() - 2)
        note("Sticks out", text, screen);
}

// The one in the border of a field or picker.
static QString frameLabelOf(const Node& node) {
    if (const auto* field = dynamic_cast<const FieldSpec*>(&node.spec())) return field->label;
    const auto* press = dynamic_cast<const PressSpec*>(&node.spec());
    return press ? press->frameLabel : QString();
}

static bool scrollsDown(const Node* node) {
    // A null node gives false, since dynamic_cast passes null through; a node without a scrolling
    // ancestor needs no check of its own.
    const auto* scroll = dynamic_cast<const ScrollNode*>(node);
    return scroll && !scroll->isSideways() && scroll->furthest() > 0;
}

void Walk::check(const QString& screen) {
    std::vector<Node*> texts;
    visitSeen(*window.top(), [&](Node& node) {
        if (scrollsDown(&node) && scrollsDown(node.ancestor<ScrollNode>()))
            note("Scrolls within what scrolls", "a list", screen);
        const QString text = node.shownText(), label = frameLabelOf(node);
        // A node 200 wide leaves 160 for its label.
        if (!label.isEmpty() && widthOf(label, 11.5) > node.rect().width() - 40)
            note("Cut", "the label of a field: " + label, screen);
        if (node.isCut())
            note(english.isData(text) ? "Cut, with something typed in it" : "Cut",
                 text.isEmpty() ? "a field: " + wordsIn(node) : text, screen);
        // The checks above also cover fields and pickers; from here on only nodes with text of
        // their own count.
        if (!dynamic_cast<const TextSpec*>(&node.spec()) || text.isEmpty()) return;
        checkText(screen, node);
        if (const_cast<Node&>(node).measure(node.rect().width()).height() > node.rect().height() + 1)
            note("Cut below", text, screen);
        if (node.canvas()->visibleRegion().intersects(node.rect())) texts.push_back(&node);
    });
    for (size_t i = 0; i < texts.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            // Each pair is compared once, and by its visible parts only. Touching by up to 3
            // across or 6 down is let pass.
            const QRect both = onWindow(*texts[i], window) & onWindow(*texts[j], window);
            if (both.width() > 3 && both.height() > 6)
                note("Overlap", texts[j]->shownText() + "  ><  " + texts[i]->shownText(), screen);
        }
}

int Walk::writeReport() const {
    QFile file(folder + "/report.txt");
    if (!file.open(QFile::WriteOnly)) return -1;
    int all = 0;
    for (const auto& [kind, texts] : faults) {
        file.write(QString("== %1: %2\n").arg(kind).arg(texts.size()).toUtf8());
        for (const auto& [text, screens] : texts) {
            // With five screens the first three are named, followed by the total: ", … (5)".
            const QString more = screens.size() > 3 ? QString(", … (%1)").arg(screens.size()) : QString();
            file.write(("  " + text + "\n      on: " + screens.mid(0, 3).join(", ") + more + "\n").toUtf8());
        }
        file.write("\n");
        // Counts distinct texts per kind, not the screens they appear on; -1 above means that the
        // report could not be opened.
        all += int(texts.size());
    }
    return all;
}
