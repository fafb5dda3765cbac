#pragma once

class QLineEdit;
class QPlainTextEdit;
class QPoint;

// The menu of a right click into typed text.
void showEditMenu(QLineEdit& edit, QPoint at);
void showEditMenu(QPlainTextEdit& edit, QPoint at);
