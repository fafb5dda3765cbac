#pragma once

#include <QString>

// A sign in the shop's folder that this program still runs. The system itself takes it away when the program
// ends, however it ends, so on the same computer nobody has to wait for one that has crashed.
class SignOfLife {
public:
    SignOfLife() = default;
    ~SignOfLife();
    SignOfLife(const SignOfLife&) = delete;

    // What others need to find the sign; empty where it can't be shown, or another program shows one.
    QString show(const QString& folder);
    // True only when the program ran on this very computer and has certainly ended.
    static bool hasEnded(const QString& sign, const QString& folder);
    // Also true where that can't be found out.
    static bool isShown(const QString& folder);

private:
    int file = -1;
};
