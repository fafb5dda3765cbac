/*
 * Goes through a window as people would who listen to it, use only the keyboard or see poorly, and
 * adds a test failure for each hindrance. Check does its work in its constructor: listen() gathers
 * what is said, walk() gathers what the Tab key reaches, and a picture is taken without the focus.
 * Only then does look() go through the nodes, since it compares them with all three.
 * expectEveryoneCanUse() repeats this at two text sizes and puts the usual size back.
 */
#include "support/everyone.h"
#include "support/user.h"
#include "ui/kit/canvas.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/neighbours.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/text.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QPixmap>
#include <QPointer>
#include <QScopeGuard>
#include <QTest>
#include <cmath>
#include <map>
#include <set>

namespace {

// As the guidelines for accessible web pages reckon it: 1 for the same colour, 21 for black on white.
double contrast(QRgb a, QRgb b) {
    const auto light = [](QRgb color) {
        const auto part = [&](int shift) {
            // Brings a colour part to 0 to 1 and undoes the curve it is stored with, as brightness
            // can only be summed in linear light.
            const double v = ((color >> shift) & 0xFF) / 255.0;
            return v <= 0.03928 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4);
        };
        return 0.2126 * part(16) + 0.7152 * part(8) + 0.0722 * part(0);
    };
    // The lighter goes on top, so the order of the two colours doesn't matter. Black on white
    // gives 1.05 / 0.05 = 21.
    return (std::max(light(a), light(b)) + 0.05) / (std::min(light(a), light(b)) + 0.05);
}

class Check {
public:
    explicit Check(Window& window)
        : window(window) {
        listen(QAccessible::queryAccessibleInterface(&window));
        // Guarded, because the widget may be gone by the time the walk is over.
        const QPointer<QWidget> before = window.focusWidget();
        walk();
        // The mark of the focus would otherwise be in the picture and could pass for the ground
        // behind a text.
        if (QWidget* last = window.focusWidget()) last->clearFocus();
        settle();
        picture = window.grab().toImage();
        if (before) before->setFocus();
        bool open = false; // what lies under a dialog can't be used
        for (QObject* child : window.children()) {
            const auto* canvas = dynamic_cast<Canvas*>(child);
            // Canvases that come before the top one among the children are passed over; the top
            // one and those after it are looked at.
            open |= canvas && canvas == window.top()->widget();
            if (open && canvas && canvas->node) canvas->node->visit([this](Node& node) { look(node); });
        }
    }

private:
    void fail(const QString& problem, const QString& where) {
        ADD_FAILURE() << qPrintable(problem) << ": " << qPrintable(where) << " (texts at "
                      << theme::textScale() << ")";
    }

    void listen(QAccessibleInterface* one) {
        // Whatever lies inside an invisible element is left out with it.
        if (!one || one->state().invisible) return;
        const QString name = one->text(QAccessible::Name), more = one->text(QAccessible::Description);
        said << name << more;
        const auto* actions = one->actionInterface();
        // Whatever offers to be pressed counts as a control. As it has no name to report, the
        // failure gives its description.
        const bool isControl =
            actions && actions->actionNames().contains(QAccessibleActionInterface::pressAction());
        if (isControl && name.trimmed().isEmpty()) fail("A control without a name", more);
        for (int i = 0; i < one->childCount(); ++i) listen(one->child(i));
    }

    // Goes round with the Tab key, once.
    void walk() {
        for (;;) {
            QTest::sendKeyEvent(QTest::Click, window.windowHandle(), Qt::Key_Tab, "\t", {});
            settle();
            QWidget* now = window.focusWidget();
            // Ends when nothing has the focus or when it comes back to a widget already reached,
            // so the loop can't go on for ever.
            if (!now || !reached.insert(now).second) return;
            // An editor may sit in a frame that passes the focus on to it. The frame is then
            // pictured, as the mark may be drawn there.
            const bool isEditor = now->parentWidget() && now->parentWidget()->focusProxy() == now;
            QWidget* shown = isEditor ? now->parentWidget() : now;
            const QImage with = shown->grab().toImage();
            // Asked while the focus is still here, before it is taken away for the second picture.
            const bool row = hasPointedRow(*now);
            now->clearFocus();
            settle();
            if (shown->grab().toImage() == with && !row)
                fail("The focus can't be seen",
                     QAccessible::queryAccessibleInterface(now)->text(QAccessible::Name));
            // Given back so that the next Tab goes on from this widget.
            now->setFocus(Qt::TabFocusReason);
        }
    }

