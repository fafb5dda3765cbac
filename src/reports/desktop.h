#pragma once

#include <QString>

// What the computer's desktop does with a file. The calls wait for other programs, so they belong in the
// background; failures are thrown as `ShownError`.

void showInFolder(const QString& path);
void openFile(const QString& path);
// Begins a message with the file attached in the person's e-mail program.
void attachToEmail(const QString& path);
