#include "ui/job/line_dialog.h"
#include "data/store.h"
#include "ui/kit/dialog.h"
#include "ui/kit/page_parts.h"
#include "ui/shared/form.h"
#include "ui/shop/record_dialog.h"

namespace {

// As it is typed: what was left empty isn't shown as 0.
struct TypedLine {
    bool isPart = true;
    QString description, serial;
    std::optional<double> qty = 1, unitPrice, unitCost;

    static TypedLine of(const LineItem& line) {
        return {.isPart = line.isPart,
                .description = line.description,
                .serial = line.serial,
                .qty = line.qty,
                .unitPrice = line.unitPrice,
                .unitCost = line.unitCost > 0 ? std::optional(line.unitCost) : std::nullopt};
    }
    void saveTo(LineItem& line) const {
        line.isPart = isPart;
        line.description = description;
        line.qty = qty.value_or(0) > 0 ? *qty : 1;
        line.unitPrice = unitPrice.value_or(0);
        line.unitCost = isPart ? unitCost.value_or(0) : 0;
        line.serial = isPart ? serial : QString();
    }
};

class LineDialog : public View {
public:
    LineDialog(LeaveWith<LineItem> leave, LineQuestion question)
        : leave(std::move(leave))
        , question(std::move(question)) {
        form.submit = [this] { save(); };
    }

private:
    Element build() override {
        const Choices<bool> kinds{{true, tr("Part"), "memory"}, {false, tr("Labour"), "handyman"}};
        Elements fields{segments(kinds, form->isPart, form.setter(&TypedLine::isPart), SegmentStyle::texts),
                        form.needed(tr("Description"), &TypedLine::description).autofocus(),
                        pairOf(form.input(form->isPart ? tr("Quantity") : tr("Hours"), &TypedLine::qty),
                               form.input(priceLabel(), &TypedLine::unitPrice),
                               {.from = 360, .below = 14, .secondShare = 2})};
        if (form->isPart) {
            const Params tax{{"tax", store->settings.taxLabel()}};
            if (store->can(Permission::reports))
                fields.push_back(
                    form.input(tr("Unit cost (internal, optional)"), &TypedLine::unitCost)
                        .help(tr("What you paid, excl. {tax}. Shows your margin; never printed.", tax)));
            fields.push_back(form.input(tr("Part serial number (optional)"), &TypedLine::serial)
                                 .help(tr("Printed on the invoice. Helps with warranty claims and returns to "
                                          "the supplier.")));
        }
        return dialogPanel({.title = question.line ? tr("Edit line") : tr("Add part or labour"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = cancelAndSave([this] { leave(); }, [this] { save(); })});
    }

    QString priceLabel() const {
        const Params what{{"tax", store->settings.taxLabel()}, {"currency", store->settings.currency}};
        return question.withTax ? tr("Unit price incl. {tax} ({currency})", what)
                                : tr("Unit price excl. {tax} ({currency})", what);
    }

    void save() {
        if (!form.check()) return;
        LineItem line = question.line.value_or(LineItem());
        form->saveTo(line);
        leave(line);
    }

    const LeaveWith<LineItem> leave;
    const LineQuestion question;
    Form<TypedLine> form{question.line ? TypedLine::of(*question.line) : TypedLine(), [this] { refresh(); }};
};

} // namespace

Task<std::optional<LineItem>> showLineDialog(LineQuestion question) {
    const auto content = [question](const LeaveWith<LineItem>& leave) {
        return view<LineDialog>(leave, question);
    };
    co_return co_await ask<LineItem>(content);
}
