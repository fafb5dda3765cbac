/*
 * Builds whole screens from made-up data: rows of jobs, a list of 2000 rows, a check-in form and a
 * board with cards to drag. The rows and the cards draw on the same samples, while the form and
 * the board keep what changes in their own members. A handler that changes a plain member calls
 * refresh afterwards, because build reads the member again and nothing else would show the new
 * value.
 */
#include "gallery/sections.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/kit/switches.h"
#include "ui/shared/looks.h"

// title holds a job number and a device in one text, which Board::card takes apart by position.
// score is empty for a job that has none.
struct Sample {
    DeviceType type;
    JobStatus status;
    const char *title, *about, *when;
    std::optional<int> score;
};
// Others find a sample by its place here: listSection takes i % 4, and Board keeps now[i] for
// samples[i]. A change in the count or the order has to be made there too.
static const Sample samples[]{
    {DeviceType::phone, JobStatus::repairing, "J-2026-0148  ·  iPhone 13",
     "Mette Holm · Cracked screen, battery", "4 min ago", 86},
    {DeviceType::laptop, JobStatus::awaitingApproval, "J-2026-0147  ·  MacBook Air M1",
     "Jonas Berg · Liquid under the keyboard", "26 min ago", 48},
    {DeviceType::console,
     JobStatus::diagnosing,
     "J-2026-0146  ·  PlayStation 5",
     "Café Solsikken · Does not turn on",
     "1 h ago",
     {}},
    {DeviceType::phone, JobStatus::ready, "J-2026-0144  ·  Galaxy S22",
     "Ida Krogh · 649,00 kr. due · Does not charge", "2 h ago", 92},
};

// The middle column grows and cuts its texts, which leaves the time, the pill and the ring their
// room in a narrow row.
static Element tile(const Sample& s, bool selected) {
    return panel(row({iconBadge(deviceIcon(s.type), stageColor(s.status)),
                      column({text(s.title).weight(theme::semibold).cut(), caption(s.about).cut()}).grow(),
                      text(s.when).font(12).color(theme::secondary), stagePill(s.status),
                      scoreRing(s.score, 34)})
                     .gap(14))
        .padding(18, 14)
        .selected(selected)
        .onTap([] {});
}

Element jobsSection() {
    Elements tiles;
    // s refers to the element in the array, so its address equals samples for the first one, which
    // is shown as selected. With a copy of the sample the comparison would never hold.
    for (const Sample& s : samples) tiles.push_back(tile(s, &s == samples));
    return column(std::move(tiles)).gap(10);
}

Element listSection() {
    // The list gets a function that makes row i, not 2000 finished rows. i runs past the four
    // samples and starts over: row 5 shows samples[1].
    return list(2000, [](int i) { return tile(samples[i % 4], false); }).gap(10);
}

