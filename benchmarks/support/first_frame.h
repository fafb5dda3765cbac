#pragma once

#include <QApplication>
#include <QPainter>
#include <QWidget>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>

inline qint64 now() { return std::chrono::steady_clock::now().time_since_epoch().count(); }
// What this process has used of the processors, linking its libraries included. Unlike the time that passes,
// it stays much the same however busy the machine is.
inline qint64 worked() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec * 1'000'000'000LL + time.tv_nsec;
}

class BareWindow : public QWidget {
    void paintEvent(QPaintEvent*) override { QPainter(this).fillRect(rect(), Qt::black); }
};

// Tells when the window's first frame has been handed over, and ends.
class FirstFrame : public QObject {
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() == QEvent::Paint)
            QMetaObject::invokeMethod(
                this,
                [] {
                    std::printf("%lld %lld\n", (long long)now(), (long long)worked());
                    std::fflush(stdout);
                    std::_Exit(0);
                },
                Qt::QueuedConnection);
        return false;
    }
};

inline int showFirstFrame(QWidget& window) {
    FirstFrame frame;
    qApp->installEventFilter(&frame);
    window.resize(1440, 900);
    window.show();
    return QApplication::exec();
}
