#include "ui/frame/shortcuts.h"

// Qt's control modifier is the command key on a Mac.
QKeySequence appKey(Qt::Key key, bool alt) {
    return QKeyCombination(Qt::ControlModifier | (alt ? Qt::AltModifier : Qt::NoModifier), key);
}

QKeySequence pageKey(int page) {
    switch (page) {
    case 0: return appKey(Qt::Key_1);
    case 3: return appKey(Qt::Key_2);
    case 8: return appKey(Qt::Key_3);
    case 1: return appKey(Qt::Key_4);
    case 2: return appKey(Qt::Key_5);
    case 5: return appKey(Qt::Key_Comma);
    default: return {};
    }
}

QKeySequence checkInKey() { return appKey(Qt::Key_N); }
QKeySequence detailsKey() { return appKey(Qt::Key_I, true); }
QKeySequence sidebarKey() {
#ifdef Q_OS_MACOS
    return QKeyCombination(Qt::ControlModifier | Qt::MetaModifier, Qt::Key_S);
#else
    return appKey(Qt::Key_S, true);
#endif
}

QString shortcutText(const QKeySequence& keys) { return keys.toString(QKeySequence::NativeText); }
