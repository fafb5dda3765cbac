#pragma once

#include "network/shop_link.h"
#include "ui/kit/element.h"

#include <QColor>

// How this computer stands in the shop's network, at a glance.
struct LinkDot {
    QRgb color;
    QString text;  // the whole sentence
    QString label; // beside the dot
};
// None where there is nothing to say: on a computer that works alone.
std::optional<LinkDot> linkDot(const LinkView& view);
Element dotOf(QRgb color, int size);

// The dot for the frame, with its label or alone; it opens what there is to know about it.
Element statusDot(bool labelled);
