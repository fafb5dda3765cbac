#include "ui/job/check_in_tab.h"
#include "models/format.h"
#include "ui/documents/document_card.h"
#include "ui/job/job_view.h"
#include "ui/job/unlock_panel.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/picture.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/shared/picking.h"
#include "ui/shared/signature.h"
#include "ui/shop/photo_viewer.h"

namespace {

class CheckInTab : public JobView {
public:
    explicit CheckInTab(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        const Ref<Job> now = job();
        if (!now) return {};
        const Element left = column({handedIn(), photos(*now)}).gap(12);
        const Element right = column({unlockPanel(id), signature(*now), papers()}).gap(12);
        const Element all =
            isWide()
                ? Element(
                      row({Line(column({left})).grow(), Line(column({right})).grow()}).across(Across::start))
                : column({column({left}), column({right})}).gap(12);
        return scroll(column({when(now->byPost, [&] { return mailIn(*now); }), all})
                          .gap(12)
                          .padding(pagePadding()))
            .name("check-in");
    }

    static Element part(const QString& heading, Elements rows, Element beside = {}) {
        rows.insert(rows.begin(), row({title(heading), std::move(beside)}));
        return panel(column(std::move(rows)).gap(14)).padding(22, 16);
    }

    Element mailIn(const Job& now) {
        Elements lines{text(tr("Received by post")).weight(theme::semibold)};
        if (!now.inboundTracking.isEmpty())
            lines.push_back(caption(tr("Came with {tracking}", {{"tracking", now.inboundTracking}})));
        Element address;
        if (!now.shippedAt) {
            address = form.input(tr("Send it back to"), &Job::returnAddress).lines(1, 4);
        } else {
            const QString to = now.returnAddress.isEmpty() ? QStringLiteral("–") : now.returnAddress;
            lines.push_back(caption(tr("Back to: {address}", {{"address", to}})));
            const QString tracking = now.returnTracking.isEmpty() ? QString() : " · " + now.returnTracking;
            lines.push_back(caption(tr("Sent back {date}{tracking}",
                                       {{"date", fmtDate(*now.shippedAt)}, {"tracking", tracking}}))
                                .color(theme::mint));
        }
        return panel(column({row({iconBadge("local_shipping", theme::lavender),
                                  column(std::move(lines)).gap(2).grow()}),
                             address})
                         .gap(14))
            .padding(22, 14);
    }

    Element handedIn() {
        return part(tr("Handed in"),
                    {form.input(tr("Left with the device"), &Job::accessories)
                         .hint(tr("Charger, case, cables, SIM card, remote, box…"))
                         .lines(1, 2),
                     form.input(tr("Condition at check-in"), &Job::condition)
                         .hint(tr("Scratches, dents, cracked glass, missing screws, liquid marks…"))
                         .lines(1, 3)});
    }

    // --- Photos ---

    Element photos(const Job& now) {
        Elements rows;
        if (now.photos.isEmpty())
            rows.push_back(
                text(tr("Photograph every side of the device before you start, so its condition is "
                        "on record."))
                    .color(theme::secondary));
        else
            rows.push_back(
                wrap(each(now.photos, [this](const JobPhoto& photo) { return thumbnail(photo); })));
        rows.push_back(wrap({outlinedButton(
                                 tr("Add photos"), [this] { start(addPhotos()); }, "add_photo_alternate")
                                 .enabled(!isAdding)}));
        return part(tr("Photos ({count})", {{"count", int(now.photos.size())}}), std::move(rows),
                    isAdding ? Element(spinner()) : Element());
    }
    Element thumbnail(const JobPhoto& photo) const {
        constexpr int side = 104;
        return press(pictureFile(store->mediaFile(photo.file)).radius(14).size(side, side))
            .look({.radius = 14})
            .label(tr("Photo of {time}", {{"time", fmtDateTime(photo.at)}}))
            .key(photo.file)
            .onTap([id = id, file = photo.file] { showPhoto(id, file); });
    }
    Task<> addPhotos() {
        if (std::exchange(isAdding, true)) co_return;
        refresh();
        QString problem;
        try {
            const QList<Photo> chosen = co_await shown(pickPhotos(PhotoSource::files));
            for (const Photo& photo : chosen)
                if (const Ref<Job> now = job())
                    co_await shown(shopKeeper().addPhoto(now, photo.bytes, photo.extension));
        } catch (const std::exception&) {
            problem = photoErrorMessage(std::current_exception());
        }
        isAdding = false;
        refresh();
        if (!problem.isEmpty()) snack(problem);
    }

    // --- Signature ---

    Element signature(const Job& now) {
        Elements rows;
        if (now.intakeSignature) {
            rows.push_back(box(pictureFile(store->mediaFile(*now.intakeSignature)).whole().height(120))
                               .look({.fill = theme::white, .radius = 14})
                               .padding(16, 10));
            const Time at = now.intakeSignedAt.value_or(now.createdAt);
            rows.push_back(caption(tr("Signed {date}", {{"date", fmtDateTime(at)}})));
        } else {
            rows.push_back(text(tr("Let the customer confirm the details and accept your terms on screen."))
                               .color(theme::secondary));
        }
        rows.push_back(wrap({outlinedButton(
            now.intakeSignature ? tr("Sign again") : tr("Sign now"), [this] { start(sign()); }, "draw")}));
        return part(tr("Customer signature"), std::move(rows));
    }
    Task<> sign() {
        const auto ink = co_await shown(captureSignature(
            {.title = tr("Customer signature"),
             .statement = tr("I confirm the device details, condition and accessories above and accept the "
                             "repair terms.")}));
        const Ref<Job> now = job();
        if (!ink || !now) co_return;
        QString problem;
        try {
            co_await shown(shopKeeper().setSignature(now, *ink, false));
        } catch (const std::exception&) {
            problem = friendlyError(std::current_exception());
        }
        if (!problem.isEmpty()) snack(tr("Could not save signature: {error}", {{"error", problem}}));
    }

    Element papers() const {
        const QString label = tr("QR label ({size}). Scan it on the Jobs screen to open this job.",
                                 {{"size", labelOf(store->settings.labelSize)}});
        return column({padded({22, 10, 0, 0}, title(tr("Print"))), documentCard(id, JobDoc::intake),
                       documentCard(id, JobDoc::label, {.subtitle = label})})
            .gap(12);
    }

    bool isAdding = false;
};

} // namespace

Element checkInTab(const QString& jobId) { return view<CheckInTab>(jobId); }
