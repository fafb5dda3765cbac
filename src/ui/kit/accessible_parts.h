#pragma once

#include "ui/kit/text.h"

#include <QAccessibleInterface>
#include <utility>

class Node;

// The accessible objects of a tree of nodes, in the order in which things stand on the screen. Widgets have
// theirs from Qt; for painted texts and lists they are made when somebody asks, and go with the node.

using Accessibles = QList<QAccessibleInterface*>;

// What is met inside: painted texts, lists, and whatever has a widget.
Accessibles accessiblesIn(const Node& node);
QAccessibleInterface* accessibleOf(const Node& painted);
// Words that stand nowhere on the screen; they last until the next ones.
QAccessibleInterface* accessibleWords(QWidget& on, const QString& words);
void forgetAccessible(const Node& painted); // it is made anew when somebody asks again

// An area that is walked with the arrows and holds nothing but a list: it is the list.
bool isWalkedList(const Node& area);
// The painted list around it, before the next widget.
const Node* listAround(const Node& node);

// The text that a node paints and says; none when it isn't one.
const TextSpec* spokenText(const Node& node);

// A problem or a short message: spoken as soon as it appears.
bool isNews(const Node& node);

// Goes up whenever nodes came, went or moved.
unsigned& treeVersion();

// What was found last, for as long as no tree changes: a screen reader asks again for each child.
class KnownAccessibles {
public:
    template <class F> const Accessibles& get(F find) const {
        if (std::exchange(version, treeVersion()) != treeVersion()) all = find();
        return all;
    }

private:
    mutable Accessibles all;
    mutable unsigned version = 0;
};
