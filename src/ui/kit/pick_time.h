#pragma once

#include "util/task.h"

#include <QDate>
#include <QString>
#include <QTime>
#include <optional>

// Dialogs for a day and a time of day; none when they were left without choosing.

struct DateQuestion {
    QString title;
    QDate start; // today when there is none
    QDate first = QDate(1900, 1, 1), last = QDate(2199, 12, 31);
};
Task<std::optional<QDate>> pickDate(DateQuestion question);

struct TimeQuestion {
    QString title;
    QTime start;
};
Task<std::optional<QTime>> pickTime(TimeQuestion question);
