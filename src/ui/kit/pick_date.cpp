#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/menu.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/view.h"
#include "util/time.h"

#include <QLocale>

namespace {

constexpr int cell = 44;

// A month at a time. The arrows walk through the days, Page Up and Page Down through the months.
class Calendar : public View {
public:
    Calendar(DateQuestion question, LeaveWith<QDate> leave)
        : question(std::move(question))
        , leave(std::move(leave)) {
        const QDate start = this->question.start.isValid() ? this->question.start : today;
        day = std::clamp(start, this->question.first, this->question.last);
        focus.take();
    }

private:
    Element build() override {
        const auto take = [this] { leave(day); };
        const auto dialog = dialogPanel(
            {.title = question.title,
             .body = column({monthLine(), weekdays(), days()}).gap(4),
             .actions = {textButton(tr("Cancel"), [this] { leave(); }), filledButton(tr("OK"), take)},
             .width = 7 * cell});
        const auto here = [this] { return focus.isHere(); };
        return withKeys({{Qt::Key_Left, [this] { go(day.addDays(-1)); }, here},
                         {Qt::Key_Right, [this] { go(day.addDays(1)); }, here},
                         {Qt::Key_Up, [this] { go(day.addDays(-7)); }, here},
                         {Qt::Key_Down, [this] { go(day.addDays(7)); }, here},
                         {Qt::Key_PageUp, [this] { go(day.addMonths(-1)); }},
                         {Qt::Key_PageDown, [this] { go(day.addMonths(1)); }}},
                        dialog);
    }

    Element monthLine() {
        const QDate month(day.year(), day.month(), 1);
        const QString name = language.standaloneMonthName(day.month());
        return row({press(row({text(name.left(1).toUpper() + name.mid(1) + " " + QString::number(day.year()))
                                   .weight(theme::semibold),
                               icon("arrow_drop_down", 20, theme::secondary)})
                              .gap(4))
                        .look({.radius = 8})
                        .padding(10, 6)
                        .label(tr("Year"))
                        .role(Role::picker)
                        .onTap([this] { chooseYear(); }),
                    fill(),
                    iconButton("chevron_left", tr("Previous month"), [this] { go(day.addMonths(-1)); })
                        .enabled(month > question.first),
                    iconButton("chevron_right", tr("Next month"), [this] { go(day.addMonths(1)); })
                        .enabled(month.addMonths(1) <= question.last)})
            .gap(0);
    }

    Element weekdays() {
        Elements names;
        for (int i = 0; i < 7; ++i)
            names.push_back(
                text(language.standaloneDayName((firstWeekday - 1 + i) % 7 + 1, QLocale::ShortFormat).left(2))
                    .font(12, theme::medium)
                    .color(theme::secondary)
                    .align(Qt::AlignHCenter)
                    .width(cell));
        return row(std::move(names)).gap(0).height(28);
    }

    // Always six weeks, so that nothing moves from month to month.
    Element days() {
        const QDate month(day.year(), day.month(), 1);
        const QDate from = month.addDays(-((month.dayOfWeek() - firstWeekday + 7) % 7));
        Elements weeks;
        for (int week = 0; week < 6; ++week) {
            Elements all;
            for (int i = 0; i < 7; ++i) all.push_back(dayCell(from.addDays(7 * week + i)));
            weeks.push_back(row(std::move(all)).gap(0));
        }
        return column(std::move(weeks));
    }

    Element dayCell(QDate date) {
        if (date.month() != day.month()) return space(cell);
        const bool chosen = date == day;
        const Look look{.fill = chosen ? theme::white : 0,
                        .border = !chosen && date == today ? theme::secondary : 0,
                        .radius = cell / 2.0};
        Press press = ::press(text(QString::number(date.day()))
                                  .lineHeight(1.2)
                                  .weight(chosen ? theme::semibold : theme::regular)
                                  .color(chosen ? theme::black : theme::white)
                                  .align(Qt::AlignHCenter))
                          .look(look)
                          .padding(0, 8)
                          .size(cell, cell)
                          .role(Role::radio, chosen)
                          .label(language.toString(date, QLocale::LongFormat))
                          .focusable(chosen)
                          .enabled(date >= question.first && date <= question.last)
                          .onTap([this, date] { go(date); })
                          .onDoubleTap([this, date] { leave(date); });
        if (chosen) press.focus(focus).onTap([this] { leave(day); });
        return press;
    }

    void go(QDate date) {
        day = std::clamp(date, question.first, question.last);
        refresh();
        focus.take();
    }
    void chooseYear() {
        MenuItems years;
        for (int year = question.first.year(); year <= question.last.year(); ++year)
            years.push_back(MenuItem(QString::number(year), [this, year] {
                                go(day.addYears(year - day.year()));
                            }).chosen(year == day.year()));
        showMenu(std::move(years));
    }

    const DateQuestion question;
    const LeaveWith<QDate> leave;
    const QDate today = Time::now().date();
    const QLocale language = QLocale(L10n::language());
    const int firstWeekday = QLocale::system().firstDayOfWeek();
    QDate day;
    Focus focus;
};

} // namespace

Task<std::optional<QDate>> pickDate(DateQuestion question) {
    return ask<QDate>([question](LeaveWith<QDate> leave) { return view<Calendar>(question, leave); });
}
