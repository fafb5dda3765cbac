#include "models/job.h"

#include "models/fields.h"

template <class V> void Job::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("formerNumber", formerNumber, writtenWhenSet);
    v("customerId", customerId);
    v("deviceId", deviceId);
    v("technician", technician);
    v("status", status);
    if constexpr (V::reading)
        if (status == JobStatus::testing) status = JobStatus::repairing;
    v("problem", problem);
    v("findings", findings);
    v("repairTitle", repairTitle);
    v("approved", approved);
    v("stockReturned", stockReturned, writtenWhenSet);
    v("readyAt", readyAt, writtenWhenSet);
    v("customerRef", customerRef, writtenWhenSet);
    v("byPost", byPost, writtenWhenSet);
    v("inboundTracking", inboundTracking, writtenWhenSet);
    v("returnAddress", returnAddress, writtenWhenSet);
    v("returnTracking", returnTracking, writtenWhenSet);
    v("shippedAt", shippedAt, writtenWhenSet);
    v("warrantyDays", warrantyDays);
    v("taxRate", taxRate);
    v("pricesIncludeTax", pricesIncludeTax);
    v("accessories", accessories);
    v("condition", condition);
    v("photos", photos);
    v("readings", readings, writtenWhenSet);
    v("boardNotes", boardNotes, writtenWhenSet);
    v("intakeSignature", intakeSignature);
    v("intakeSignedAt", intakeSignedAt);
    v("collectionSignature", collectionSignature);
    v("collectionSignedAt", collectionSignedAt);
    v("quoteSentAt", quoteSentAt);
    v("invoiceNumber", invoiceNumber);
    v("invoiceDate", invoiceDate);
    v("dueDays", dueDays);
    v("payments", payments);
    v("formDays", formDays);
    v("formReplacement", formReplacement);
    v("formReplacementCost", formReplacementCost);
    v("formAncillary", formAncillary);
    v("formValidityDays", formValidityDays);
    if constexpr (V::reading) formValidityDays = std::max(formValidityDays, 30);
    v("formIssuedAt", formIssuedAt);
    v("formPriceMethod", formPriceMethod);
    v("formMaxPrice", formMaxPrice);
    v("formAdditional", formAdditional, writtenWhenSet);
    v("unlockKind", unlockKind);
    v("unlockCode", unlockCode, secretText);
    v("unlockPattern", unlockPattern, secretText);
    v("intakeTerms", intakeTerms);
    v("warrantyOfJobId", warrantyOfJobId);
    v("combinedInvoiceId", combinedInvoiceId);
    v("promisedAt", promisedAt);
    v("pickupAt", pickupAt, writtenWhenSet);
    v("createdAt", createdAt);
    v("updatedAt", updatedAt);
    v("completedAt", completedAt);
    v("scannedAt", scannedAt);
    v("scanProfile", scanProfile);
    v("checks", checks);
    v("steps", steps);
    v("lineItems", lineItems);
    v("declinedLines", declinedLines);
    v("creditNotes", creditNotes, writtenWhenSet);
    v("creditedInvoices", creditedInvoices, writtenWhenSet);
    v("notes", notes);
}
QUELMO_FIELDS(Job)
