#pragma once

#include "reports/issuer.h"
#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/picture.h"
#include "reports/paper/text.h"

#include <optional>

// The blocks that documents are put together from.
namespace paper {

void add(Blocks& body, const Blocks& blocks);

BlockPtr heading(const QString& text);
// A heading with its text; nothing at all when the text is blank.
Blocks section(const QString& title, const QString& content);
// A title and what it stands for in a grey box.
BlockPtr titledBox(const QString& title, Blocks blocks);
// The name that a box is about, above its rows.
Blocks named(const QString& name, const Blocks& rows);
// Nothing at all when the value is blank.
BlockPtr labelled(const QString& label, const QString& value);

// Labelled values beside each other, level with those in the boxes above.
BlockPtr facts(const Blocks& labelled);
// The same in a grey box of their own, where no boxes stand above.
BlockPtr boxOfFacts(const Blocks& labelled);

constexpr TextStyle cellText{.size = 8.5}, cellTitle{.size = 8.5, .bold = true};
BlockPtr tableCell(const QString& text, const TextStyle& style = cellText, Align align = Align::left);

BlockPtr tick(const QString& text);
// A score in a circle.
BlockPtr ring(BlockPtr content, Color color, double side, double thickness);
// A figure in a small box under its name.
BlockPtr tile(const QString& label, const QString& value, Color color = ink, double width = 120);

struct Signature {
    QString caption;
    std::optional<QString> file = {};
    std::optional<Time> at = {};
};
BlockPtr signature(const Signature& signature, const Issuer& issuer);

} // namespace paper
