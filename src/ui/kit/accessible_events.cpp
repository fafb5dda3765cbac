#include "ui/kit/accessible_events.h"
#include "ui/kit/accessible.h"
#include "ui/kit/accessible_parts.h"
#include "ui/kit/node.h"
#include "ui/kit/press_widget.h"

#include <QLineEdit>
#include <QPointer>
#include <QTimer>

// --- Secrets ---

static QAccessible::UpdateHandler listening = nullptr; // whoever did so before

static void pass(QAccessibleEvent* event) {
    if (listening) return listening(event);
    QAccessible::installUpdateHandler(nullptr); // on to the system
    QAccessible::updateAccessibility(event);
    QAccessible::installUpdateHandler(tellWithoutSecrets);
}

static QString dots(const QString& text) { return QString(text.size(), QChar(0x2022)); }

// Qt hides what stands in a field for secrets, but tells every letter that is typed there.
static void tellDots(QObject* field, QAccessibleEvent* event) {
    if (event->type() == QAccessible::TextInserted) {
        const auto* typed = static_cast<QAccessibleTextInsertEvent*>(event);
        QAccessibleTextInsertEvent hidden(field, typed->changePosition(), dots(typed->textInserted()));
        pass(&hidden);
    } else if (event->type() == QAccessible::TextRemoved) {
        const auto* gone = static_cast<QAccessibleTextRemoveEvent*>(event);
        QAccessibleTextRemoveEvent hidden(field, gone->changePosition(), dots(gone->textRemoved()));
        pass(&hidden);
    } else if (event->type() == QAccessible::TextUpdated) {
        const auto* other = static_cast<QAccessibleTextUpdateEvent*>(event);
        QAccessibleTextUpdateEvent hidden(field, other->changePosition(), dots(other->textRemoved()),
                                          dots(other->textInserted()));
        pass(&hidden);
    } else {
        pass(event);
    }
}

// When the keyboard comes to a field, Qt tells of the cursor in it before the focus. A screen reader then
// believes that it has been there all along, and doesn't say where it is.
static bool comesTooEarly(const QAccessibleEvent& event) {
    static QPointer<QObject> heard; // where the keyboard is, as far as has been told
    const auto isHere = [](QObject* place) {
        const auto* widget = qobject_cast<const QWidget*>(place);
        return widget && widget->hasFocus();
    };
    QObject* const about = event.object();
    if (!isHere(about)) return false;
    if (event.type() == QAccessible::Focus) heard = about;
    const bool ofCursor =
        event.type() == QAccessible::TextCaretMoved || event.type() == QAccessible::TextSelectionChanged;
    if (!ofCursor || heard == about) return false;
    QTimer::singleShot(0, about, [=] { // even where nobody tells of the focus
        if (isHere(about)) heard = about;
    });
    return true;
}

void tellWithoutSecrets(QAccessibleEvent* event) {
    // Qt sends it without the text, which stops the screen reader. What matters is announced by itself.
    if (event->type() == QAccessible::DescriptionChanged || comesTooEarly(*event)) return;
    const auto* line = qobject_cast<QLineEdit*>(event->object());
    line && line->echoMode() != QLineEdit::Normal ? tellDots(event->object(), event) : pass(event);
}

void listenForSecrets() { listening = QAccessible::installUpdateHandler(tellWithoutSecrets); }

// --- What happens ---

namespace {

bool somebodyListens() { return listening || QAccessible::isActive(); }

template <class Event, class... Args> void tell(Args... args) {
    Event event(args...);
    pass(&event);
}

void announce(const Node& node) {
#if QT_VERSION >= QT_VERSION_CHECK(6, 8, 0)
    tell<QAccessibleAnnouncementEvent>(static_cast<QObject*>(node.canvas()), spokenText(node)->heard());
#else
    tell<QAccessibleEvent>(accessibleOf(node), QAccessible::ObjectShow); // spoken for what it is: news
#endif
}

} // namespace

void accessible::treeChanged() { ++treeVersion(); }
void accessible::gone(const Node& node) {
    ++treeVersion();
    forgetAccessible(node);
}

void accessible::built(const Node& node, const Spec* before) {
    if (!somebodyListens()) return;
    const auto* now = dynamic_cast<const TextSpec*>(&node.spec());
    const auto* was = now ? static_cast<const TextSpec*>(before) : nullptr;
    if (!now || (was && was->heard() == now->heard() && was->says == now->says)) return;
    if (was && was->says != now->says) forgetAccessible(node); // a listener remembers what it was
    if (!spokenText(node)) return;
    if (isNews(node)) return announce(node);
    auto* press = was ? dynamic_cast<PressWidget*>(node.canvas()) : nullptr;
    if (press && (press->hasFocus() || press->isPointedAt()))
        tell<QAccessibleEvent>(press, QAccessible::NameChanged);
}

void accessible::openedAtField(QWidget& page) {
    if (!somebodyListens()) return;
    // After the field, which would interrupt it.
    QTimer::singleShot(0, &page, [&page] {
        const QString name = QAccessible::queryAccessibleInterface(&page)->text(QAccessible::Name);
        if (name.isEmpty()) return;
#if QT_VERSION >= QT_VERSION_CHECK(6, 8, 0)
        tell<QAccessibleAnnouncementEvent>(static_cast<QObject*>(&page), name);
#else
        tell<QAccessibleEvent>(accessibleWords(page, name), QAccessible::ObjectShow);
#endif
    });
}

void accessible::turned(PressWidget& press) {
    if (!somebodyListens()) return;
    QAccessible::State changed;
    changed.checked = changed.selected = true;
    tell<QAccessibleStateChangeEvent>(&press, changed);
    if (!press.isChecked()) return;
    // What the arrows have come to is heard as if it had the focus.
    QTimer::singleShot(0, &press, [&press] {
        if (press.isPointedAt()) tell<QAccessibleEvent>(&press, QAccessible::Focus);
    });
}
