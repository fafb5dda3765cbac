/*
 * Shows a chat about the shop in a dialog. A question comes from the text field or from a
 * suggestion, and both go through AskDialog::ask, which shows it as pending, waits for askShop and
 * then moves it with its answer to the list of turns. That list is also passed along with the next
 * question, so the assistant can follow the conversation. One question runs at a time. After each
 * change of state the dialog is refreshed and scrolled to its end.
 */
#include "ui/assistant/ask_dialog.h"
#include "data/assistant/shop_assistant.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/kit/selectable.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"

#include <QTimer>

using namespace std::chrono_literals;

namespace {

class AskDialog : public View {
public:
    explicit AskDialog(LeaveWith<bool> leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        // The height depends on the window, not on the conversation, so the dialog keeps its size
        // while answers arrive: a window of 600 gives 448, one of 900 stops at 528, one of 400 at
        // 280.
        constexpr int around = 152, least = 280, usual = 528; // the button and what stays free of the window
        const auto title = row({icon("auto_awesome", 22, theme::notice),
                                heading(tr("Ask about your shop")).font(20, theme::semibold, -0.3)})
                               .gap(10);
        return dialogPanel({.body = column({title, space(16), scroll(conversation()).with(scroller),
                                            space(12), questionRow(), space(12), footnote()})
                                        .height(std::clamp(windowHeight() - around, least, usual)),
                            .actions = {flush(textButton(tr("Close"), [this] { leave(); }))},
                            .width = 600});
    }

    // --- What was said ---

    Element conversation() {
        Elements said;
        // Suggestions show until there is a first turn. If the first question fails, pending is
        // empty again, so they come back with the error below them.
        if (answered.isEmpty() && pending.isEmpty()) said.push_back(suggestions());
        for (const AnsweredQuestion& turn : answered) {
            said.push_back(question(turn.question));
            said.push_back(bubble(turn.answer, {.fill = theme::field, .border = theme::line}, Along::start));
        }
        if (!pending.isEmpty()) {
            said.push_back(question(pending));
            said.push_back(row({spinner(20)}).padding(4, 4));
        }
        if (!error.isEmpty()) said.push_back(problem(error));
        return column(std::move(said)).gap(12);
    }

    static Element question(const QString& words) {
        return bubble(words, {.fill = theme::at(0.24, theme::indigo), .border = 0x806A70FF}, Along::end);
    }
    static Element bubble(const QString& words, Look look, Along side) {
        // Overrides whatever radius the caller gave, so that both sides of the conversation have
        // the same shape.
        look.radius = 16;
        return row({box(selectable(words)).look(look).padding(15, 11).maxWidth(480)}).along(side);
    }

    Element suggestions() {
        const QStringList all{tr("How much did we make last month compared with the month before?"),
                              tr("Which jobs have been waiting the longest?"),
                              tr("Who owes us money, and how much?"), tr("Which repairs earn the most?"),
                              tr("What should I reorder?")};
        return column({text(tr("Ask in your own words about sales, jobs, customers who owe money, stock or "
                               "costs."))
                           .color(theme::secondary),
                       wrap(each(all, [this](const QString& one) { return suggestion(one); }))})
            .gap(16);
    }

    // A chip that may take a second line: a question that is cut can't be judged.
    Element suggestion(const QString& words) {
        const Look look{.fill = theme::field, .border = theme::line, .radius = 17};
        Look hovered = look;
        hovered.fill = 0xFF191B1E;
        return press(text(words).font(12.5, theme::medium))
            .looks(look, hovered)
            .padding(13, 8)
            .room(4)
            .oneStop()
            .onTap([this, words] { return ask(words); });
    }

    // --- Asking ---

    Element questionRow() {
        // Shared by the button and the field's submit. Only the button is disabled while a
        // question is pending, so ask() has to check for that itself.
        const auto send = [this] { return ask(typed.text()); };
        const Look white{.fill = theme::white, .radius = 24};
        return row({field("", typed)
                        .hint(tr("Your question"))
                        .lines(1, 3)
                        .autofocus()
                        .name("question")
                        .onSubmit(send)
                        .grow(),
                    press(centered(icon("send", 20, theme::black)))
                        .look(white)
                        .size(48, 48)
                        .tip(tr("Ask"))
                        .enabled(pending.isEmpty())
                        .onTap(send)})
            .gap(8);
    }
    static Element footnote() {
        return text(tr("Answers are written by AI from a summary of your figures, open jobs and unpaid "
                       "invoices. Check important numbers in Reports."))
            .font(12)
            .lineHeight(1.35)
            .color(theme::secondary);
    }

    // Takes the words by value, because a coroutine outlives the call and a reference could dangle
    // after the first co_await.
    Task<> ask(QString words) {
        words = words.trimmed();
        // Somebody else may have signed in since the dialog opened.
        if (words.isEmpty() || !pending.isEmpty() || !allowed(Permission::reports)) co_return;
        // A filled pending is both the question on screen and the lock against a second one, so it
        // has to be set before the co_await and cleared on success and failure alike.
        pending = words;
        error.clear();
        typed.clear();
        typed.focus(); // also when a suggestion was pressed, which goes
        showEnd();
        try {
            // answered doesn't contain the current question yet; it goes along separately as
            // words.
            const QString answer = co_await shown(askShop(words, answered));
            answered.append({words, answer});
        } catch (const std::exception&) {
            // A failed question isn't added to answered, so it is neither shown as a turn nor sent
            // along with later ones.
            error = friendlyError(std::current_exception());
        }
        pending.clear();
        showEnd();
    }

    void showEnd() {
        refresh();
        // The delay lets the refreshed content be laid out first, as its new end isn't known
        // before. The target is simply far beyond any likely height. The timer isn't tied to the
        // dialog, which may close within the 50 ms, so it holds a copy of the scroller instead of
        // this.
        QTimer::singleShot(50ms, [scroller = scroller]() mutable { scroller.to(1'000'000, true); });
    }

    // Called without a value by the Close button; showAskDialog ignores the result.
    const LeaveWith<bool> leave;
    QList<AnsweredQuestion> answered; // oldest first
    QString pending, error;
    FieldText typed;
    Scroller scroller;
};

} // namespace

Task<> showAskDialog() {
    co_await ::ask<bool>([](const LeaveWith<bool>& leave) { return view<AskDialog>(leave); });
}
