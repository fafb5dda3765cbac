#include "support/first_frame.h"
#include "support/figure.h"
#include "support/sample_page.h"
#include "ui/kit/window.h"

#include <QFileInfo>
#include <QProcess>
#include <vector>

static double startUp(const QString& program, const QStringList& kind = {}) {
    QProcess process;
    const qint64 start = now();
    process.start(program, kind);
    if (!process.waitForFinished()) std::exit(1);
    return double(process.readAllStandardOutput().toLongLong() - start) / 1e6;
}

// From the start of a process to its first frame: for a page of Quelmo, for a bare window of the same
// program, and for a bare program.
int main(int argc, char** argv) {
    const QByteArray kind = argc > 1 ? argv[1] : "";
    if (kind == "bare") {
        QApplication app(argc, argv);
        BareWindow window;
        return showFirstFrame(window);
    }
    if (kind == "page") {
        QApplication app(argc, argv);
        Window window(view<SamplePage>());
        return showFirstFrame(window);
    }
    const QString own = argv[0], bareProgram = QFileInfo(own).path() + "/bare_program";
    std::vector<double> window, program, page;
    for (int i = 0; i < 15; ++i) {
        window.push_back(startUp(own, {"bare"}));
        program.push_back(startUp(bareProgram));
        page.push_back(startUp(own, {"page"}));
    }
    const auto median = [](std::vector<double>& times) {
        std::nth_element(times.begin(), times.begin() + int(times.size()) / 2, times.end());
        return times[times.size() / 2];
    };
    figure("first_frame_ms", median(page), "ms");
    figure("first_frame_vs_bare_window", median(page) / median(window), "times");
    figure("first_frame_vs_bare_program", median(page) / median(program), "times");
}
