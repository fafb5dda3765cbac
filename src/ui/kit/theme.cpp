#include "ui/kit/theme.h"
#include "ui/kit/system_wishes.h"
#include "ui/kit/window.h"

#include <QApplication>
#include <QFontDatabase>
#include <QPalette>
#include <QResource>
#include <algorithm>

namespace theme {
namespace {
double ownScale = 1, systemScale = 1;
bool stillness = false;

// For what Qt draws by itself, such as the menu of a text field.
void dressApplication() {
    QApplication::setStyle(QStringLiteral("Fusion"));
    QPalette palette(color(raised), color(surface));
    palette.setColor(QPalette::Base, color(field));
    palette.setColor(QPalette::Window, color(raised));
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText,
                            QPalette::HighlightedText, QPalette::BrightText})
        palette.setColor(role, color(white));
    palette.setColor(QPalette::PlaceholderText, color(hint));
    palette.setColor(QPalette::Highlight, color(indigo));
    palette.setColor(QPalette::Link, color(lavender));
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(QPalette::Disabled, role, color(hint));
    QApplication::setPalette(palette);
    QApplication::setFont(font(14));
}

// Straight from the program's own memory, where the fonts lie uncompressed.
void load(const char* file) {
    const QResource font(QStringLiteral(":/assets/fonts/") + file);
    QFontDatabase::addApplicationFontFromData(
        QByteArray::fromRawData(reinterpret_cast<const char*>(font.data()), font.size()));
}
} // namespace

void load() {
    static const bool loaded = [] {
        // Qt looks for the system's fonts now: later it would put those of the same name before ours.
        (void)QFontDatabase::families();
        for (const char* file : {"Inter-Regular", "Inter-Medium", "Inter-SemiBold", "Inter-Bold",
                                 "Inter-ExtraBold", "MaterialIcons-Regular"})
            load(file);
        dressApplication();
        return true;
    }();
    (void)loaded;
}

QFont font(double size, int weight, double letterSpacing) {
    QFont font(QStringLiteral("Inter"));
    font.setPixelSize(std::max(1, qRound(size * textScale())));
    font.setWeight(QFont::Weight(weight));
    font.setHintingPreference(QFont::PreferNoHinting);
    if (letterSpacing != 0) font.setLetterSpacing(QFont::AbsoluteSpacing, letterSpacing * textScale());
    return font;
}

QFont icons(double size) {
    QFont font(QStringLiteral("Material Icons"));
    font.setPixelSize(qRound(size));
    font.setHintingPreference(QFont::PreferNoHinting);
    font.setStyleStrategy(QFont::NoFontMerging); // no other font is looked for that might have an icon
    return font;
}

double textScale() { return ownScale * systemScale; }
bool setTextScale(double wanted) { return std::exchange(ownScale, wanted) != wanted; }
int duration(int ms) { return stillness ? 0 : ms; }
void setReducedMotion(bool reduced) { stillness = reduced; }

void followSystem() {
    followSystemWishes([](const SystemWishes& wishes) {
        stillness = wishes.lessMotion;
        if (std::exchange(systemScale, std::clamp(wishes.textScale, 0.5, 3.0)) != systemScale)
            Window::renewAll();
    });
}

} // namespace theme
