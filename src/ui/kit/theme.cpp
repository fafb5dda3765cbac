#include "ui/kit/theme.h"

#include <QFontDatabase>
#include <algorithm>

namespace theme {
namespace {
double scale = 1;
bool stillness = false;
} // namespace

void load() {
    static const bool loaded = [] {
        for (const char* file : {"Inter-Regular", "Inter-Medium", "Inter-SemiBold", "Inter-Bold",
                                 "Inter-ExtraBold", "MaterialIcons-Regular"})
            QFontDatabase::addApplicationFont(QStringLiteral(":/assets/fonts/") + file);
        return true;
    }();
    (void)loaded;
}

QFont font(double size, int weight, double letterSpacing) {
    QFont font(QStringLiteral("Inter"));
    font.setPixelSize(std::max(1, qRound(size * scale)));
    font.setWeight(QFont::Weight(weight));
    font.setHintingPreference(QFont::PreferNoHinting);
    if (letterSpacing != 0) font.setLetterSpacing(QFont::AbsoluteSpacing, letterSpacing * scale);
    return font;
}

QFont icons(double size) {
    QFont font(QStringLiteral("Material Icons"));
    font.setPixelSize(qRound(size));
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

double textScale() { return scale; }
void setTextScale(double wanted) { scale = wanted; }
int duration(int ms) { return stillness ? 0 : ms; }
void setReducedMotion(bool reduced) { stillness = reduced; }

} // namespace theme
