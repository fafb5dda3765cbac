#pragma once

#include <QLocalServer>
#include <functional>

// Who starts Quelmo while it runs, perhaps with its window closed, wants to see that one.
class OneProgram {
public:
    // True when a running one has shown itself.
    static bool showRunning();

    explicit OneProgram(std::function<void()> show);

private:
    QLocalServer server;
};
