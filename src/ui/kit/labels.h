#pragma once

#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

// The small things to read that every screen is made of.

// A small rounded label; its text is in the colour too unless another is given.
Box pill(const QString& label, QRgb color, QRgb textColor = theme::nothing);

// The heading of a part of a page, with 12 below.
Element sectionTitle(const QString& title, Element trailing = {});

// An icon on a square of its own colour.
Box iconBadge(const QString& icon, QRgb color, int size = 40);
// A person's initials, or an icon, on a disc.
Box discBadge(Element inside, QRgb fill, int size = 40);
// The number of a step.
Box stepBadge(int number);

// What an empty list says.
Element emptyState(const QString& icon, const QString& title, const QString& message, Element action = {});

// A label and its value, which can be selected and copied. Nothing at all for a blank value.
Element infoRow(const QString& label, const QString& value);

// A circle that is filled to so many percent, around what it says.
Element ring(std::optional<int> percent, QRgb color, int size, Element inside);
// How healthy something is, 0 to 100.
Element scoreRing(std::optional<int> score, int size);
QRgb scoreColor(std::optional<int> score);

// The product's mark, and the mark with its name.
Element productMark(int size);
Element brandMark(bool compact = false);

// A thin line between things, with room around it.
Element divider(int room = 24);
// A thin line that takes its one pixel only.
Element hairline();
