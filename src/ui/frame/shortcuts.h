#pragma once

#include <QKeySequence>
#include <QString>

// The frame's keys, and how they are written on the screen: ⌘N on a Mac, Ctrl+N elsewhere.

QKeySequence appKey(Qt::Key key, bool alt = false); // with the command key
QKeySequence checkInKey();
QKeySequence detailsKey();
QKeySequence sidebarKey();

QString shortcutText(const QKeySequence& keys);
