#include "ui/frame/shortcuts.h"

// Qt's control modifier is the command key on a Mac.
QKeySequence appKey(Qt::Key key, bool alt) {
    return QKeyCombination(Qt::ControlModifier | (alt ? Qt::AltModifier : Qt::NoModifier), key);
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
