#pragma once

#include "ui/kit/box.h"

// What Today says in one line above its cards, with room below it.
struct NoticeParts {
    QString icon;
    QRgb color;
    QString words;
    QString button = {};
    Action act = {}; // of the button, else of the whole line
};
Element notice(NoticeParts parts);

Element whatsNewNotice();
// About the sample data, or else about a backup that is due.
Element dataNotice();
