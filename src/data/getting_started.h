#pragma once

#include "models/enum_texts.h"

#include <QList>

class AppStore;
struct AppSettings;

// A new shop's first steps, each with what it is good for.
enum class StartStep { shop, device, printed, backup, customers };
constexpr auto textsOf(StartStep) {
    return std::array{EnumText{"shop", trLater("Fill in your shop details")},
                      EnumText{"device", trLater("Check in your first device")},
                      EnumText{"printed", trLater("Print a receipt or a label")},
                      EnumText{"backup", trLater("Make a backup")},
                      EnumText{"customers", trLater("Import or add your customers")}};
}
QString hintOf(StartStep step);

struct StartProgress {
    StartStep step;
    bool done = false; // sample records don't count
};
QList<StartProgress> gettingStarted(const AppStore& shop);
// Until all is done or somebody hides it; never on a computer that joined a shop.
bool gettingStartedVisible(const AppStore& shop);
void showGettingStartedAgain(AppSettings& settings);