namespace {

// A form as the counter uses it, as a page of its own.
class CheckIn : public View {
public:
    explicit CheckIn(Leave leave)
        : leave(std::move(leave)) {}

private:
    Element build() override {
        // On a wide screen the form is centred and at most 760 wide, so it needs no margin; on a
        // narrow one 16 keeps it off the edges.
        const int side = isWide() ? 0 : 16;
        const auto content = scroll(column({column({customer(), device(), problem()}).gap(14).upTo(760)})
                                        .across(Across::center)
                                        .padding({side, 18, side, 40}));
        // bottom() is handed over apart from content, so the buttons do not scroll away with the
        // form.
        return fullPage({.title = "Check in a device",
                         .close = [this] { leave(); },
                         .body = content,
                         .bottom = bottom()});
    }
    Element customer() {
        return panel(stepSection(1, "Customer",
                                 row({icon("person_outline", 20, theme::secondary),
                                      column({text("Mette Holm").weight(theme::semibold).cut(),
                                              caption("+45 12 34 56 78 · mette@example.com").cut()})
                                          .grow(),
                                      textButton("Change", [] {})})))
            .padding(22, 20);
    }
    Element device() {
        // The number of a DeviceType is the index, so the names must stand in the order of the
        // enum, with one for each value. A type added there needs its name at the same place here.
        constexpr const char* names[]{"Phone",     "Tablet",  "Laptop",  "Desktop",  "Audio",
                                      "Turntable", "DJ gear", "Console", "Wearable", "Camera",
                                      "Drone",     "Scooter", "Other"};
        Choices<DeviceType> types;
        for (const DeviceType t : allOf<DeviceType>()) types.push_back({t, names[size_t(t)], deviceIcon(t)});
        // The fields are given the FieldText members themselves, which live as long as the view
        // and not just for one build, so a refresh after choosing a type does not start them over.
        const auto body = column({
            row({field("Model", model).grow(), field("Brand", brand).grow()}),
            choiceTiles(types, type, [this](DeviceType t) { type = t, refresh(); }),
            field("Serial number / IMEI (optional)", serial),
            expandable("More details", "iOS", [this] { return field("Asset tag", tag); }),
        });
        return panel(stepSection(2, "Device", Line(body).gap(14))).padding(22, 20);
    }
    Element problem() {
        Elements chips;
        // label points to a string literal, so the pointer that each lambda copies stays valid
        // after the loop. A press fills a blank field and adds to any other: Battery and then
        // Water damage gives "Battery, Water damage".
        for (const char* label : {"Cracked screen", "Battery", "Does not charge", "Water damage",
                                  "Does not turn on", "Slow or software problem", "Data recovery"})
            chips.push_back(chip(
                label, [this, label] { words.set(words.isBlank() ? label : words.text() + ", " + label); }));
        return panel(stepSection(
                         3, "What is wrong?",
                         column({wrap(std::move(chips)), field("In the customer's words", words).lines(2, 3)})
                             .gap(14)))
            .padding(22, 20);
    }
    Element bottom() {
        // The box is drawn from print, so the new value has to be stored before the refresh.
        const auto turn = [this](bool v) { print = v, refresh(); };
        return column({wrap({checkBox("Print receipt and label", print, turn),
                             wrap({outlinedButton("Save without signature", [] {}),
                                   filledButton(
                                       "Customer signs and finish", [] {}, "draw")})})
                           .along(Along::between)
                           .upTo(760)})
            .across(Across::center);
    }
    Leave leave;
    DeviceType type = DeviceType::phone;
    FieldText model{"iPhone 13"}, brand{"Apple"}, serial, tag, words;
    bool print = true;
};

// Cards that are dragged from column to column.
class Board : public View {
    Element build() override {
        Elements columns;
        // A card whose status is not among these five would be in no column. Drops keep to this,
        // because they set the status of the column they land in.
        for (const JobStatus s : {JobStatus::intake, JobStatus::diagnosing, JobStatus::awaitingApproval,
                                  JobStatus::repairing, JobStatus::ready})
            columns.push_back(stage(s));
        return column({scroll(row(std::move(columns)).across(Across::stretch)).sideways().height(600),
                       space(20),
                       panel(reorderable(
                           "steps", int(steps.size()),
                           [this](int i, Element handle) {
                               return row({handle, text(steps[size_t(i)]).grow()}).padding(4, 4);
                           },
                           [this](int from, int to) {
                               // The step is copied before erase destroys it. to counts in the
                               // list without the step, so erase comes before insert: moving 0 to
                               // 2 in A B C D leaves B C D and then gives B C A D.
                               const QString step = steps[size_t(from)];
                               steps.erase(steps.begin() + from);
                               steps.insert(steps.begin() + to, step);
                               refresh();
                           }))});
    }
    // A column holds no cards of its own but looks in now for those with its status. A card is
    // therefore in one column at a time, and onDrop moves it with a single assignment. The id that
    // accepts and onDrop get is the index that card() puts in draggable as text; accepts refuses a
    // card that is already in this column.
    Element stage(JobStatus status) {
        return dropTarget([this, status](bool lit) {
                   Elements cards;
                   for (int i = 0; i < 4; ++i)
                       if (now[i] == status) cards.push_back(card(i));
                   // The hint goes into cards as well, so the number in the heading is counted
                   // from now; cards.size() would say 1 for an empty column.
                   if (cards.empty()) cards.push_back(caption("Drop a job here"));
                   return box(column({row({box({}).look({.fill = stageColor(status), .radius = 4}).size(8, 8),
                                           text(labelOf(status)).weight(theme::semibold).cut().grow(),
                                           caption(QString::number(std::count(now, now + 4, status)))})
                                          .gap(8),
                                      space(12), scroll(column(std::move(cards)).gap(8)).grow()}))
                       .look({.fill = lit ? 0x14FFFFFFu : 0x09FFFFFFu,
                              .border = lit ? stageColor(status) : 0x14FFFFFFu,
                              .radius = 18})
                       .padding(12);
               })
            .accepts([this, status](const QString& id) { return now[id.toInt()] != status; })
            .onDrop([this, status](const QString& id) { now[id.toInt()] = status, refresh(); })
            .name("column-" + QString::fromLatin1(nameOf(status).data()))
            .width(isWide() ? 290 : 260);
    }
    // The title is cut by position: "J-2026-0148  ·  iPhone 13" has 11 characters of number and 5
    // of separator, so left(11) gives the number and mid(16) gives "iPhone 13". The key is the
    // index, which stays the same when the card changes columns.
    Element card(int i) {
        return panel(column({row({text(QString(samples[i].title).left(11)).weight(theme::bold).grow(),
                                  pill("24.12.", theme::secondary)}),
                             text(QString(samples[i].title).mid(16)).cut(), caption("Mette Holm").cut()})
                         .gap(2))
            .padding(14, 12)
            .key(QString::number(i))
            .draggable({.what = QString::number(i), .pictureWidth = 250})
            .onTap([i] { snack(samples[i].title); });
    }
    // Starts with the same statuses as samples, in the same order, but is a separate array because
    // samples is const and a drop has to change the status.
    JobStatus now[4]{JobStatus::repairing, JobStatus::awaitingApproval, JobStatus::diagnosing,
                     JobStatus::ready};
    std::vector<QString> steps{"Open the case", "Replace the battery", "Test the screen", "Close the case"};
};

} // namespace

Element checkInSection() {
    // The page closes itself through the Leave it is given here, which its close button calls.
    return filledButton("Check in a device", [] {
        openLayer([](Leave leave) { return view<CheckIn>(leave); }, {.kind = LayerKind::page});
    });
}
Element boardSection() { return view<Board>(); }
