#pragma once

#include <vector>

class Node;
class QWidget;

// Chips, tiles and rows that stand beside one another are one stop for the Tab key; the arrows move among
// them.

// The places where Tab stops, in the order in which they stand on the screen.
void collectStops(const Node& in, std::vector<QWidget*>& found);

// The neighbour that this arrow key leads to; none at the edge.
QWidget* neighbourOf(const Node& node, int arrow);
