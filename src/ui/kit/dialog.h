#pragma once

#include "ui/kit/element.h"

// The surface of every dialog: a title, what it is about, and its buttons at the bottom right.
struct DialogParts {
    QString title;
    Element body;
    Elements actions;
    int width = 460;
    Element besideTitle = {}; // such as a pill
    // For a body with a list that scrolls by itself: how high the body is, in a low window less.
    int listHeight = 0;
};
Element dialogPanel(DialogParts parts);
