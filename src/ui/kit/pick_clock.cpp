#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/view.h"

#include <QRegularExpression>

namespace {

// "9", "930", "9:30" and "9.30" are times of day; "25" isn't.
std::optional<QTime> timeFrom(const QString& typed) {
    static const QRegularExpression parts("^\\s*(\\d{1,2})(?:\\D*(\\d{2}))?\\s*$"),
        digits("^\\s*(\\d{1,2})(\\d{2})\\s*$");
    auto match = digits.match(typed);
    if (!match.hasMatch()) match = parts.match(typed);
    const QTime time(match.hasMatch() ? match.captured(1).toInt() : -1, match.captured(2).toInt());
    return time.isValid() ? std::optional(time) : std::nullopt;
}

// A time to type, or to put together from an hour and a minute.
class Clock : public View {
public:
    Clock(TimeQuestion question, LeaveWith<QTime> leave)
        : question(std::move(question))
        , leave(std::move(leave))
        , typed(this->question.start.toString("HH:mm")) {
        typed.focus(true);
    }

private:
    Element build() override {
        const auto now = timeFrom(typed.text());
        const auto take = [this] {
            if (const auto time = timeFrom(typed.text())) leave(*time);
        };
        return dialogPanel(
            {.title = question.title,
             .body =
                 column({field(tr("Time"), typed)
                             .icon("schedule")
                             .onChange([this](const QString&) { refresh(); })
                             .onSubmit(take),
                         caption(tr("Hour")),
                         numbers(24, 1, now ? now->hour() : -1, [this](int hour) { set(hour, -1); }),
                         caption(tr("Minute")),
                         numbers(60, 5, now ? now->minute() : -1, [this](int minute) { set(-1, minute); })})
                     .gap(10),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                         filledButton(tr("OK"), take).enabled(now.has_value())},
             .width = 6 * 52 + 5 * 6});
    }

    static Element numbers(int end, int step, int chosen, std::function<void(int)> choose) {
        Elements all;
        for (int n = 0; n < end; n += step) {
            const bool on = n == chosen;
            const Look look{.fill = on ? theme::white : theme::field, .border = theme::line, .radius = 10};
            all.push_back(press(text(QString("%1").arg(n, 2, 10, QChar('0')))
                                    .lineHeight(1.2)
                                    .weight(on ? theme::semibold : theme::regular)
                                    .color(on ? theme::black : theme::white)
                                    .align(Qt::AlignHCenter))
                              .look(look)
                              .padding(0, 4)
                              .height(34)
                              .role(Role::radio, on)
                              .onTap([choose, n] { choose(n); }));
        }
        return grid(52, std::move(all)).gap(6);
    }

    void set(int hour, int minute) {
        const QTime now = timeFrom(typed.text()).value_or(QTime(0, 0));
        typed.set(QTime(hour < 0 ? now.hour() : hour, minute < 0 ? now.minute() : minute).toString("HH:mm"));
        refresh();
    }

    const TimeQuestion question;
    const LeaveWith<QTime> leave;
    FieldText typed;
};

} // namespace

Task<std::optional<QTime>> pickTime(TimeQuestion question) {
    return ask<QTime>([question](LeaveWith<QTime> leave) { return view<Clock>(question, leave); });
}
