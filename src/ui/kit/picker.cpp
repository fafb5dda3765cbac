#include "ui/kit/picker.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/menu.h"

Press valueFrame(const QString& label, const QString& value, const QString& name) {
    const bool empty = value.isEmpty();
    const Look look{.fill = theme::field, .border = theme::line, .radius = 12};
    Look hovered = look;
    hovered.border = theme::at(0.3, theme::white);
    return press(row({text(empty ? label : value)
                          .color(empty ? theme::at(0.5, theme::white) : theme::white)
                          .cut()
                          .grow(),
                      icon(name, 20, theme::secondary)})
                     .gap(8))
        .looks(look, hovered)
        .padding({14, 0, 10, 0})
        .height(frameHeight())
        .label(label)
        .frameLabel(empty ? QString() : label)
        .role(Role::picker);
}

Press pickerLook(const QString& label, Options options) {
    const QString value = options.chosen < 0 ? QString() : options.all[size_t(options.chosen)].label;
    return valueFrame(label, value, "arrow_drop_down").onTap([options] {
        MenuItems items;
        for (int i = 0; i < int(options.all.size()); ++i) {
            const auto& one = options.all[size_t(i)];
            items.push_back(MenuItem(
                                one.label, [options, i] { options.choose(i); }, one.icon)
                                .chosen(i == options.chosen));
        }
        if (!items.empty()) showMenu(std::move(items), {.asWide = true});
    });
}
