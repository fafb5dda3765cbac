/*
 * Checks how records become JSON and come back: the exact text written, what a missing or odd
 * value turns into, and where reading refuses. Small helpers put one value into a record and
 * return the field that was read, so a case is just its JSON and its result. The last test is
 * about BigJson, which finds the records under a key of one large text.
 */
#include "models/appointment.h"
#include "models/big_json.h"
#include "models/customer.h"
#include "models/gift_card.h"
#include "models/job.h"
#include "models/manual_entry.h"
#include "models/purchase.h"
#include "models/purchase_order.h"
#include "models/sale.h"
#include "models/settings.h"
#include "models/staff_profile.h"

#include <gtest/gtest.h>

namespace {

// Compares texts, not values, so the JSON given must have the key order and number forms of the
// writer, without spaces.
template <Record T> void expectSameBytes(const std::string& text) {
    EXPECT_EQ(writeRecord(readRecord<T>(text)), text);
}

// json goes in as it is, so a case brings its own quotes and can even add another key after its
// value.
double amountOf(const std::string& json) {
    return readRecord<LineItem>(R"({"unitPrice":)" + json + "}").unitPrice;
}
int daysOf(const std::string& json) { return readRecord<Job>(R"({"dueDays":)" + json + "}").dueDays; }
QString textOf(const std::string& json) { return readRecord<Job>(R"({"problem":)" + json + "}").problem; }

} // namespace

TEST(Fields, RecordsComeBackByteForByte) {
    expectSameBytes<LineItem>(
        R"({"description":"Skærm \"X\"\\\n\u001f 😀/","qty":2.0,"unitPrice":0.1,"isPart":false,"itemId":"a","unitCost":1e-7,"serial":"S"})");
    // Times are written with three digits of the second, or with six when there are microseconds:
    // .000 beside .123456.
    expectSameBytes<Sale>(
        R"({"id":"s","number":"R-1","at":"2024-05-01T13:45:01.123456","lines":[],"method":"Cash","customerId":null,"seller":"","taxRate":25.0,"pricesIncludeTax":false,"tendered":null,"rounding":-0.25,"voidedAt":null,"voidReason":"","creditNotes":[{"id":"c","number":"CN-1","date":"2024-05-02T00:00:00.000","by":"","originalNumber":"R-1","originalDate":null,"lines":[{"description":"","qty":1.0,"unitPrice":5.5,"isPart":true,"source":0,"restock":true}],"taxRate":25.0,"pricesIncludeTax":false,"reason":"","settlement":"refund","refundMethod":"Cash","refundAmount":5.5}]})");
    // Z comes before A in scanProfile, so the keys have to keep their order and must not be
    // sorted.
    expectSameBytes<Job>(
        R"({"id":"j","number":"1","customerId":"c","deviceId":"d","technician":"","status":"ready","problem":"","findings":"","repairTitle":"","approved":false,"readyAt":"2024-05-01T13:45:01.123","customerRef":"PO 7","byPost":true,"warrantyDays":90,"taxRate":null,"pricesIncludeTax":null,"accessories":"","condition":"","photos":[],"readings":[{"id":"","net":"VCC","part":"U2","pin":"5","kind":"diode","value":"0.512","expected":"","note":"","by":"","at":"2024-05-01T13:45:01.000"}],"intakeSignature":null,"intakeSignedAt":null,"collectionSignature":null,"collectionSignedAt":null,"quoteSentAt":null,"invoiceNumber":null,"invoiceDate":null,"dueDays":14,"payments":[],"formDays":null,"formReplacement":false,"formReplacementCost":0.0,"formAncillary":"","formValidityDays":30,"formIssuedAt":null,"formPriceMethod":"","formMaxPrice":null,"unlockKind":"code","unlockCode":"1234","unlockPattern":"","intakeTerms":["a"],"warrantyOfJobId":null,"combinedInvoiceId":null,"promisedAt":null,"createdAt":"2024-05-01T13:45:01.000","updatedAt":"2024-05-01T13:45:01.000","completedAt":null,"scannedAt":null,"scanProfile":{"Z":"1","A":"2"},"checks":[],"steps":[{"label":"Open","done":true}],"lineItems":[],"declinedLines":[],"notes":[]})");
}

