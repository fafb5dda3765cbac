#pragma once

class Node;
class PressWidget;
class QWidget;
struct Spec;

// What somebody hears who can't see the screen. Everything that stands in the kit's trees tells assistive
// technology by itself what it is, what it says and how to use it; screens have nothing to do for it, but to
// say which texts are headings or problems (Says, in text.h).
void installAccessibility();

// For the trees, which tell what happens to them.
namespace accessible {
void treeChanged(); // nodes came, went or moved
void gone(const Node& node);
void built(const Node& node, const Spec* before); // anew; `before` is none the first time
void turned(PressWidget& press);                  // on or off
// The keyboard went straight to a field of a page that just opened: that page is named too.
void openedAtField(QWidget& page);
} // namespace accessible
