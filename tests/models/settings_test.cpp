#include "models/settings.h"

#include "models/customer.h"
#include "models/fields.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

AppSettings read(std::string_view json) { return readRecord<AppSettings>(json); }

TEST(Settings, ReadAndWrittenAgainGiveTheSameText) {
    AppSettings shop;
    shop.applyPreset(*presetFor("DK"));
    shop.businessName = "Fix \"it\"";
    shop.startWithComputer = false;
    shop.autoBackup = AutoBackup::weekly;
    shop.lastBackupAt = Time::local(2026, 3, 5, 17, 30);
    shop.smsAuto = {"ready", "quote"};
    shop.demoIds = {"b", "a"};
    shop.checkInDraft.json = R"({"z":1,"a":[2.5,12.0,{"deep":null}]})";
    shop.messageTemplates["ready"] = "Come and get it";
    shop.staff["Anna"].pinHash = "hash";
    shop.reportViews = {{"Mine", "month", "revenue", "year"}};
    const std::string text = writeRecord(shop);
    EXPECT_EQ(writeRecord(read(text)), text);
    EXPECT_NE(text.find(R"("checkInDraft":{"z":1,"a":[2.5,12.0,{"deep":null}]},"startWithComputer":false)"),
              std::string::npos);
    EXPECT_NE(text.find(R"("smsAuto":["quote","ready"])"), std::string::npos);
}

TEST(Settings, KeysKeepTheirOrder) {
    QStringList keys;
    const auto json = nlohmann::ordered_json::parse(writeRecord(AppSettings()));
    for (const auto& [key, value] : json.items()) keys += QString::fromStdString(key);
    EXPECT_EQ(
        keys.join(' '),
        "businessName logoFile logoAspect registrationNo address city phone email website countryCode "
        "countryName currency currencySymbol currencyDecimals symbolBefore numberStyle dateStyle clock24 "
        "taxName taxRate pricesIncludeTax registrationLabel jobPrefix defaultWarrantyDays technicians "
        "defaultTechnician nextJobNumber setupDone invoicePrefix nextInvoiceNumber paymentTermsDays "
        "quoteValidDays paymentInfo paymentMethods labelSize iban bic mobilePayName mobilePayNumber "
        "paymentLink receiptPrefix nextReceiptNumber creditNoteSeries creditNotePrefix "
        "nextCreditNoteNumber creditMethod loyaltyEvery pointValue nextOrderNumber receiptFormat "
        "cashMethod cashFloat cashRounding messageTemplates intakeTerms language documentLanguage "
        "reportTerms minMarginPercent depositAbove depositPercent calloutFee returnShippingFee "
        "diagnosisFee mileageRate miles staffLock timeClock staff aiKey smtpHost smtpPort smtpUser "
        "smtpPassword smtpFrom displayToken smsProvider smsKey smsAccount smsSender smsAuto aiModel "
        "reportViews");
}

TEST(Settings, SecretsStayOutOfExports) {
    AppSettings shop;
    shop.aiKey = shop.smtpPassword = shop.smsKey = "secret";
    shop.displayToken = "token";
    const std::string text = writeRecord(shop, {.secrets = false});
    EXPECT_EQ(text.find("secret"), std::string::npos);
    EXPECT_NE(text.find("token"), std::string::npos);
}

TEST(Settings, FilesFromBeforeCountriesAreUnderstood) {
    const AppSettings danish = read(R"({"currency":"DKK","cvr":"12","vatRate":20,"clock24":false})");
    EXPECT_EQ(danish.countryCode, "DK");
    EXPECT_EQ(danish.currencySymbol, "kr.");
    EXPECT_EQ(danish.registrationLabel, "CVR no.");
    EXPECT_EQ(danish.registrationNo, "12");
    EXPECT_EQ(danish.taxRate, 20);
    EXPECT_FALSE(danish.clock24 || danish.pricesIncludeTax);
    EXPECT_EQ(danish.cashRounding, 0);
    EXPECT_EQ(danish.mobilePayName, "");

    const AppSettings chosen = read(R"({"currency":"DKK","countryCode":"","cvr":"12","registrationNo":""})");
    EXPECT_EQ(chosen.countryName + chosen.registrationNo, "");
    EXPECT_TRUE(chosen.pricesIncludeTax);
    EXPECT_FALSE(read("{}").pricesIncludeTax);
}

TEST(Settings, OddValuesLeaveSoundSettings) {
    const struct {
        const char* json;
        int decimals;
    } currencies[]{{R"({"currencyDecimals":7})", 3},
                   {R"({"currencyDecimals":-1})", 0},
                   {R"({"currencyDecimals":"2"})", 2},
                   {R"({"currency":"JPY"})", 0},
                   {R"({"currency":"XXX"})", 2}};
    for (const auto& [json, decimals] : currencies) EXPECT_EQ(read(json).currencyDecimals, decimals) << json;

    EXPECT_EQ(read(R"({"currency":"XXX"})").currencySymbol, "XXX");
    EXPECT_EQ(read(R"({"logoAspect":-2})").logoAspect, 1);
    EXPECT_EQ(read(R"({"logoAspect":"2.5"})").logoAspect, 2.5);
    EXPECT_EQ(read(R"({"paymentMethods":[" "]})").paymentMethods, AppSettings::builtInPaymentMethods());
    EXPECT_EQ(read(R"({"paymentMethods":[" Card ",5]})").paymentMethods, QStringList({"Card", "5"}));
    EXPECT_EQ(read(R"({"intakeTerms":[]})").intakeTerms.size(), 0);
    EXPECT_EQ(read(R"({"intakeTerms":7})").intakeTerms.size(), 4);
    EXPECT_EQ(read(R"({"smsAuto":[]})").smsAuto.size(), 0);
    EXPECT_EQ(read(R"({"smsAuto":null})").smsAuto, QStringList("ready"));
    EXPECT_TRUE(read(R"({"startWithComputer":"false"})").startWithComputer);
    EXPECT_EQ(read(R"({"autoBackup":"hourly"})").autoBackup, AutoBackup::daily);
    EXPECT_EQ(read(R"({"aiModel":""})").aiModel, "");
}

