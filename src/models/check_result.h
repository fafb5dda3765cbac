#pragma once

#include "models/enum_texts.h"

enum class CheckStatus : quint8 { pass, warn, fail, notTested, info };
constexpr auto textsOf(CheckStatus) {
    return std::array{EnumText{"pass", trLater("Pass")}, EnumText{"warn", trLater("Attention")},
                      EnumText{"fail", trLater("Fail")}, EnumText{"notTested", trLater("Not tested")},
                      EnumText{"info", trLater("Info")}};
}

// One check of a checklist or of an automatic scan.
struct CheckResult {
    // Tells who made the check: "m." the device type's checklist, "c." a person, "a." a scan.
    QString key;
    QString category;
    QString label;
    CheckStatus status = CheckStatus::notTested;
    QString detail;
    int weight = 2; // in the health score: 0 information, 5 essential
    bool automated = false;

    bool isCustom() const { return key.startsWith("c."); }

    template <class V> void fields(V& v);
};
