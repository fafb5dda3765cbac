#include "data/assistant/requests.h"
#include "ui/settings/panels.h"
#include "ui/settings/service_panel.h"

namespace {

class AssistantPanel : public ServicePanel {
    Element build() override {
        Choices<QString> models;
        for (const AiModel& model : aiModels()) models.push_back({model.id, model.name + " · " + model.note});
        const auto test = [this] { return checkKey(); };
        return settingsPanel(
            tr("AI assistant (optional)"),
            {note(tr("Reads supplier receipts into Purchases and answers questions about your shop. It uses "
                     "your own key for Anthropic's API ({address}), so you pay Anthropic directly for what "
                     "you use, usually a few cents per receipt or question. Nothing is sent until a key is "
                     "entered.",
                     {{"address", "console.anthropic.com"}})),
             keyField(), form.picker(tr("Model"), &AppSettings::aiModel, models),
             column({row({testButton(tr("Check key"), "wifi_tethering", !store->settings.aiKey.isEmpty(),
                                     test)}),
                     outcome()})
                 .gap(8),
             note(tr("What is sent: the receipt you choose to read, or for questions a summary of your "
                     "monthly figures, open jobs and unpaid invoices with customer names (no phone numbers, "
                     "emails or addresses).")),
             note(
                 tr("The key is kept in the shop's data file and in the safety copies made before a restore. "
                    "Other backups leave it out."))});
    }

    Element keyField() {
        const auto turn = [this] {
            isShown = !isShown;
            refresh();
        };
        return tested(form.input(tr("API key"), &AppSettings::aiKey))
            .secret(!isShown)
            .trailing(iconButton(isShown ? "visibility_off" : "visibility", isShown ? tr("Hide") : tr("Show"),
                                 turn, theme::secondary)
                          .of(tr("API key")));
    }

    Task<> checkKey() {
        return tryOut(testAiKey(store->settings.aiKey, store->settings.aiModel), tr("The key works."));
    }

    bool isShown = false;
};

} // namespace

Element assistantPanel() { return view<AssistantPanel>(); }

Element assistantPrivacyPanel() {
    return panel(note(tr("A question sends your open jobs and unpaid invoices to Anthropic, with customer "
                         "names, devices, technician names and your shop's figures. Reading a receipt sends "
                         "the receipt."))
                     .name("ai-privacy"));
}
