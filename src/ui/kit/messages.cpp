#include "ui/kit/messages.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/standing_offer.h"
#include "ui/kit/window.h"
#include "util/errors.h"

#include <QDebug>
#include <QTimer>

Task<bool> confirm(Question question) {
    const auto content = [question](LeaveWith<bool> leave) {
        const QString label = question.confirmLabel.isEmpty() ? tr("Continue") : question.confirmLabel;
        const auto yes = [leave] { leave(true); };
        Press confirmButton = question.destructive ? dangerButton(label, yes) : filledButton(label, yes);
        // Return confirms, unless something would be lost.
        const Focus first;
        if (!question.destructive) first.take();
        return dialogPanel({
            .title = question.title,
            .body = text(question.message).color(theme::secondary),
            .actions = {textButton(question.cancelLabel.isEmpty() ? tr("Cancel") : question.cancelLabel,
                                   [leave] { leave(false); }),
                        confirmButton.focus(first)},
        });
    };
    const auto answer = co_await ask<bool>(content, {.aboveCover = question.aboveCover});
    co_return answer.value_or(false);
}

Task<std::optional<QString>> promptText(TextQuestion question) {
    const FieldText typed(question.initial);
    const auto answer = co_await ask<QString>([question, typed](LeaveWith<QString> leave) {
        const auto take = [leave, typed] { leave(typed.text()); };
        auto input = field(question.label, typed).lines(question.maxLines).autofocus();
        if (question.maxLines == 1) input.onSubmit(take);
        return dialogPanel({
            .title = question.title,
            .body = input,
            .actions = {textButton(tr("Cancel"), [leave] { leave(); }),
                        filledButton(question.confirmLabel.isEmpty() ? tr("Save") : question.confirmLabel,
                                     take)},
        });
    });
    co_return answer;
}

// In place of the one on screen.
static Leave showNote(const QString& message, const QString& actionLabel, std::function<void()> act,
                      bool lasting) {
    static Leave shown;
    shown();
    const auto content = [=](Leave leave) {
        Elements buttons;
        if (act)
            buttons.push_back(press(text(actionLabel).font(14, theme::semibold).color(theme::indigo))
                                  .padding(10, 6)
                                  .look({.radius = 8})
                                  .onTap([=] {
                                      leave();
                                      act();
                                  }));
        if (lasting) buttons.push_back(iconButton("close", tr("Close"), leave, theme::black));
        Elements parts{text(message).font(14, theme::medium).color(theme::black).maxWidth(480)};
        if (!buttons.empty()) parts.push_back(row(std::move(buttons)).gap(4));
        return box(wrap(std::move(parts)).gap(16, 0).along(Along::end))
            .look({.fill = theme::white, .radius = 12})
            .padding(act ? QMargins(16, 8, 8, 8) : QMargins(16, 14, 16, 14));
    };
    if (Window::current()) shown = openLayer(content, {.kind = LayerKind::note, .lasting = lasting});
    return shown;
}

void snack(const QString& text) { snack(text, {}, {}); }

void snack(const QString& text, const QString& actionLabel, std::function<void()> action, int seconds) {
    const Leave leave = showNote(text, actionLabel, std::move(action), false);
    QTimer::singleShot(1000 * seconds, [leave] { leave(); });
}

Leave standingOffer(const QString& text, const QString& actionLabel, std::function<void()> action) {
    return showNote(text, actionLabel, std::move(action), true);
}
void offer(const QString& text, const QString& actionLabel, std::function<void()> action) {
    standingOffer(text, actionLabel, std::move(action));
}

QString friendlyError(std::exception_ptr error) {
    const auto tell = [](const char* what, const QString& sentence) {
        qWarning().noquote() << "error:" << what;
        return sentence;
    };
    try {
        std::rethrow_exception(error);
    } catch (const ShownError& e) {
        return tell(e.what(), e.message);
    } catch (const ConnectionError& e) {
        return tell(e.what(), tr("No connection. Check the internet and try again."));
    } catch (const FileError& e) {
        return tell(
            e.what(),
            tr("The file could not be read or saved. Check that the folder exists and is not read-only."));
    } catch (const std::exception& e) {
        return tell(e.what(), tr("Something went wrong. Try again."));
    } catch (...) {
        return tell("unknown", tr("Something went wrong. Try again."));
    }
}
