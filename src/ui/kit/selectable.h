/*
 * Describes a run of selectable text. The builder writes the text, font and colour into a
 * SelectableSpec through set, and the spec's create makes the node for it. Until font or color is
 * called, the spec's defaults of size 14, regular weight and white hold.
 */
#pragma once

#include "ui/kit/element.h"
#include "ui/kit/theme.h"

struct SelectableSpec : Spec {
    QString text;
    double size = 14;
    int weight = theme::regular;
    QRgb color = theme::white;
    std::unique_ptr<Node> create() const override;
};

// Plain text that can be selected with the mouse and copied.
class Selectable : public Made<Selectable, SelectableSpec> {
public:
    explicit Selectable(const QString& text) { data().text = text; }
    Selectable& font(double size, int weight = theme::regular) {
        return set([&] { data().size = size, data().weight = weight; });
    }
    Selectable& color(QRgb v) {
        return set([&] { data().color = v; });
    }
};
inline Selectable selectable(const QString& text) { return Selectable(text); }
