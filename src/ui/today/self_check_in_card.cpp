#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"

static void makeJob(const QString& checkInId) {
    const QString jobId = edit([&](AppStore& shop) {
        const auto checkIn = shop.find<SelfCheckIn>(checkInId);
        if (!checkIn) throw Refusal(tr("Already handled")); // and removed since
        return shop.confirmSelfCheckIn(checkIn)->id;
    });
    openJob(jobId);
}

static void dismiss(const QString& checkInId) {
    edit([&](AppStore& shop) {
        if (const auto checkIn = shop.find<SelfCheckIn>(checkInId)) shop.dismissSelfCheckIn(checkIn);
    });
}

static Element checkInRow(const SelfCheckIn& one, ButtonStyle style) {
    QStringList title{one.name, brandAndModel(one.brand, one.model)},
        detail{fmtTime(one.at), one.phone, one.problem};
    title.removeAll({}), detail.removeAll({});
    const auto make = buttonLook(style, tr("Create the job"), {}).onTap([id = one.id] { makeJob(id); });
    const auto close = iconButton(
        "close", tr("Dismiss"), [id = one.id] { dismiss(id); }, theme::secondary);
    return padded({0, 8, 0, 8},
                  wordsAndButtons({}, {nameLine(title.join(" · ")), aboutLine(detail.join(" · ")).lines(2)},
                                  {make, close}))
        .key(one.id);
}

Element selfCheckInCard() {
    const auto waiting = store->waitingSelfCheckIns();
    if (waiting.empty()) return {};
    return listCard(tr("Checked in at the counter"), pill(QString::number(waiting.size()), theme::warning),
                    each(waiting, [&](const auto& one) {
                        return checkInRow(*one,
                                          waiting.size() == 1 ? ButtonStyle::filled : ButtonStyle::soft);
                    }));
}
