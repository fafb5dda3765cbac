/*
 * Lets the user add a manual to the shop, either as a file or as a web address, and say which
 * devices it is for. The kind is fixed when the dialog opens and decides which input is shown and
 * how save() ends: a file is uploaded through shopKeeper() and may fail, a link is checked and
 * stored at once by saveLink. Brand and model start from the given device but can be changed, and
 * the choices of scope follow what is typed. Success closes the dialog, while errors keep it open.
 */
#include "ui/bench/add_manual.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"
#include "ui/shared/picking.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

// Decides which of brand and model are saved: model keeps both, brand drops the model, all drops
// both.
enum class Scope { model, brand, all };

FileTypes manualFiles() {
    return {tr("Manual, schematic or boardview"),
            {"pdf", "png", "jpg", "jpeg", "txt", "brd", "bdv", "bvr", "bv", "cad", "asc", "pcb", "fz"}};
}

// service_manual-rev2.pdf: service manual rev2
QString titleFrom(QString fileName) {
    // Only the last suffix goes, and a run of marks becomes one space: board__v1.2.pdf gives
    // "board v1.2".
    static const QRegularExpression extension("\\.[A-Za-z0-9]+$"), marks("[_-]+");
    return fileName.remove(extension).replace(marks, " ");
}

class AddManualDialog : public View {
public:
    AddManualDialog(LeaveWith<bool> leave, const Device& device, ManualKind kind)
        : leave(std::move(leave))
        , isLink(kind == ManualKind::link)
        , brand(device.brand)
        , model(device.model)
        , scope(!device.model.trimmed().isEmpty()   ? Scope::model
                : !device.brand.trimmed().isEmpty() ? Scope::brand
                                                    : Scope::all) {}

private:
    Element build() override {
        // The choices of scope are named after the brand and model, so each keystroke has to
        // rebuild them.
        const auto typed = [this](const QString&) { refresh(); };
        Elements parts{
            isLink ? addressField() : fileRow(),
            field(tr("Title"), title).hint(tr("e.g. Service manual")).onSubmit([this] { start(save()); }),
            pairOf(field(tr("Brand"), brand).onChange(typed), field(tr("Model"), model).onChange(typed),
                   {.from = 360, .secondShare = 2}),
            column({caption(tr("Show it on")), radioRows(scopes(), scope,
                                                         [this](Scope chosen) {
                                                             scope = chosen;
                                                             refresh();
                                                         })})
                .gap(4)};
        if (!error.isEmpty()) parts.push_back(problem(error));
        return dialogPanel({.title = isLink ? tr("Add a manual link") : tr("Add a manual"),
                            .body = column(std::move(parts)).gap(14),
                            .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                                        filledButton(tr("Save"), [this] { start(save()); }).enabled(!saving)},
                            .width = 480});
    }
    Element addressField() {
        return field(tr("Web address"), address).hint("https://").autofocus().onSubmit([this] {
            start(save());
        });
    }
    Element fileRow() {
        const auto name =
            picked ? text(picked->name).lines(2) : text(tr("No file chosen")).color(theme::secondary);
        return row({Text(name).grow(), outlinedButton(tr("Choose file"), [this] { start(choose()); })});
    }
    // Those that can't be told yet aren't offered.
    Choices<Scope> scopes() const {
        Choices<Scope> all;
        if (!model.isBlank())
            all.push_back({Scope::model,
                           tr("Every {device}", {{"device", brandAndModel(brand.text(), model.text())}})});
        if (!brand.isBlank())
            all.push_back({Scope::brand, tr("Every {brand} device", {{"brand", brand.trimmed()}})});
        all.push_back({Scope::all, tr("All devices (a general guide)")});
        return all;
    }

    Task<> choose() {
        auto file = co_await shown(pickFile(manualFiles()));
        // Nothing was picked, so an earlier choice stays as it is.
        if (!file) co_return;
        // Fills in a title only where there is none, so one that was typed survives, but so does
        // the one taken from a file picked before. It has to run before the move below empties
        // file.
        if (title.isBlank()) title.set(titleFrom(file->name));
        picked = std::move(file);
        error.clear();
        refresh();
    }

    Task<> save() {
        // Enter in a text field also leads here, so the button's state alone wouldn't prevent a
        // second upload.
        if (saving) co_return;
        error.clear();
        refresh();
        // An empty string stands for "not limited to one". For a brand-wide manual the model is
        // dropped even if it is still in its field.
        const QString forBrand = scope == Scope::all ? QString() : brand.trimmed();
        const QString forModel = scope == Scope::model ? model.trimmed() : QString();
        if (isLink) co_return saveLink(forBrand, forModel);
        if (!picked) {
            error = tr("Choose a file first.");
            co_return;
        }
        // Set only after the checks, so that none of the early returns can leave it on.
        saving = true;
        try {
            // Taken from the last dot and in lower case, so Board.BRD gives brd. A name without a
            // dot counts as pdf.
            const QString extension =
                picked->name.contains(u'.') ? picked->name.section(u'.', -1).toLower() : QString("pdf");
            const QString name = title.isBlank() ? picked->name : title.trimmed();
            co_await shown(shopKeeper().addManualFile(picked->bytes, extension, forBrand, forModel, name));
            co_return leave(true);
        } catch (const std::exception&) {
            error = friendlyError(std::current_exception());
        }
        // Reached only after a failure, to allow another try; on success the dialog has already
        // been left.
        saving = false;
        refresh();
    }
    void saveLink(const QString& forBrand, const QString& forModel) {
        // Strict mode doesn't repair malformed text but gives an invalid URL, whose empty scheme
        // fails the check below. So does an address typed without its scheme.
        const QUrl url(address.trimmed(), QUrl::StrictMode);
        if ((url.scheme() != "http" && url.scheme() != "https") || url.host().isEmpty()) {
            error = tr("Enter a web address starting with https://");
            return;
        }
        // Without a title, the link is named after its host.
        const QString name = title.isBlank() ? url.host() : title.trimmed();
        // The address is stored as typed apart from outer blanks, not in the form that QUrl made
        // of it.
        edit([&](AppStore& shop) { shop.addManualLink(address.trimmed(), forBrand, forModel, name); });
        leave(true);
    }

    const LeaveWith<bool> leave;
    const bool isLink;
    FieldText title, address, brand, model;
    Scope scope;
    std::optional<PickedFile> picked;
    QString error;
    bool saving = false;
};

} // namespace

Task<> showAddManual(QString deviceId, ManualKind kind) {
    const Ref<Device> device = store->device(deviceId);
    // A copy, so that the dialog doesn't depend on the stored record. An id that isn't found gives
    // a default Device, and the dialog then opens with what that holds.
    const Device known = device ? *device : Device();
    co_await ask<bool>(
        [known, kind](const LeaveWith<bool>& leave) { return view<AddManualDialog>(leave, known, kind); });
}
