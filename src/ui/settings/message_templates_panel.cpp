/*
 * Lets the shop rewrite the text of each kind of customer message, storing it while it is typed.
 * The view keeps one entry per message kind with its field, and the store holds the shop's own
 * texts under the name of the kind. Changes flow both ways: typing writes to the store, and a
 * change in the store is taken into the fields that nobody is typing in. Resetting removes the own
 * text and puts the built-in one in the field.
 */
#include "data/messages/templates.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

namespace {

// The key in messageTemplates. The rows use it for their element key and name too.
QString keyOf(MessageKind kind) { return QString::fromUtf8(nameOf(kind)); }
// Empty when the shop has no text of its own for this kind. templateOf is what supplies the words
// to show.
QString ownText(MessageKind kind) { return store->settings.messageTemplates.value(keyOf(kind)); }

// The shop's own words for each kind of message.
class MessageTemplatesPanel : public View {
public:
    // The list is filled once and does not grow afterwards. The callbacks of the rows hold
    // references to its entries, which adding or removing entries later would break.
    MessageTemplatesPanel() {
        for (const MessageKind kind : allOf<MessageKind>())
            all.push_back({kind, ownText(kind), templateOf(kind, store->settings)});
        // The fields are brought up to date before the redraw, so the rows are built from the new
        // text.
        follow(*store, [this] {
            for (One& one : all) takeOver(one);
            refresh();
        });
    }

private:
    // stored is the own text this panel last knew of, and text is what the field shows. They can
    // differ from the start: without an own text, stored is empty while the field holds the
    // template.
    struct One {
        MessageKind kind;
        QString stored;
        FieldText text;
        bool isOpen = false;
    };

    // What was changed elsewhere, but not under the hands of somebody who types.
    static void takeOver(One& one) {
        // While the field has focus, stored stays as it was too, so the difference is still
        // noticed at a later change of the store, after the focus has gone.
        if (one.text.hasFocus() || ownText(one.kind) == one.stored) return;
        one.stored = ownText(one.kind);
        one.text.set(templateOf(one.kind, store->settings));
    }

    Element build() override {
        Elements rows;
        for (One& one : all) rows.push_back(message(one));
        Elements chips = each(messagePlaceholders(), [](const Placeholder& one) {
            return press(text('{' + one.name + '}').font(11.5, theme::medium))
                .look({.fill = theme::field, .border = theme::line, .radius = 13})
                .padding(10, 4)
                .focusable(false)
                .tip(one.help);
        });
        return settingsPanel(
            tr("Customer messages"),
            {note(tr("Sent by SMS, WhatsApp or email from a job (the speech-bubble button). Write them in "
                     "your customers' language. Words in {braces} are filled in from the job.")),
             column(std::move(rows)).gap(4), wrap(std::move(chips))});
    }

    Element message(One& one) {
        const auto turn = [this, &one] {
            one.isOpen = !one.isOpen;
            refresh();
        };
        // The subtitle is a single run of words: "Hello,\nit is ready" is shown as "Hello, it is
        // ready".
        const QString words = templateOf(one.kind, store->settings).replace('\n', ' ');
        const auto heading = listRow({.title = labelOf(one.kind),
                                      .subtitle = words,
                                      .trailing = icon(one.isOpen ? "expand_less" : "expand_more")})
                                 .padding(0, 8)
                                 .reach(10)
                                 .role(Role::expander, one.isOpen)
                                 .name("message-" + keyOf(one.kind))
                                 .onTap(turn);
        if (!one.isOpen) return column({heading}).key(keyOf(one.kind));
        const auto type = [&one](const QString& typed) {
            // Noted before the store changes, so that takeOver finds both texts equal and does not
            // set the field again while somebody types.
            one.stored = typed;
            changeSettings([&](AppSettings& s) { s.messageTemplates[keyOf(one.kind)] = typed; });
        };
        const auto reset = flush(textButton(tr("Reset to default"), [this, &one] { return toDefault(one); }));
        return column({heading,
                       field({}, one.text).spoken(labelOf(one.kind)).lines(3, 8).onChange(type).name("words"),
                       row({fill(), reset})})
            .gap(4)
            .key(keyOf(one.kind));
    }

    // Asks only when there is an own text that differs from the standard one by more than blanks
    // at the ends. The stored text is remembered before the question and compared after it,
    // because another computer can change it while the dialog is open.
    Task<> toDefault(One& one) {
        const QString name = keyOf(one.kind), standard = builtInTemplate(one.kind),
                      before = ownText(one.kind);
        const bool isOwn = store->settings.messageTemplates.contains(name);
        if (isOwn && one.text.trimmed() != standard.trimmed()) {
            const bool yes = co_await shown(
                confirm({.title = tr("Reset this message?"),
                         .message = tr("Your own text for \"{name}\" is replaced by the standard one.",
                                       {{"name", labelOf(one.kind)}}),
                         .confirmLabel = tr("Reset to default"),
                         .destructive = true}));
            if (!yes) co_return;
            if (ownText(one.kind) != before)
                co_return snack(tr("This was changed on another computer meanwhile. Nothing was stored."));
        }
        // The entry is removed instead of being filled with the standard text. ownText is then
        // empty, which matches the cleared stored below.
        changeSettings([&](AppSettings& s) { s.messageTemplates.remove(name); },
                       {.needs = Permission::prices});
        one.stored.clear();
        one.text.set(standard);
    }

    std::vector<One> all;
};

} // namespace

Element messageTemplatesPanel() { return view<MessageTemplatesPanel>(); }
