#pragma once

#include "ui/kit/element.h"
#include "ui/kit/theme.h"

class QPainter;

// What a text is to somebody who hears it: news and problems are spoken as soon as they appear or change, and
// what is there for the eye alone is never said.
enum class Says { words, heading, news, problem, nothing };

// Plain text, always: names come from strangers.
struct TextSpec : Spec {
    QString text;
    Says says = Says::words;
    QString spoken; // in place of the text
    const QString& heard() const { return spoken.isEmpty() ? text : spoken; }
    double size = 14, spacing = 0, lineHeight = 1.45;
    int weight = theme::regular;
    bool shrinks = false;
    QRgb color = theme::white;
    bool struck = false; // done, or no longer so
    int maxLines = 0;    // none; with a limit, what is cut off ends in an ellipsis
    Qt::Alignment align = Qt::AlignLeft;
    std::unique_ptr<Node> create() const override;
};

class Text : public Made<Text, TextSpec> {
public:
    explicit Text(const QString& text) { data().text = text; }
    Text& font(double size, int weight = theme::regular, double letterSpacing = 0) {
        return set([&] { data().size = size, data().weight = weight, data().spacing = letterSpacing; });
    }
    Text& weight(int v) {
        return set([&] { data().weight = v; });
    }
    Text& color(QRgb v) {
        return set([&] { data().color = v; });
    }
    Text& lineHeight(double v) {
        return set([&] { data().lineHeight = v; });
    }
    Text& lines(int atMost) {
        return set([&] { data().maxLines = atMost; });
    }
    Text& cut() { return lines(1); }
    // In one line that is never cut: it becomes smaller where there is too little room.
    Text& shrinking() {
        return set([&] { data().shrinks = true, data().maxLines = 1; });
    }
    Text& align(Qt::Alignment v) {
        return set([&] { data().align = v; });
    }
    Text& struck(bool v = true) {
        return set([&] { data().struck = v; });
    }
    Text& says(Says v) {
        return set([&] { data().says = v; });
    }
    // Tells in these words what has just come about.
    Text& news(const QString& spoken) {
        return set([&] { data().says = Says::news, data().spoken = spoken; });
    }
};
inline Text text(const QString& s) { return Text(s); }
inline Text caption(const QString& s) { return Text(s).font(13).color(theme::secondary); }
inline Text heading(const QString& s) { return Text(s).says(Says::heading); }
inline Text title(const QString& s) { return heading(s).font(16, theme::semibold, -0.2).lineHeight(1.3); }
// What went wrong or is missing.
inline Text problem(const QString& s) { return Text(s).color(theme::error).says(Says::problem); }

// How wide a text is in one line.
int widthOf(const QString& text, double size, int weight = theme::regular);

// An icon of the Material Icons font, by its name there: icon("smartphone").
struct IconSpec : Spec {
    QString icon;
    double size = 20;
    QRgb color = theme::white;
    std::unique_ptr<Node> create() const override;
};
class Icon : public Made<Icon, IconSpec> {
public:
    Icon(const QString& name, double size, QRgb color) {
        data().icon = name, data().size = size, data().color = color;
    }
};
inline Icon icon(const QString& name, double size = 20, QRgb color = theme::white) {
    return {name, size, color};
}

// Draws one icon in the middle of a rectangle, for elements that paint themselves.
void drawIcon(QPainter& painter, const QString& name, const QRectF& in, double size, QRgb color);