TEST(Fields, WhatIsMissingOrUnreadableTakesTheDefault) {
    const Job job = readRecord<Job>("{}");
    EXPECT_EQ(job.status, JobStatus::intake);
    EXPECT_EQ(job.warrantyDays, 90);
    EXPECT_EQ(job.formValidityDays, 30);
    EXPECT_FALSE(job.taxRate || job.pricesIncludeTax || job.formDays);
    // A job without an id and one with an empty id must not end up with the same id.
    EXPECT_NE(job.id, readRecord<Job>(R"({"id":""})").id);

    // Values of the wrong type. A taxRate that cannot be read becomes 0.0, while a missing one
    // stays empty. A quoted "true" is not taken for true. The entries of intakeTerms all become
    // texts, so null gives "null".
    const Job odd = readRecord<Job>(
        R"({"status":"testing","taxRate":"abc","pricesIncludeTax":"true","intakeTerms":["a",5,null],"formValidityDays":14,"approved":"true","notes":[1,{"internal":0}],"scanProfile":{"Battery":87}})");
    // "testing" is read as repairing and does not fall back to intake, the status of an empty job.
    EXPECT_EQ(odd.status, JobStatus::repairing);
    EXPECT_EQ(odd.taxRate, 0.0);
    EXPECT_FALSE(odd.pricesIncludeTax || odd.approved);
    EXPECT_EQ(odd.intakeTerms, (QStringList{"a", "5", "null"}));
    // A stored 14 is read as 30, the same as when the key is missing.
    EXPECT_EQ(odd.formValidityDays, 30);
    // The note that is just the number 1 is dropped. In the other one 0 is no boolean, so internal
    // is true and not false.
    ASSERT_EQ(odd.notes.size(), 1);
    EXPECT_TRUE(odd.notes[0].internal);
    EXPECT_EQ(odd.scanProfile.value(u"Battery"), "87");

    // Reading and creating have different defaults: a purchase read without a category is other, a
    // new one is stock. Gift cards do the same with the balance: 0 when the key is missing, but 50
    // for a new card with an amount of 50.
    EXPECT_EQ(readRecord<Purchase>("{}").category, ExpenseCategory::other);
    EXPECT_EQ(Purchase{}.category, ExpenseCategory::stock);
    const GiftCard card = readRecord<GiftCard>(R"({"amount":50,"issuedAt":"2024-01-01"})");
    EXPECT_EQ(card.balance, 0);
    // Expires three years after the day it was issued.
    EXPECT_EQ(card.expires, Time::local(2027, 1, 1));
    EXPECT_EQ((GiftCard{.amount = 50}.balance), 50);
}

TEST(Fields, ValuesAreReadWithPatience) {
    const struct {
        const char* json;
        double amount;
        int days; // 14 when it is no whole number
    } cases[]{{"3", 3, 3},           {"-2.9", -2.9, -2},    {R"(" 7 ")", 7, 7}, {R"("12.50")", 12.5, 14},
              {R"("12,50")", 0, 14}, {"null", 0, 14},       {"true", 0, 14},    {"1e999", 0, 14},
              {"-1e999", 0, 14},     {R"("1e999")", 0, 14}, {R"("nan")", 0, 14}};
    // For days a JSON number loses its fraction, so -2.9 gives -2, but a quoted text must be a
    // whole number: "12.50" is 12.5 as an amount and leaves the days at 14. Spaces around a quoted
    // number do not matter. A decimal comma, nan and numbers too large for a double count as
    // unreadable.
    for (const auto& c : cases) {
        EXPECT_EQ(amountOf(c.json), c.amount) << c.json;
        EXPECT_EQ(daysOf(c.json), c.days) << c.json;
    }
    EXPECT_EQ(amountOf("123456789012345678901234567890"), 123456789012345678901234567890.0);
    // A number in a text field is written out again from its value, so 4.50 loses its last zero,
    // but 12.0 keeps the one that marks it as a fraction.
    EXPECT_EQ(textOf("4.50"), "4.5");
    EXPECT_EQ(textOf("12.0"), "12.0");
    EXPECT_EQ(textOf(R"("cut \ud83d here")"), QString("cut %1 here").arg(QChar(0xFFFD)));
    EXPECT_EQ(textOf(R"("whole \ud83d\ude00", "unitPrice":1e999)"), "whole 😀");
}

TEST(Fields, NothingInfiniteGetsIntoAFile) {
    const double infinity = std::numeric_limits<double>::infinity();
    // JSON has no way to write infinity or NaN, so both go out as 0.0 and the file can still be
    // read.
    const std::string text = writeRecord(LineItem{.qty = infinity, .unitPrice = std::nan("")});
    EXPECT_NE(text.find(R"("qty":0.0,"unitPrice":0.0)"), std::string::npos) << text;
}

