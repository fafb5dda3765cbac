#include "gallery/sections.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/switches.h"

namespace {

class Choosing : public View {
    Element build() override {
        const auto choose = [this](int i) { chosen = i, refresh(); };
        const auto turn = [this](bool v) { on = v, refresh(); };
        const Choices<int> three{{0, "List", "format_list_bulleted"},
                                 {1, "Board", "view_column"},
                                 {2, "Schedule", "calendar_month"}};
        Elements chips;
        for (int i = 0; i < 3; ++i)
            chips.push_back(chip(three[size_t(i)].label, i == chosen, [=] { choose(i); }));
        chips.push_back(chip(
            "Clock in", [] {}, "schedule"));
        chips.push_back(removableChip("Unpaid since May", "Clear", [] {}));

        const auto left = column({
            sectionTitle("Buttons"),
            wrap({filledButton("Confirm", [this] { return question(); }),
                  outlinedButton(
                      "Scan label", [] { snack("Scanned"); }, "qr_code_scanner"),
                  textButton("Cancel", [] {}), dangerButton("Delete", [] {}),
                  iconButton("close", "Close", [] {}), filledButton("Not now", [] {}).enabled(false)}),
            sectionTitle("Chips and segments"),
            wrap({segments(three, chosen, choose)}),
            wrap(std::move(chips)),
            segments(Choices<int>{{0, "Private", "person"}, {1, "Business", "business"}}, chosen, choose,
                     SegmentStyle::texts),
            choiceTiles(three, chosen, choose),
            tabs(three, chosen, choose),
            radioRows(three, chosen, choose),
        });
        const auto right = column({
            sectionTitle("Fields and menus"),
            field("Model", model),
            field("Serial number / IMEI (optional)", serial),
            picker("View", chosen, three, choose),
            picker("Unknown value", 7, three, choose),
            picker("Country", country, countries(), [this](int i) { country = i, refresh(); }),
            wrap({outlinedButton(
                "Menu", [this] { menu(); }, "more_vert")}),
            checkBox("Print receipt and label", on, turn),
            checkBox("Can't be changed", true, turn).enabled(false),
            switchRow("Received by post", "Mail-in repair: it goes back by post instead of being collected.",
                      on, turn),
            switchRow("Larger text", !on, [=](bool v) { turn(!v); }),
        });
        return byWidth([left = Line(left).gap(14), right = Line(right).gap(14)](int width) -> Element {
            return width < 800 ? Element(column({panel(left), panel(right)}).gap(14))
                               : row({panel(left).grow(), panel(right).grow()}).gap(20).across(Across::start);
        });
    }
    static Choices<int> countries() {
        Choices<int> all;
        int i = 0;
        for (const char* name :
             {"Austria", "Belgium", "Bulgaria", "Croatia", "Cyprus", "Czechia", "Denmark", "Estonia",
              "Finland", "France", "Germany", "Greece", "Hungary", "Ireland", "Italy"})
            all.push_back({i++, name});
        return all;
    }
    void menu() {
        showMenu({MenuItem(
                      "Open", [] { snack("Opened"); }, "open_in_new")
                      .keys("⏎"),
                  MenuItem(
                      "Print label", [] { snack("Printed"); }, "print")
                      .keys("⌘P"),
                  MenuItem(
                      "Send a message", [] {}, "sms")
                      .enabled(false),
                  MenuItem(
                      "Delete", [this] { return question(); }, "delete")
                      .danger()
                      .apart()});
    }
    Task<> question() {
        const bool yes = co_await shown(confirm({.title = "Delete this job?",
                                                 .message = "The customer stays.",
                                                 .confirmLabel = "Delete",
                                                 .destructive = true}));
        snack(yes ? "Deleted" : "Kept");
    }
    int chosen = 0, country = 6;
    bool on = true;
    FieldText model{"iPhone 13"}, serial;
};

} // namespace

Element choosingSection() { return view<Choosing>(); }
