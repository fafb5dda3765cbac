/*
 * Builds two buttons with a thin line between them in one rounded frame. A button whose action is
 * empty is still drawn, but disabled and with an action that does nothing. The widths add up to
 * that of the frame: 34 + 1 + 34 = 69.
 */
#include "ui/kit/stepper.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

Element stepper(StepperParts parts) {
    const auto half = [](const char* sign, const QString& tip, Action act) {
        // Read before act is moved from below, when it could no longer tell.
        const bool works = bool(act);
        return press(row({icon(sign, 17, theme::at(0.85, theme::white))}).along(Along::center))
            .looks({.radius = 16}, {.fill = 0x14FFFFFF, .radius = 16})
            .size(34, 32)
            .room(4)
            .tip(tip)
            .enabled(works)
            .onTap(works ? std::move(act) : Action([] {}));
    };
    return box(row({half("remove", parts.fewer, std::move(parts.less)),
                    box({}).look({.fill = theme::line}).size(1, 32),
                    half("add", parts.more, std::move(parts.add))})
                   .gap(0))
        .look({.border = theme::line, .radius = 16})
        .size(69, 32);
}
