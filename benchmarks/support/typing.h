#pragma once

#include "support/figure.h"
#include "support/measure_screens.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWidget>
#include <cstdlib>
#include <map>

// Somebody who types, with each key's result painted before the next.

inline void pressKey(int key, const QString& text) {
    QWidget* field = QApplication::focusWidget();
    if (!field) std::abort();
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
    QCoreApplication::sendEvent(field, &event);
    turn();
}

// The slowest letter; each is typed several times, since what else the machine does isn't ours.
inline double worstLetter(const QString& words) {
    std::map<int, double> best;
    for (int round = 0; round < 5; ++round) {
        for (int i = 0; i < words.size(); ++i) {
            const double time = milliseconds(1, [&] { return pressKey(0, words.mid(i, 1)), 0; });
            best[i] = round ? std::min(best[i], time) : time;
        }
        for (int i = 0; i < words.size(); ++i) pressKey(Qt::Key_Backspace, {});
    }
    double worst = 0;
    for (const auto& [letter, time] : best) worst = std::max(worst, time);
    return worst;
}
