#pragma once

#include "ui/kit/box.h"
#include "ui/kit/controls.h"
#include "ui/kit/panel.h"

struct Job;

// What the cards of Today and of the bench are made of.

// Its title, perhaps a number or a link at the end, and what it says.
Panel card(const QString& title, Element atEnd, Elements body);
// The same for rows that have room of their own, with lines between them.
Panel listCard(const QString& title, Element atEnd, Elements rows);

Text quietLine(const QString& words); // what a card says when there is nothing
Text nameLine(const QString& words);  // semibold, in one line
Text aboutLine(const QString& words); // small and grey, in one line
// In one line, and smaller where there is little room.
Element fitting(const QString& words, double size, int weight, QRgb color = theme::white,
                Qt::Alignment align = Qt::AlignLeft);

Element colorStrip(QRgb color); // what a row is about, at its left edge
Element personDisc(const QString& person);

template <class F> Press smallButton(const QString& label, F tap) {
    return outlinedButton(label, std::move(tap)).padding(16, 0);
}
template <class F> Press linkAtEnd(const QString& label, F tap, const QString& icon = {}) {
    return flush(textButton(label, std::move(tap), icon)).height(24).room(10);
}
Press callButton(const Job& job); // rings its customer

// Words with buttons beside them, or below where there is little room.
Element wordsAndButtons(Element front, Elements words, Elements buttons);
// Rows below a title, where the room of their own is enough.
Element rowsOf(Elements rows);
// A row of a card that can be pressed, also between its buttons.
template <class F> Press rowOf(Element content, F tap) {
    return press(std::move(content)).padding(0, 8).reach(10).look({.radius = 12}).onTap(std::move(tap));
}
