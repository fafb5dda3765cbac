#pragma once

#include "util/notifier.h"
#include "util/task.h"

#include <QString>
#include <QStringList>
#include <atomic>
#include <chrono>

// Stops outside programs and the work on what they said. Whoever starts them keeps the token; they stop when
// it is cancelled or goes.
class ProbeCancel {
    struct State {
        std::atomic<bool> cancelled = false;
        Notifier stop;
    };

public:
    ProbeCancel() = default;
    ProbeCancel(const ProbeCancel&) = delete;
    ~ProbeCancel() { cancel(); }

    void cancel() {
        if (!state->cancelled.exchange(true)) state->stop.notify();
    }

    // What the running side holds: it may outlive the token. Without a token nothing is ever cancelled.
    class Signal {
    public:
        Signal() = default;
        Signal(const ProbeCancel& token)
            : state(token.state) {}
        // Ends what nobody waits for any more, on any thread.
        void check() const {
            if (state->cancelled) throw Gone();
        }
        [[nodiscard]] Notifier::Subscription listen(std::function<void()> stop) const {
            return state->stop.listen(std::move(stop));
        }

    private:
        std::shared_ptr<State> state = std::make_shared<State>();
    };

private:
    std::shared_ptr<State> state = std::make_shared<State>();
};

struct OutsideProgram {
    QString path; // or a bare name, for the system's search path to find
    QStringList arguments;
    std::chrono::milliseconds timeout{0};
    ProbeCancel::Signal cancel;
};

struct ProgramEnd {
    int exitCode = 0; // -n when signal n ended it
    bool timedOut = false;
    QString output;
    QString errors;
};

class NotStarted : public std::exception {
public:
    const char* what() const noexcept override { return "The program cannot be started"; }
};

// Runs a program without a shell: each argument arrives as it is. One that takes too long is asked to end and
// killed soon after; none outlives Quelmo. Of endless output the beginning is kept.
// Throws NotStarted, and Gone when it was cancelled.
Task<ProgramEnd> runOutside(OutsideProgram program);

// Takes every outside program from this folder, by its file name alone. For tests.
class ProgramFolderOverride {
public:
    explicit ProgramFolderOverride(const QString& folder);
    ~ProgramFolderOverride();
    ProgramFolderOverride(const ProgramFolderOverride&) = delete;
};
