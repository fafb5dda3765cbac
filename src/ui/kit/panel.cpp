#include "ui/kit/panel.h"
#include "ui/kit/in_place.h"

namespace {

class PanelNode : public Wrapper {
    struct Looks {
        Look normal, hovered;
    };
    static Looks looks(const Place& place, bool selected) {
        const double radius = place.inside<PanelNode>() ? 18 : place.isWide() ? 28 : 24;
        Looks looks =
            place.inside<PanelNode>()
                ? Looks{{.fill = 0x09FFFFFF, .border = 0x14FFFFFF, .radius = radius},
                        {.fill = 0x14FFFFFF, .border = 0x14FFFFFF, .radius = radius}}
                : Looks{{.fill = 0xA6232528, .fillTo = 0x9C18191C, .border = 0x1AFFFFFF, .radius = radius},
                        {.fill = 0xA6232528, .fillTo = 0x9C18191C, .border = 0x29FFFFFF, .radius = radius}};
        if (selected)
            for (Look* look : {&looks.normal, &looks.hovered}) {
                const QRgb tint = theme::at(0.14, theme::indigo);
                look->fill = theme::over(tint, look->fill);
                if (look->fillTo) look->fillTo = theme::over(tint, look->fillTo);
                look->border = 0xFF6A70FF, look->borderWidth = 1.5;
            }
        return looks;
    }

    void apply(const Spec& now, const Spec*) override {
        const auto& a = static_cast<const PanelSpec&>(now);
        const Place place(*this);
        const auto [normal, hovered] = looks(place, a.selected);
        const bool shadow = !place.inside<PanelNode>();
        if (!a.tap && !a.contextMenu && !a.drag)
            return wrap(box(a.child).look(normal).padding(a.padding).shadow(shadow).name(a.name));
        Press surface = press(a.child).looks(normal, hovered).padding(a.padding).shadow(shadow);
        if (a.drag) surface.draggable(*a.drag);
        wrap(surface.role(Role::button, a.selected)
                 .name(a.name)
                 .label(a.label)
                 .tip(a.tip)
                 .onTap(a.tap)
                 .onContextMenu(a.contextMenu));
    }
};

} // namespace

std::unique_ptr<Node> PanelSpec::create() const { return std::make_unique<PanelNode>(); }
