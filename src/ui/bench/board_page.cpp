/*
 * Shows a circuit board that can be clicked and searched, beside what is chosen and the readings
 * of the job. The choice lives in one BoardPicture: the drawing paints from it, and the info panel
 * and the readings card read it. A click, a chip or the side switch changes its fields and calls
 * refresh to show the result.
 */
#include "ui/bench/board_page.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "ui/bench/board_picture.h"
#include "ui/bench/readings.h"
#include "ui/kit/choices.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/pointer.h"
#include "ui/kit/scroll.h"

namespace {

class BoardPage : public View {
public:
    BoardPage(LeaveWith<bool> leave, std::shared_ptr<const Board> board, QString title, BenchFor about)
        : leave(std::move(leave))
        , title(std::move(title))
        , about(std::move(about))
        , picture{.board = std::move(board)} {
        follow(*store);
    }

private:
    Element build() override {
        const Ref<Device> device = store->device(about.deviceId);
        const Element drawn = pointerArea(drawing(picture))
                                  .onDown([this](const PointerAt& pointer) { choose(pointer); })
                                  .label(tr("Circuit board"));
        // The chosen net, part and pin go to the card, which then lists only that net's readings
        // and starts a new one at this place.
        const Element beside =
            scroll(column({search(), chosen(),
                           readingsCard(about.jobId,
                                        {.net = picture.net, .part = picture.part, .pin = picture.pin})})
                       .gap(12)
                       .padding({2, 0, 12, 12}));
        const int edge = pagePadding();
        // The column beside already pads itself by 12 on the right, so 12 is taken off here and
        // the two add up to the page's own padding. In a narrow window the board gets two fifths
        // of the height, 400 of 1000.
        const Element body =
            isWide() ? row({filling(drawn), column({beside}).width(theme::scaled(380))})
                           .gap(20)
                           .across(Across::stretch)
                           .padding({edge, edge, edge - 12, 0})
                     : column({stack({drawn}).height(windowHeight() * 2 / 5), column({beside}).grow()})
                           .gap(12)
                           .padding({edge, edge, edge - 12, 0});
        return fullPage({.title = title,
                         .close = [this] { leave(); },
                         .actions = {sides()},
                         .body = body,
                         .subtitle = device ? device->title() : QString()});
    }
    Element sides() {
        const auto turn = [this](BoardSide to) {
            picture.side = to;
            refresh();
        };
        const QString top = tr("Top"), bottom = tr("Bottom");
        // Both halves get the width of the longer label plus 34: for a label of 90 that is 2 * 124
        // = 248, unless the least width of the switch is more.
        const int wider = std::max(widthOf(top, 13, theme::semibold), widthOf(bottom, 13, theme::semibold));
        return column({segments({{BoardSide::top, top}, {BoardSide::bottom, bottom}}, picture.side, turn,
                                SegmentStyle::texts)})
            .width(std::max(theme::scaled(200), 2 * (wider + 34)));
    }

    // --- Finding a part or a net ---

    Element search() {
        const auto typed = [this](const QString&) { refresh(); };
        Elements found;
        const QString words = wanted.trimmed();
        if (!words.isEmpty())
            for (const BoardPart& part : picture.board->parts) {
                // Parts match by the start of their name, nets below by any piece of it. The chip
                // keeps a reference to the part, which holds because the picture keeps the board.
                if (part.name.startsWith(words, Qt::CaseInsensitive))
                    add(found, part.name, [this, &part] { choosePart(part); });
            }
        // Many pins share a net, so each name is taken once. The size is checked first, which
        // spares the text search once the list is full.
        QStringList nets;
        if (!words.isEmpty())
            for (const BoardPart& part : picture.board->parts)
                for (const BoardPin& pin : part.pins)
                    if (nets.size() < mostFound && pin.net.contains(words, Qt::CaseInsensitive) &&
                        !nets.contains(pin.net))
                        nets << pin.net;
        // Parts came first and the limit counts both together: 9 parts leave room for 3 nets, 12
        // parts for none.
        for (const QString& net : nets) add(found, net, [this, net] { chooseNet(net); });
        if (!words.isEmpty() && found.empty()) found.push_back(caption(tr("No part or net with this name")));
        return column({field(tr("Find a part or net"), wanted).icon("search").onChange(typed),
                       when(!found.empty(), [&] { return wrap(found); })})
            .gap(10)
            .padding({0, 8, 0, 0});
    }
    static constexpr int mostFound = 12;
    static void add(Elements& found, const QString& name, Action choose) {
        if (found.size() < size_t(mostFound)) found.push_back(chip(name, std::move(choose)).key(name));
    }
    // Turns the board to the part's side, as parts of the other side are not drawn. Pin and net
    // are cleared so that no pins of an earlier choice stay lit.
    void choosePart(const BoardPart& part) {
        picture.part = part.name;
        picture.pin.clear(), picture.net.clear();
        picture.side = part.side;
        refresh();
    }
    // The side stays as it is: pins of the net on the other side are painted through the board.
    void chooseNet(const QString& net) {
        picture.part.clear(), picture.pin.clear();
        picture.net = net;
        refresh();
    }
    // Each click replaces the whole choice. A pin brings its part and net along, a part alone
    // clears pin and net, and a click beside everything clears all three.
    void choose(const PointerAt& pointer) {
        const BoardHit hit = picture.at(pointer.at, pointer.area);
        picture.part = hit.part ? hit.part->name : QString();
        picture.pin = hit.pin ? hit.pin->name : QString();
        picture.net = hit.pin ? hit.pin->net : QString();
        refresh();
    }

    // --- What is chosen ---

    Element chosen() {
        // The pin needs no check of its own, since it is set only together with its part.
        if (picture.part.isEmpty() && picture.net.isEmpty())
            return caption(tr("Click a pin to see where its net runs."));
        Elements rows;
        if (!picture.part.isEmpty()) rows.push_back(infoRow(tr("Part\4on a circuit board"), picture.part));
        if (!picture.pin.isEmpty()) rows.push_back(infoRow(tr("Pin"), picture.pin));
        if (!picture.net.isEmpty()) {
            QStringList places;
            // Goes through both sides, so the list also names the pins that the drawing shows
            // faintly. Pin 2 of part C12 becomes "C12.2".
            for (const BoardPart& part : picture.board->parts)
                for (const BoardPin& pin : part.pins)
                    if (pin.net == picture.net) places << part.name + "." + pin.name;
            // A ground net can join hundreds of pins: of 45 the first 40 are listed, followed by
            // an ellipsis.
            constexpr int most = 40;
            const QString shown = places.mid(0, most).join(", ") + (places.size() > most ? " …" : "");
            rows.push_back(infoRow(tr("Net\4on a circuit board"), picture.net));
            rows.push_back(infoRow(tr("Connects"), shown));
        }
        return panel(column(std::move(rows))).padding({22, 16, 22, 10});
    }

    const LeaveWith<bool> leave;
    const QString title;
    const BenchFor about;
    BoardPicture picture;
    FieldText wanted;
};

} // namespace

Task<> showBoardPage(std::shared_ptr<const Board> board, QString title, BenchFor about) {
    co_await ask<bool>(
        [=](const LeaveWith<bool>& leave) { return view<BoardPage>(leave, board, title, about); },
        {.kind = LayerKind::page});
}
