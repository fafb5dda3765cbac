#include "support/first_frame.h"
#include "support/figure.h"
#include "support/sample_page.h"
#include "ui/kit/window.h"

#include <QFileInfo>
#include <QProcess>
#include <algorithm>
#include <vector>

namespace {

class Starts {
public:
    explicit Starts(QString program, QStringList kind = {})
        : program(std::move(program))
        , kind(std::move(kind)) {}

    void once() {
        QProcess process;
        const qint64 start = now();
        process.start(program, kind);
        if (!process.waitForFinished()) std::exit(1);
        const auto told = process.readAllStandardOutput().split(' ');
        if (told.size() != 2) std::exit(1);
        passed.push_back(double(told[0].toLongLong() - start) / 1e6);
        work.push_back(double(told[1].toLongLong()) / 1e6);
    }
    double milliseconds() { return median(passed); }
    double workedMilliseconds() { return median(work); }

private:
    static double median(std::vector<double>& times) {
        const auto middle = times.begin() + int(times.size()) / 2;
        std::nth_element(times.begin(), middle, times.end());
        return *middle;
    }
    const QString program;
    const QStringList kind;
    std::vector<double> passed, work;
};

} // namespace

// From the start of a process to its first frame: for a page of Quelmo, for a bare window of the same
// program, and for a bare program. They start in turns, and are compared by the processor time that they
// took: on a busy machine the time that passes says more about the others.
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
    Starts window(own, {"bare"}), program(bareProgram), page(own, {"page"});
    for (int i = 0; i < 41; ++i)
        for (Starts* one : {&window, &program, &page}) one->once();
    figure("first_frame_ms", page.milliseconds(), "ms");
    figure("first_frame_vs_bare_window", page.workedMilliseconds() / window.workedMilliseconds(), "times");
    figure("first_frame_vs_bare_program", page.workedMilliseconds() / program.workedMilliseconds(), "times");
}
