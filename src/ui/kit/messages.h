#pragma once

#include "util/task.h"

#include <QString>
#include <exception>
#include <functional>
#include <optional>

// How the whole program asks, reports and fails.

struct Question {
    QString title, message;
    QString confirmLabel;     // "Continue" when empty
    QString cancelLabel;      // "Cancel" when empty
    bool destructive = false; // a red button
    bool aboveCover = false;  // also while the window is locked
};
// True only when the person pressed the confirm button.
Task<bool> confirm(Question question);

struct TextQuestion {
    QString title, label;
    QString initial;
    int maxLines = 1;
    QString confirmLabel; // "Save" when empty
};
// The text exactly as typed, or none when the dialog was left without confirming.
Task<std::optional<QString>> promptText(TextQuestion question);

// Shows a short message in place of the one on screen, perhaps with an action such as "Undo".
void snack(const QString& text);
void snack(const QString& text, const QString& actionLabel, std::function<void()> action, int seconds = 4);
// The same, but it stays until it is taken, closed or replaced.
void offer(const QString& text, const QString& actionLabel, std::function<void()> action);

// A sentence that somebody at the counter can act on; the error itself goes to the debug log.
QString friendlyError(std::exception_ptr error);
