#include "ui/kit/accessible.h"
#include "ui/kit/press_widget.h"

#include <QAccessibleWidget>

namespace {

class AccessiblePress : public QAccessibleWidget {
public:
    explicit AccessiblePress(PressWidget* press)
        : QAccessibleWidget(press, roleOf(press->role())) {}

private:
    static QAccessible::Role roleOf(Role role) {
        switch (role) {
        case Role::button: return QAccessible::Button;
        case Role::checkBox: return QAccessible::CheckBox;
        case Role::radio: return QAccessible::RadioButton;
        case Role::tab: return QAccessible::PageTab;
        case Role::menuItem: return QAccessible::MenuItem;
        case Role::listItem: return QAccessible::ListItem;
        case Role::link: return QAccessible::Link;
        case Role::picker: return QAccessible::ComboBox;
        case Role::expander: return QAccessible::Button;
        }
        return QAccessible::Button;
    }
    PressWidget& press() const { return *static_cast<PressWidget*>(widget()); }

    QString text(QAccessible::Text kind) const override {
        const QString own = QAccessibleWidget::text(kind);
        if (kind == QAccessible::Value && press().role() == Role::picker && press().node)
            return wordsIn(*press().node);
        return kind == QAccessible::Name && own.isEmpty() && press().node ? wordsIn(*press().node) : own;
    }
    QAccessible::State state() const override {
        auto state = QAccessibleWidget::state();
        state.checkable = press().role() == Role::checkBox || press().role() == Role::radio;
        const bool on = press().isChecked();
        state.checked = state.checkable && on;
        state.selectable = press().role() == Role::tab || press().role() == Role::listItem;
        state.selected = state.selectable && on;
        state.expandable = press().role() == Role::expander;
        state.expanded = state.expandable && on;
        state.hasPopup = press().role() == Role::picker;
        return state;
    }
    QStringList actionNames() const override { return {pressAction()}; }
    void doAction(const QString& name) override {
        if (name == pressAction()) press().activate();
    }
};

} // namespace

void installAccessibility() {
    QAccessible::installFactory([](const QString&, QObject* object) -> QAccessibleInterface* {
        if (auto* press = dynamic_cast<PressWidget*>(object)) return new AccessiblePress(press);
        return nullptr;
    });
}
