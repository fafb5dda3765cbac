#include "ui/kit/messages.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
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

void snack(const QString& text) { snack(text, {}, {}); }

void snack(const QString& message, const QString& actionLabel, std::function<void()> act) {
    static Leave shown;
    shown();
    const auto content = [=](Leave leave) {
        Elements parts{text(message).color(theme::black).maxWidth(480)};
        if (act) {
            const auto take = [=] {
                leave();
                act();
            };
            const auto cross = press(icon("close", 18, theme::at(0.6, theme::black))).tip(tr("Close"));
            parts.push_back(row({press(text(actionLabel).font(14, theme::semibold).color(theme::indigo))
                                     .padding(10, 6)
                                     .look({.radius = 8})
                                     .onTap(take),
                                 Press(cross).padding(8).look({.radius = 17}).onTap(leave)})
                                .gap(0));
        }
        return box(row(std::move(parts)).gap(16))
            .look({.fill = theme::white, .radius = 12})
            .padding(act ? QMargins(16, 8, 8, 8) : QMargins(16, 14, 16, 14));
    };
    if (!Window::current()) return;
    shown = openLayer(content, {.kind = LayerKind::note});
    // Whoever may want to take something back isn't hurried.
    if (!act) QTimer::singleShot(4000, [leave = shown] { leave(); });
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