struct Translated : testing::Test {
    Translated() {
        L10n::install("da", R"({"Card": "Kort", "Cash": "Kontant", "Mobile payment": "Mobilbetaling"})");
    }
    ~Translated() override {
        L10n::use("en");
        L10n::install("da", "{}");
    }
    AppSettings shop;
};

TEST_F(Translated, PaymentMethodsHaveOneNameInAllLanguages) {
    EXPECT_EQ(shop.methodName(" Kort "), "Card");
    EXPECT_EQ(shop.methodName(" "), "Other");
    EXPECT_EQ(shop.methodName("Swish"), "Swish");
    shop.mobilePayName = " MobilePay ";
    EXPECT_EQ(shop.methodLabel("Mobilbetaling"), "MobilePay");
    EXPECT_EQ(shop.methodLabel("Card"), "Card");
}

TEST(Settings, WaysToPayAreKnownInLanguagesThatAreNotLoaded) {
    const AppSettings shop;
    for (const Language& language : appLanguages()) {
        QFile file(QString(":/assets/l10n/%1.json").arg(language.code));
        if (!file.open(QIODevice::ReadOnly)) continue; // English
        const QJsonObject table = QJsonDocument::fromJson(file.readAll()).object();
        for (const char* way :
             {"Card", "Cash", "Bank transfer", "Mobile payment", "Gift card", "Customer credit"})
            EXPECT_EQ(shop.methodName(table[way].toString()), way) << language.code;
    }
}

TEST_F(Translated, OnlyUntouchedDefaultsFollowTheLanguage) {
    shop.paymentMethods = {"Cash", "My card", "Card"};
    shop.reportTerms = "Ours";
    L10n::use("da");
    EXPECT_TRUE(shop.localizeDefaults());
    EXPECT_FALSE(shop.localizeDefaults());
    EXPECT_EQ(shop.paymentMethods, QStringList({"Kontant", "My card", "Kort"}));
    EXPECT_EQ(shop.cashMethod, "Kontant");
    EXPECT_EQ(shop.reportTermsText(), "Ours");
    L10n::use("en");
    EXPECT_TRUE(shop.localizeDefaults());
    EXPECT_EQ(shop.paymentMethods, QStringList({"Cash", "My card", "Card"}));
}

TEST(Settings, ReviewLinksArePrintedOnlyWhenSound) {
    const QString longLink = "https://a.b/" + QString(139, 'x');
    const struct {
        QString typed;
        bool printed;
    } cases[]{{" https://shop.example/r ", true},
              {"http://shop.example", false},
              {"https://shop", false},
              {"https://shop.example/a b", false},
              {longLink, false},
              {longLink.chopped(1), true},
              {"", false}};
    AppSettings shop;
    for (const auto& [typed, printed] : cases) {
        shop.reviewUrl = typed;
        EXPECT_EQ(shop.reviewLink().has_value(), printed) << typed.toStdString();
        EXPECT_EQ(shop.reviewLinkTooLong(), typed == longLink);
    }
}

TEST(Settings, ValuesFollowFromTheSettings) {
    AppSettings shop;
    shop.mobilePayName = "Vipps";
    shop.applyPreset(*presetFor("SE"));
    EXPECT_EQ(shop.cashRounding, 1);
    EXPECT_EQ(shop.mobilePayName, "Vipps");
    EXPECT_EQ(shop.appLanguage(), "sv");
    Customer customer;
    EXPECT_EQ(shop.documentLanguageFor(&customer), "sv");
    customer.language = "pl";
    EXPECT_EQ(shop.documentLanguageFor(&customer), "pl");
    shop.address = "Street 1", shop.city = " ";
    EXPECT_EQ(shop.location(), "Street 1, Sweden");
    shop.applyCurrency("XXX");
    EXPECT_EQ(shop.currency + shop.currencySymbol, "XXXkr");

    shop.smsProvider = "twilio", shop.smsKey = "key", shop.smsAccount = " ";
    EXPECT_FALSE(shop.smsReady());
    shop.smsProvider = "gatewayapi";
    EXPECT_TRUE(shop.smsReady());
    EXPECT_FALSE(shop.creditNotesInInvoiceSeries());
    shop.countryCode = "RO";
    EXPECT_TRUE(shop.creditNotesInInvoiceSeries());
    shop.creditNoteSeries = "own";
    EXPECT_FALSE(shop.creditNotesInInvoiceSeries());
}

} // namespace
