#pragma once

#include "reports/paper/block.h"
#include "reports/paper/style.h"

#include <QString>

namespace paper {

struct Run {
    QString text;
    TextStyle style;
};

struct TextOptions {
    Align align = Align::left;
    // Lines beyond this number are not printed; 0 prints all.
    int maxLines = 0;
    // One line, drawn smaller where its place is too narrow: for numbers and prices, which are useless cut.
    bool fits = false;
};

BlockPtr text(const QString& text, const TextStyle& style = {}, TextOptions options = {});
// Runs of different looks on the same lines.
BlockPtr text(const std::vector<Run>& runs, TextOptions options = {});

} // namespace paper
