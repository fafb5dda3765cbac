#pragma once

#include "ui/kit/element.h"
#include "ui/kit/theme.h"

#include <optional>

struct ProgressSpec : Spec {
    std::optional<double> share;
    bool round = false;
    QRgb color = theme::white;
    std::unique_ptr<Node> create() const override;
};

// How far something has come, 0 to 1, or that it goes on for a time that nobody knows.
class Progress : public Made<Progress, ProgressSpec> {
public:
    Progress(std::optional<double> share, bool round, QRgb color) {
        data().share = share, data().round = round, data().color = color;
    }
};
inline Progress progressBar(std::optional<double> share = {}, QRgb color = theme::white) {
    return Progress(share, false, color).height(4);
}
inline Progress spinner(int size = 20, QRgb color = theme::white) {
    return Progress({}, true, color).size(size, size);
}
