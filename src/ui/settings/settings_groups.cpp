#include "ui/settings/settings_groups.h"
#include "data/store.h"
#include "ui/settings/panels.h"
#include "ui/shop/shop_network.h"

static SettingsGroup shopGroup() {
    return {.topic = SettingsTopic::shop,
            .icon = "storefront",
            .color = 0xFF494FDF,
            .title = tr("Your shop"),
            .subtitle = tr("Name, address, logo and language"),
            .keywords = {tr("Business name"), tr("Street address"), tr("Phone"), tr("Email"), tr("Website"),
                         tr("Review link"), tr("Logo"), tr("Language"), tr("App language"),
                         store->settings.registrationTitle(), tr("Larger text"), tr("Shop network"),
                         tr("Add a device"), tr("Join my shop"), tr("Screens for customers"),
                         tr("Logo on documents"), tr("Documents and messages")},
            .panels =
                [] {
                    return Elements{businessPanel(), languagePanel(), displayPanel(), shopNetworkPanel()};
                },
            .block = 0};
}

static SettingsGroup moneyGroup() {
    return {.topic = SettingsTopic::money,
            .icon = "payments",
            .color = theme::good,
            .title = tr("Money"),
            .subtitle = tr("Currency, tax, invoices, payments and the counter"),
            .keywords = {tr("Region, currency and tax"),
                         tr("Currency"),
                         store->settings.taxLabel(),
                         tr("Number format"),
                         tr("Date format"),
                         tr("Invoices, payments and labels"),
                         tr("Invoice number prefix"),
                         tr("Payment terms (days)"),
                         tr("Payment methods"),
                         tr("Getting paid"),
                         tr("Counter sales and receipts"),
                         tr("Label size"),
                         tr("Job number prefix"),
                         tr("Number series"),
                         tr("Next invoice number"),
                         tr("Next job number"),
                         tr("Next receipt number"),
                         tr("Currency symbol"),
                         tr("24-hour clock"),
                         tr("Quotes valid for (days)"),
                         "IBAN",
                         tr("BIC / SWIFT (optional)"),
                         tr("Mobile payment app"),
                         tr("Receipt number prefix"),
                         tr("Receipt paper"),
                         tr("Cash payment method"),
                         tr("Float in the drawer ({currency})", {{"currency", store->settings.currency}}),
                         tr("Round cash payments to"),
                         tr("Credit notes use the invoice number series")},
            .panels =
                [] {
                    return Elements{regionPanel(), invoicesPanel(), numberSeriesPanel(),
                                    paymentDetailsPanel(), counterPanel()};
                },
            .block = 0};
}

static SettingsGroup documentsGroup() {
    return {.topic = SettingsTopic::documents,
            .icon = "description",
            .color = 0xFF8C6DF0,
            .title = tr("Documents and messages"),
            .subtitle = tr("Terms, warranty, check-in terms and customer messages"),
            .keywords = {tr("Warranty and report terms"), tr("Default warranty (days)"), tr("Check-in terms"),
                         tr("Customer messages"), tr("Terms printed on reports"), tr("Sending email"),
                         tr("Mail server (SMTP)"), tr("Sending SMS"), tr("SMS provider")},
            .panels =
                [] {
                    return Elements{warrantyPanel(), intakeTermsPanel(), messageTemplatesPanel(),
                                    emailPanel(), smsPanel()};
                },
            .block = 0};
}

static SettingsGroup teamGroup() {
    return {.topic = SettingsTopic::team,
            .icon = "groups",
            .color = theme::warning,
            .title = tr("Team"),
            .subtitle = tr("People, roles and PINs"),
            .keywords = {tr("Technicians"), tr("Staff and PINs"), tr("PIN"), tr("Owner"),
                         tr("Ask who is working (PIN lock)"), tr("Time clock"), tr("Activity log"),
                         tr("Recovery code")},
            .panels =
                [] {
                    return Elements{techniciansPanel(), staffPanel()};
                },
            .block = 1};
}

static SettingsGroup repairsGroup() {
    return {.topic = SettingsTopic::repairs,
            .icon = "build",
            .color = 0xFF0E8FC6,
            .title = tr("Repairs"),
            .subtitle = tr("Margins, deposits, call-out fees and warnings"),
            .keywords = {tr("Warnings and call-outs"), tr("Minimum margin on a job (%)"),
                         tr("Deposit (% of the total)"), tr("Distances in miles")},
            .panels = [] { return Elements{repairRulesPanel()}; },
            .block = 1};
}

static SettingsGroup backupGroup() {
    return {.topic = SettingsTopic::backup,
            .icon = "backup",
            .color = theme::danger,
            .title = tr("Backup and data"),
            .subtitle = tr("Backup, restore, export and import"),
            .keywords = {tr("Export backup"), tr("Restore backup"), tr("Export spreadsheets"),
                         tr("Import customers"), tr("Erase all data"), tr("Add sample data"),
                         tr("Remove sample data"), tr("Automatic backup"), tr("Back up automatically"),
                         tr("Also copy to")},
            .panels =
                [] {
                    return Elements{automaticBackupPanel(), dataPanel()};
                },
            .block = 2};
}

static SettingsGroup advancedGroup() {
    return {
        .topic = SettingsTopic::advanced,
        .icon = "tune",
        .color = 0xFF6B7480,
        .title = tr("Advanced"),
        .subtitle = tr("AI assistant, platform and about"),
        .keywords = {tr("AI assistant (optional)"), tr("API key"), tr("Platform capabilities"), tr("About")},
        .panels =
            [] {
                return Elements{assistantPrivacyPanel(), assistantPanel(), platformPanel(), aboutPanel()};
            },
        .block = 2};
}

std::vector<SettingsGroup> settingsGroups() {
    return {shopGroup(),    moneyGroup(),  documentsGroup(), teamGroup(),
            repairsGroup(), backupGroup(), advancedGroup()};
}

SettingsHits searchGroup(const SettingsGroup& group, const QString& search) {
    const QString wanted = search.trimmed().toLower();
    const auto matches = [&](const QString& text) { return text.toLower().contains(wanted); };
    SettingsHits hits;
    std::copy_if(group.keywords.begin(), group.keywords.end(), std::back_inserter(hits.keywords), matches);
    hits.found = !hits.keywords.isEmpty() || matches(group.title) || matches(group.subtitle);
    return hits;
}