    // The row at which the arrows have come to stand shows where the focus is.
    static bool hasPointedRow(const QWidget& area) {
        return std::ranges::any_of(area.findChildren<QWidget*>(), [](const QWidget* child) {
            const auto* press = dynamic_cast<const PressWidget*>(child);
            return press && press->isPointedAt();
        });
    }

    void look(Node& node) {
        // Returning here leaves out the children too.
        if ((node.widget() && node.widget()->isHidden()) || node.spec().name == "brand-mark") return;
        if (const auto* text = dynamic_cast<const TextSpec*>(&node.spec()); text && !text->text.isEmpty())
            checkText(*text, node);
        const auto* press = dynamic_cast<const PressSpec*>(&node.spec());
        if (press && press->enabled && press->tap) checkControl(*press, node);
        node.visit([this](Node& child) { look(child); });
    }

    void checkText(const TextSpec& text, Node& node) {
        const auto* on = dynamic_cast<const PressWidget*>(node.canvas());
        // A control with a label of its own is read out by that label, so the texts on it needn't
        // be said.
        const bool renamed = on && !static_cast<const PressSpec&>(on->node->spec()).label.isEmpty();
        if (text.says != Says::nothing && !renamed && !said.join('\n').contains(text.text))
            fail("Never said", text.text);

        const QRect place = node.rect();
        QWidget* canvas = node.canvas();
        // Texts on a disabled control must still be said, but may be faint or cut off.
        const bool works = !on || static_cast<const PressSpec&>(on->node->spec()).enabled;
        if (place.isEmpty() || !works) return;
        // Compares the height the text needs at its width with the height it got; one pixel is
        // allowed for rounding.
        if (node.measure(place.width()).height() > place.height() + 1) fail("Cut off", text.text);
        // A text partly scrolled away or covered isn't whole in the picture, so its colours can't
        // be judged.
        if (canvas->visibleRegion().intersected(place) != QRegion(place)) return;
        const QPoint at = canvas->mapTo(&window, place.topLeft());
        std::map<QRgb, int> ground; // no letter stands in the first line of pixels
        for (int x = 0; x < place.width(); ++x) ++ground[picture.pixel(at + QPoint(x, 0))];
        // The commonest colour of that line is taken as the ground, so a few odd pixels such as a
        // border don't matter.
        const QRgb below =
            std::ranges::max_element(ground, {}, [](const auto& one) { return one.second; })->first;
        const double size = text.size * theme::textScale();
        // Large letters may be fainter, 3 instead of 4.5. The size on screen counts: a text of 16
        // is judged as small at the usual scale and as large at 1.5, where it is 24.
        const bool large = size >= 24 || (size >= 18.7 && text.weight >= theme::bold);
        // A colour that lets the ground through is first laid over it, to compare what is really
        // seen.
        if (contrast(theme::over(text.color, below), below) < (large ? 3 : 4.5)) fail("Too faint", text.text);
    }

    void checkControl(const PressSpec& press, Node& node) {
        const QString name = wordsIn(node) + ' ' + press.tip;
        if (node.widget()->width() < 24 || node.widget()->height() < 24) fail("Hard to hit", name);
        // Some have keys of their own: rows and menus the arrows, the digits of a PIN those of the keyboard.
        bool hasKeys = press.oneStop || isWalkedRow(node);
        if (!press.focusable) {
            hasKeys |= press.role == Role::menuItem || press.role == Role::listItem;
            // Climbs to the root, which is not looked at itself. An area around the control with a
            // secret set takes its keys from the keyboard.
            for (const Node* n = node.parent(); n->parent(); n = n->parent())
                if (const auto* area = dynamic_cast<const FocusAreaSpec*>(&n->spec()))
                    hasKeys |= !area->secret.isEmpty();
        }
        if (!hasKeys && !reached.count(node.widget())) fail("Not reached by Tab", name);
    }

    Window& window;
    QStringList said;
    QImage picture;
    std::set<QWidget*> reached;
};

} // namespace

void expectEveryoneCanUse(Window& window) {
    const double usual = theme::textScale();
    // Runs however the function is left, so the larger texts don't reach the tests that follow.
    const auto back = qScopeGuard([&] {
        theme::setTextScale(usual);
        window.renew();
        settle();
    });
    for (const double scale : {1.0, 1.5}) {
        theme::setTextScale(scale);
        // The window must be renewed and settled before anything is measured, or the old size
        // would be checked again.
        window.renew();
        settle();
        // A new one for each size, so nothing said or reached at one counts for the other.
        Check{window};
    }
}
