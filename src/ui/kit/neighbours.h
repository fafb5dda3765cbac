#pragma once

#include <vector>

class Node;
class QWidget;
class RowPlaces;

// Chips, tiles and rows that stand beside one another are one stop for the Tab key; the arrows move among
// them.

// The places where Tab stops, in the order in which they stand on the screen.
void collectStops(const Node& in, std::vector<QWidget*>& found);

// The neighbour that this arrow key leads to; none at the edge.
QWidget* neighbourOf(const Node& node, int arrow);

// The list of which this control is a whole row; none when it stands on a row beside other things.
struct RowOf {
    const RowPlaces* list = nullptr;
    const Node* row = nullptr;
};
RowOf rowOf(const Node& control);
// Such a row in an area that is walked with the arrows as a whole: no stop of its own.
bool isWalkedRow(const Node& control);
