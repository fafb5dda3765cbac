#include "ui/shop/manuals_panel.h"
#include "data/board.h"
#include "data/edit.h"
#include "data/manual_sources.h"
#include "l10n/l10n.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open_link.h"

namespace {

QString iconOf(const ManualEntry& manual) {
    const QString file = manual.file.value_or(QString());
    return manual.isLink()                              ? "link"
           : isBoardFileName(file)                      ? "developer_board"
           : file.endsWith(".pdf", Qt::CaseInsensitive) ? "picture_as_pdf"
                                                        : "description";
}

Task<> deleteManual(QString id) {
    const Ref<ManualEntry> manual = store->find<ManualEntry>(id);
    if (!manual || !allowed(Permission::remove)) co_return;
    const QString scope = manual->scope();
    Question question{.title = tr("Delete {name}?", {{"name", manual->title}}),
                      .message = scope.isEmpty()
                                     ? tr("It is removed from every device.")
                                     : tr("It is removed from every {device}.", {{"device", scope}}),
                      .confirmLabel = tr("Delete"),
                      .cancelLabel = {},
                      .destructive = true};
    if (!co_await confirm(question)) co_return;
    edit([&](AppStore& shop) { shop.deleteManual(shop.find<ManualEntry>(id)); },
         {.needs = Permission::remove});
}

// What is opened by a row, with its mark in front.
Press entry(const QString& mark, Element title, const QString& subtitle) {
    return press(row({icon(mark, 20, theme::at(0.6, theme::white)),
                      column({std::move(title), caption(subtitle).lines(2)}).grow()}))
        .looks({.radius = 10}, {.fill = 0x0AFFFFFF, .radius = 10})
        .padding(0, 7)
        .reach(10)
        .minHeight(54);
}

class ManualsPanel : public View {
public:
    explicit ManualsPanel(BenchFor about)
        : about(std::move(about)) {
        follow(*store);
    }
    void update(BenchFor now) { about = std::move(now); }

private:
    Element build() override {
        const Ref<Device> device = store->device(about.deviceId);
        if (!device) return {};
        Elements parts{heading()};
        const Records<ManualEntry> manuals = store->manualsFor(*device);
        parts.push_back(
            manuals.empty()
                ? nothingYet(*device)
                : Element(column(each(manuals, [this](const auto& m) { return manualRow(*m, about); }))));
        const QList<ManualSource> sources = manualSourcesFor(*device);
        if (!sources.isEmpty())
            parts.insert(parts.end(),
                         {::heading(tr("On the web")).font(13, theme::semibold).color(theme::secondary),
                          column(each(sources, sourceRow))});
        return panel(column(std::move(parts)).gap(12)).padding(22, 18);
    }
    Element heading() const {
        const auto add = [id = about.deviceId](ManualKind kind) {
            return [id, kind] { return addManual(id, kind); };
        };
        return padded({0, -5, 0, -5},
                      wrap({title(tr("Manuals")),
                            wrap({chip(tr("Add file"), add(ManualKind::file)),
                                  chip(tr("Add link"), add(ManualKind::link)),
                                  chip(tr("Open board"), [about = about] { return openBoardFile(about); })})})
                          .along(Along::between));
    }
    Element nothingYet(const Device& device) const {
        return column(
                   {caption(tr("Keep service manuals, schematics and boardview files here: add one once and "
                               "it shows on every {device}.",
                               {{"device", device.title()}})),
                    row({outlinedButton(tr("Try the sample board"),
                                        [about = about] { return openSampleBoard(about); })})})
            .gap(12);
    }
    static Element sourceRow(const ManualSource& source) {
        Elements words{text(source.title).weight(theme::medium).lines(2)};
        if (source.official) words.push_back(pill(tr("Official"), theme::mint, theme::paleMint));
        return entry("open_in_new", wrap(std::move(words)).gap(8, 2), source.subtitle)
            .role(Role::link)
            .onTap([url = source.url] { openLink(url); });
    }

    BenchFor about;
};

} // namespace

Element manualsPanel(const BenchFor& about) { return view<ManualsPanel>(about).key(about.deviceId); }

Element manualRow(const ManualEntry& manual, const BenchFor& about) {
    const QString scope = manual.scope();
    return row({entry(iconOf(manual), text(manual.title).weight(theme::medium).lines(2),
                      scope.isEmpty() ? tr("All devices") : scope)
                    .grow()
                    .onTap([id = manual.id, about] { return openManual(id, about); }),
                iconButton(
                    "close", tr("Delete"), [id = manual.id] { return deleteManual(id); },
                    theme::at(0.4, theme::white))})
        .gap(4)
        .padding({0, 0, -12, 0})
        .key(manual.id);
}
