#include "support/figure.h"
#include "support/sample_page.h"
#include "ui/kit/window.h"

#include <QApplication>
#include <QPainter>
#include <QProcess>
#include <cstdlib>
#include <vector>

using Clock = std::chrono::steady_clock;

static qint64 now() { return Clock::now().time_since_epoch().count(); }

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
                    std::printf("%lld\n", (long long)now());
                    std::fflush(stdout);
                    std::_Exit(0);
                },
                Qt::QueuedConnection);
        return false;
    }
};

static int show(QWidget& window) {
    FirstFrame frame;
    qApp->installEventFilter(&frame);
    window.resize(1440, 900);
    window.show();
    return QApplication::exec();
}

static double startUp(const QString& program, const char* kind) {
    QProcess process;
    const qint64 start = now();
    process.start(program, {kind});
    if (!process.waitForFinished()) std::exit(1);
    return double(process.readAllStandardOutput().toLongLong() - start) / 1e6;
}

// From the start of a process to its first frame, for a page of Quelmo and for a bare window.
int main(int argc, char** argv) {
    const QByteArray kind = argc > 1 ? argv[1] : "";
    if (kind == "bare") {
        QApplication app(argc, argv);
        BareWindow window;
        return show(window);
    }
    if (kind == "page") {
        QApplication app(argc, argv);
        Window window(view<SamplePage>());
        return show(window);
    }
    std::vector<double> bare, page;
    for (int i = 0; i < 15; ++i) {
        bare.push_back(startUp(argv[0], "bare"));
        page.push_back(startUp(argv[0], "page"));
    }
    const auto median = [](std::vector<double>& times) {
        std::nth_element(times.begin(), times.begin() + int(times.size()) / 2, times.end());
        return times[times.size() / 2];
    };
    figure("first_frame_ms", median(page), "ms");
    figure("first_frame_vs_bare_window", median(page) / median(bare), "times");
}