TEST(Fields, ATimeInAnotherZoneIsTheSameInstantHere) {
    const auto at = [](const char* iso) {
        return readRecord<NoteEntry>(std::string(R"({"at":")") + iso + "\"}").at;
    };
    EXPECT_EQ(at("2024-05-01T12:00:00Z").micros(), 1'714'564'800'000'000);
    // 14:00 at +02:00 is 12:00 UTC, the same instant as above. A date alone, as in the next case,
    // means midnight in local time.
    EXPECT_EQ(at("2024-05-01T14:00:00+02:00").micros(), 1'714'564'800'000'000);
    EXPECT_EQ(at("2024-05-01"), Time::local(2024, 5, 1));
}

TEST(Fields, StrictFieldsRefuseAnotherType) {
    // A quoted number is refused here, though dueDays accepts one. The rule also holds for records
    // inside a list, as with the qty of an order's line.
    EXPECT_THROW(readRecord<Appointment>(R"({"minutes":"45"})"), UnreadableData);
    EXPECT_THROW(readRecord<PurchaseOrder>(R"({"lines":[{"qty":"2"}]})"), UnreadableData);
    EXPECT_THROW(readRecord<ManualEntry>(R"({"file":7})"), UnreadableData);
    EXPECT_THROW(readRecord<Job>(R"({"readings":[{"id":17}]})"), UnreadableData);
    // Strictness is about the type: 45.9 is a number and is cut to 45, and null is let through and
    // gives 30.
    EXPECT_EQ(readRecord<Appointment>(R"({"minutes":45.9})").minutes, 45);
    EXPECT_EQ(readRecord<Appointment>(R"({"minutes":null})").minutes, 30);
    EXPECT_EQ(readRecord<ManualEntry>(R"({"id":""})").id, "");
}

TEST(Fields, SecretsCanStayOut) {
    // Both code and pattern are set, so a reader of the shared text would find either one if it
    // slipped through. The kind stays, which still tells how the device is locked.
    const Job job{.unlockKind = UnlockKind::code, .unlockCode = "1234", .unlockPattern = "1-5-9"};
    const Job shared = readRecord<Job>(writeRecord(job, {.secrets = false}));
    EXPECT_EQ(shared.unlockKind, UnlockKind::code);
    EXPECT_FALSE(shared.hasUnlockSecret());
}

TEST(Fields, OlderKeysAndRightsAreUnderstood) {
    EXPECT_EQ(readRecord<Customer>(R"({"cvr":"123"})").registrationNo, "123");
    // The older key cvr counts only when registrationNo is missing; an empty registrationNo is
    // present and wins.
    EXPECT_EQ(readRecord<Customer>(R"({"registrationNo":"","cvr":"123"})").registrationNo, "");
    using enum Permission;
    // Rights stored without permsVersion gain some: counter and refunds come back with invoices
    // and discounts as well. The unknown "fly" is dropped.
    EXPECT_EQ(readRecord<StaffProfile>(R"({"permissions":["counter","refunds","fly"]})").permissions,
              (QList{counter, refunds, invoices, discounts}));
    // A text where the list should be gives no rights at all, not even the one it names.
    EXPECT_EQ(readRecord<StaffProfile>(R"({"permissions":"counter","permsVersion":2})").permissions.size(),
              0);
}

TEST(BigJson, FindsTheRecordsOfAShop) {
    // Brackets and quotes in texts at every place of the blocks that are looked at together.
    std::string text = R"({ "settings":{"staff":{"a":{}}}, "lines":[ 1, [{"description":"no"}])";
    const int count = 1000;
    // i % 67 shifts where the quotes and brackets fall. Each pair of backslashes in the JSON is
    // one in the value: for i = 3 six are written and three are read. The quote after them is
    // escaped, so }]{[ belongs to the text, and the objects inside "more" must not be taken for
    // lines.
    for (int i = 0; i < count; ++i)
        text += R"(, {"description":")" + std::string(i % 67, '\\') + std::string(i % 67, '\\') +
                R"(\"}]{[","qty":)" + std::to_string(i) + R"(,"more":[{"a":{}}]})";
    text += R"(],"customers":[{"name":"Bo"}],"none":{}})";

    const BigJson json(text);
    const auto lines = json.records<LineItem>("lines");
    // The 1 and the inner array at the start of the list are no objects and are passed over, so
    // exactly count records remain, in the order of the text.
    ASSERT_EQ(lines.size(), size_t(count));
    for (int i = 0; i < count; ++i) {
        ASSERT_EQ(lines[i]->qty, i);
        ASSERT_EQ(lines[i]->description, QString(i % 67, '\\') + "\"}]{[");
    }
    EXPECT_EQ(json.records<Customer>("customers").at(0)->name, "Bo");
    // "none" holds an object and no list, which gives no records and no error.
    EXPECT_TRUE(json.records<Customer>("none").empty());
    EXPECT_TRUE(json["settings"]["staff"]["a"].isObject());

    // These fail in the constructor already, through a missing end or a missing comma. In the case
    // after the loop the brackets match but a value is missing inside a record, and it is enough
    // that one of the two calls throws.
    for (const char* broken :
         {"", "[", R"({"lines":[{"a":1}})", R"({"lines":[{"a":1])", R"({"lines":[{} {}]})"})
        EXPECT_THROW(BigJson{broken}, UnreadableData) << broken;
    EXPECT_THROW(BigJson(R"({"lines":[{"qty":}]})").records<LineItem>("lines"), UnreadableData);
}
