#include "data/device_catalog.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/checkin/check_in_page.h"
#include "ui/kit/messages.h"
#include "ui/shared/signature.h"

// --- What is missing ---

void CheckInPage::say(const QString& whatIsMissing) {
    error = whatIsMissing;
    refresh();
}

bool CheckInPage::isComplete() {
    const bool hasCustomer = !form->customerId.isEmpty();
    if (!hasCustomer && (!form->newCustomer || form->name.isEmpty())) {
        say(form->newCustomer ? tr("Type the customer's name") : tr("Choose or add a customer"));
        form->newCustomer ? form.focus(&CheckInDraft::name) : search.focus();
        scroller.to(0, true);
        return false;
    }
    const bool unnamed = form->newDevice && form->brand.isEmpty() && form->model.isEmpty();
    if (!unnamed && (form->newDevice || !form->deviceId.isEmpty())) return true;
    say(unnamed ? tr("Type the device brand or model") : tr("Choose the device"));
    if (unnamed) form.focus(&CheckInDraft::model);
    scroller.reveal("checkin-device");
    return false;
}

// --- Finishing ---

static QString statement() {
    QStringList lines{
        tr("I confirm the device details, condition and accessories and accept the repair terms.")};
    for (const QString& term : store->settings.intakeTerms) lines << "• " + term;
    return lines.join('\n');
}

// The job stands already: what fails here is added on its page.
static Task<bool> storePictures(QString jobId, QList<Photo> photos, std::optional<QByteArray> signature) {
    const auto job = [jobId] {
        const Ref<Job> stored = store->job(jobId);
        if (!stored) throw std::runtime_error("the job was removed meanwhile");
        return stored;
    };
    try {
        for (const Photo& photo : photos) co_await shopKeeper().addPhoto(job(), photo.bytes, photo.extension);
        if (signature) co_await shopKeeper().setSignature(job(), *signature, false);
        co_return true;
    } catch (const std::exception&) {
        friendlyError(std::current_exception());
    }
    co_return false;
}

Task<> CheckInPage::finish(bool withSignature) {
    if (busy || !isComplete()) co_return;
    std::optional<QByteArray> signature;
    if (withSignature) {
        signature = co_await shown(captureSignature({tr("Customer signature"), statement()}));
        // Another computer may have removed the customer meanwhile.
        if (!signature || !isComplete()) co_return;
    }
    busy = true;
    refresh();
    QString problem;
    try {
        const NewJob made{createJob(withSignature), form->print};
        endDraft();
        const bool stored = co_await shown(storePictures(made.id, photos, signature));
        leave(made);
        if (!stored)
            snack(
                tr("The job is saved, but the photos or the signature could not be stored. Add them again on "
                   "the job."));
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (problem.isEmpty()) co_return;
    busy = false;
    refresh();
    snack(tr("Could not save the check-in.") + ' ' + problem);
}

static QString listed(QStringList parts, const QString& more) {
    parts << more;
    parts.removeAll(QString());
    return parts.join(", ");
}

QString CheckInPage::createJob(bool isSigned) {
    return edit([&](AppStore& shop) {
        const QString customer = form->customerId.isEmpty() ? addCustomer(shop) : form->customerId;
        const QString device = form->newDevice ? addDevice(shop, customer) : form->deviceId;
        const Ref<Job> made = shop.createJob(customer, device, form->problem, form->technician);
        Job& job = shop.change(made);
        job.accessories = listed(form->accessories, form->moreAccessories);
        job.condition = listed(form->condition, form->moreCondition);
        job.unlockKind = form->unlockKind;
        if (form->unlockKind == UnlockKind::code) job.unlockCode = typedPasscode.text();
        if (form->unlockKind == UnlockKind::pattern) job.unlockPattern = form->pattern;
        if (isSigned) job.intakeTerms = shop.settings.intakeTerms;
        if (form->byPost) {
            const QString address =
                form->returnAddress.isEmpty() ? shop.customer(customer)->address : form->returnAddress;
            shop.markByPost(made, address, form->tracking);
        }
        return made->id;
    });
}

QString CheckInPage::addCustomer(AppStore& shop) const {
    Customer customer;
    customer.kind = form->kind;
    customer.name = form->name;
    customer.phone = form->phone;
    customer.email = form->email;
    return shop.upsertCustomer(customer)->id;
}

QString CheckInPage::addDevice(AppStore& shop, const QString& customerId) const {
    Device device;
    device.customerId = customerId;
    device.type = form->type;
    device.brand = form->brand;
    device.model = form->model;
    device.serial = form->serial;
    device.assetTag = form->assetTag;
    device.os = form->os;
    if (form->os != DeviceOs::none) device.osVersion = form->osVersion;
    DeviceCatalog::nameAsKnown(device);
    return shop.upsertDevice(device)->id;
}
