#include "ui/shop/country_picker.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

#include <QLocale>

namespace {

std::vector<const CountryPreset*> countriesMatching(const QString& search) {
    const QString wanted = search.trimmed().toLower();
    std::vector<const CountryPreset*> found;
    for (const CountryPreset& one : countryPresets())
        if (tr(one.country).toLower().contains(wanted) || one.country.toLower().contains(wanted) ||
            one.code.toLower() == wanted || one.currency.toLower().contains(wanted))
            found.push_back(&one);
    std::ranges::sort(
        found, [](const QString& a, const QString& b) { return QString::localeAwareCompare(a, b) < 0; },
        [](auto* one) { return tr(one->country); });
    return found;
}

class CountryDialog : public View {
public:
    CountryDialog(LeaveWith<const CountryPreset*> leave, QString current)
        : leave(std::move(leave))
        , current(std::move(current)) {}

private:
    Element build() override {
        const auto found = countriesMatching(search.text());
        const auto chooseOnly = [this, found] {
            if (found.size() == 1) leave(found.front());
        };
        const auto input = field({}, search)
                               .hint(tr("Search country or currency"))
                               .icon("search")
                               .autofocus()
                               .onChange([this](const QString&) { refresh(); })
                               .onSubmit(chooseOnly);
        return dialogPanel({
            .title = tr("Country or region"),
            .body = column({input, found.empty() ? notListed() : rows(found)}).gap(12),
            .actions = {textButton(tr("Cancel"), [this] { leave(); })},
            .width = 440,
            .listHeight = 454,
        });
    }
    Element rows(const std::vector<const CountryPreset*>& found) {
        return scroll(column(each(found, [this](auto* one) { return countryRow(*one); })).gap(2)).lined();
    }
    Element countryRow(const CountryPreset& one) {
        const bool chosen = one.code == current;
        const QString rate = QString::number(one.taxRate, 'g', QLocale::FloatingPointShortest);
        return listRow({.leading = countryBadge(one.code),
                        .title = tr(one.country),
                        .subtitle = one.currency + " · " + one.taxLabel() + " " + rate + "%",
                        .trailing = when(chosen, icon("check", 20, theme::lavender))})
            .oneStop()
            .key(one.code)
            .role(Role::listItem, chosen)
            .onTap([this, &one] { leave(&one); });
    }
    static Element notListed() {
        return centered(
                   text(tr("Not listed? Pick the closest country and adjust currency and tax in Settings."))
                       .color(theme::secondary)
                       .align(Qt::AlignHCenter))
            .grow();
    }
    const LeaveWith<const CountryPreset*> leave;
    const QString current;
    FieldText search;
};

} // namespace

Task<const CountryPreset*> pickCountry(QString current) {
    const auto dialog = [current](LeaveWith<const CountryPreset*> leave) {
        return view<CountryDialog>(leave, current);
    };
    const auto chosen = co_await ask<const CountryPreset*>(dialog);
    co_return chosen.value_or(nullptr);
}

Element countryBadge(const QString& code) {
    return box(centered(text(code.isEmpty() ? QStringLiteral("–") : code)
                            .font(11, theme::bold, 0.5)
                            .lineHeight(1.1)
                            .color(theme::lavender)))
        .look({.fill = theme::at(0.16, theme::indigo), .radius = 6})
        .size(34, 24);
}

Element countryBox(const CountryBox& shown, Action choose) {
    const bool wrong = !shown.error.isEmpty(), empty = shown.code.isEmpty() && shown.country.isEmpty();
    const Look look{.fill = theme::field, .border = wrong ? theme::error : theme::line, .radius = 12};
    Look hovered = look;
    if (!wrong) hovered.border = theme::at(0.3, theme::white);
    Elements inside;
    if (!shown.code.isEmpty() || shown.placeholder.isEmpty()) inside.push_back(countryBadge(shown.code));
    inside.push_back(text(empty ? shown.placeholder : shown.country)
                         .color(empty ? theme::at(0.5, theme::white) : theme::white)
                         .cut()
                         .grow());
    inside.push_back(icon("expand_more", 20, theme::secondary));
    const auto frame = press(row(std::move(inside)).gap(10))
                           .looks(look, hovered)
                           .padding({14, 0, 10, 0})
                           .height(48)
                           .frameLabel(tr("Country or region"))
                           .role(Role::picker)
                           .name("country")
                           .focus(shown.focus)
                           .onTap(std::move(choose));
    auto below = wrong ? problem(shown.error) : text(shown.help).color(theme::secondary);
    return column({frame, padded({14, 5, 14, 0}, below.font(12).lineHeight(1.3))});
}
