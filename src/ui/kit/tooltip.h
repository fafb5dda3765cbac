#pragma once

#include <QString>

class QWidget;

// The small text that explains a control under the mouse.
void showTip(const QString& text, QWidget& at);
void hideTip(const QWidget* at = nullptr); // that of one control, or any
