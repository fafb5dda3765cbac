/*
 * Lists the system's printers and prints PDF documents through CUPS. To print, a SystemPrinter
 * looks up the destination and its details, chooses a paper, creates a job and sends the document;
 * the service then asks for the job's state until it ends or the longest wait is over. CUPS
 * functions are found by name when they are called, so a missing library shows up as an error then
 * and not when the program starts. Failures reach the caller as ShownError with a message for the
 * user.
 */
#include "reports/print_service.h"

#include "l10n/l10n.h"
#include "reports/printer_papers.h"
#include "util/errors.h"

#include <QLibrary>
#include <QThread>
#include <chrono>
#include <cstdlib>
#include <cups/cups.h>

using namespace std::chrono_literals;

namespace {

constexpr auto longestWait = 20s;

// The system's printing library is loaded for the first printer: it would hold up every start of the program.
QFunctionPointer loaded(const char* function) {
    static QLibrary library("cups", 2);
    static const bool ready = library.load(); // once: several papers may be on their way to printers
    (void)ready;
    // No function is found when the library itself is missing, so both cases end in the error
    // below.
    if (const QFunctionPointer found = library.resolve(function)) return found;
    throw ShownError(tr("The document could not be printed: {error}", {{"error", library.errorString()}}));
}
// Takes the function's type from the CUPS header and its address from the loaded library, so the
// program needs no link to CUPS.
#define CUPS(function) reinterpret_cast<decltype(&::function)>(loaded(#function))

// Must follow the failed call directly, since CUPS keeps only the latest error.
[[noreturn]] void fail() {
    throw ShownError(
        tr("The document could not be printed: {error}", {{"error", CUPS(cupsLastErrorString)()}}));
}

struct FreeDestination {
    // The count is 1 because cupsGetNamedDest gives a single destination, not a list.
    void operator()(cups_dest_t* destination) const { CUPS(cupsFreeDests)(1, destination); }
};
struct FreeDetails {
    void operator()(cups_dinfo_t* details) const { CUPS(cupsFreeDestInfo)(details); }
};

class Options {
public:
    ~Options() { CUPS(cupsFreeOptions)(count, options); }
    void add(const char* name, const QByteArray& value) {
        // Adding may move the array, so both the new count and the new pointer are kept for the
        // next call and for the destructor.
        count = CUPS(cupsAddOption)(name, value.constData(), count, &options);
    }

    int count = 0;
    cups_option_t* options = nullptr;
};

class SystemPrinter {
public:
    explicit SystemPrinter(const QString& name)
        : destination(CUPS(cupsGetNamedDest)(CUPS_HTTP_DEFAULT, name.toUtf8().constData(), nullptr)) {
        if (!destination) fail();
        details.reset(CUPS(cupsCopyDestInfo)(CUPS_HTTP_DEFAULT, destination.get()));
        if (!details) fail();
    }

    int send(const PrintJob& job) {
        Options wishes;
        wishes.add("copies", QByteArray::number(job.copies));
        // CUPS measures paper in hundredths of a millimetre, so the wanted size is converted
        // before the printer's papers are compared with it.
        const PaperChoice paper = paperFor(job, papers(hundredths(job.paper)));
        wishes.add("print-scaling", paper.fitted ? "fit" : "none");
        // A length to cut goes before a listed paper. Where neither has a name, no paper is asked
        // for and the printer's own setting stands.
        if (const QByteArray media = paper.cut.isValid() ? nameOfCut(paper.cut) : paper.name;
            !media.isEmpty())
            wishes.add("media", media);

        int id = 0;
        const QByteArray title = job.title.toUtf8();
        // IPP numbers its successes lowest, so whatever lies above this status is a failure; a job
        // accepted with some wishes replaced still goes on.
        if (CUPS(cupsCreateDestJob)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), &id,
                                    title.constData(), wishes.count,
                                    wishes.options) > IPP_STATUS_OK_EVENTS_COMPLETE)
            fail();
        if (!sendDocument(id, job)) {
            // Read before the job is cancelled, because that call sets a new last error.
            const QString reason = CUPS(cupsLastErrorString)();
            // The job already exists in the queue and would stay there without its document.
            CUPS(cupsCancelDestJob)(CUPS_HTTP_DEFAULT, destination.get(), id);
            throw ShownError(tr("The document could not be printed: {error}", {{"error", reason}}));
        }
        return id;
    }

    ipp_jstate_t stateOf(int id) const {
        cups_job_t* jobs = nullptr;
        // Asks for the user's own jobs, finished ones included; without those a printed job would
        // vanish from the list and seem to be pending for ever.
        const int count =
            CUPS(cupsGetJobs2)(CUPS_HTTP_DEFAULT, &jobs, destination->name, 1, CUPS_WHICHJOBS_ALL);
        // A job that isn't found, or a list that can't be read, counts as pending, so print asks
        // again.
        ipp_jstate_t state = IPP_JSTATE_PENDING;
        for (int i = 0; i < count; ++i)
            if (jobs[i].id == id) state = jobs[i].state;
        CUPS(cupsFreeJobs)(count, jobs);
        return state;
    }

private:
    bool sendDocument(int id, const PrintJob& job) {
        const QByteArray title = job.title.toUtf8();
        // The three steps depend on each other, and the first that fails stops the rest. The last
        // argument, 1, says that no further document follows, so the job can begin.
        return CUPS(cupsStartDestDocument)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), id,
                                           title.constData(), CUPS_FORMAT_PDF, 0, nullptr,
                                           1) == HTTP_STATUS_CONTINUE &&
               CUPS(cupsWriteRequestData)(CUPS_HTTP_DEFAULT, job.pdf.constData(),
                                          std::size_t(job.pdf.size())) == HTTP_STATUS_CONTINUE &&
               CUPS(cupsFinishDestDocument)(CUPS_HTTP_DEFAULT, destination.get(), details.get()) <=
                   IPP_STATUS_OK_EVENTS_COMPLETE;
    }

    PrinterPapers papers(const QSize& wanted) const {
        PrinterPapers papers;
        cups_size_t size{};
        // Copies what size holds at that moment, so it must be called after a successful query and
        // before the next one overwrites it.
        const auto paper = [&] { return PrinterPapers::Paper{size.media, {size.width, size.length}}; };
        const int count = CUPS(cupsGetDestMediaCount)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), 0);
        for (int i = 0; i < count; ++i)
            if (CUPS(cupsGetDestMediaByIndex)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), i, 0,
                                              &size))
                papers.listed.push_back(paper());
        // If this query or the next fails, its field keeps the value it began with.
        if (CUPS(cupsGetDestMediaBySize)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), wanted.width(),
                                         wanted.height(), CUPS_MEDIA_FLAGS_DEFAULT, &size))
            papers.nearest = paper();
        if (CUPS(cupsGetDestMediaDefault)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), 0, &size))
            papers.usual = paper();
        addLimitsOfRoll(papers);
        return papers;
    }

    // Printers for rolls list the two limits among their papers.
    void addLimitsOfRoll(PrinterPapers& papers) const {
        ipp_attribute_t* names =
            CUPS(cupsFindDestSupported)(CUPS_HTTP_DEFAULT, destination.get(), details.get(), "media");
        for (int i = 0; i < CUPS(ippGetCount)(names); ++i) {
            const QByteArray name = CUPS(ippGetString)(names, i, nullptr);
            // The short prefix matches both limits, custom_min_ and custom_max_; the full one
            // below tells them apart. Other papers are passed over.
            const pwg_media_t* limit =
                name.startsWith("custom_m") ? CUPS(pwgMediaForPWG)(name.constData()) : nullptr;
            if (limit)
                (name.startsWith("custom_min_") ? papers.smallestCut : papers.largestCut) = {limit->width,
                                                                                             limit->length};
        }
    }

    static QByteArray nameOfCut(const QSize& paper) {
        char name[128];
        // The size comes in hundredths and is written in millimetres: 8000 by 12000 becomes
        // 80x120mm within the name. If it can't be written, the empty result leaves the paper out
        // of the wishes.
        const bool named = CUPS(pwgFormatSizeName)(name, sizeof name, "custom", nullptr, paper.width(),
                                                   paper.height(), "mm");
        return named ? QByteArray(name) : QByteArray();
    }

    std::unique_ptr<cups_dest_t, FreeDestination> destination;
    std::unique_ptr<cups_dinfo_t, FreeDetails> details;
};

class SystemPrintService : public PrintService {
public:
    QList<Printer> printers() override {
        cups_dest_t* found = nullptr;
        const int count = CUPS(cupsGetDests2)(CUPS_HTTP_DEFAULT, &found);
        QList<Printer> printers;
        for (int i = 0; i < count; ++i)
            if (!found[i].instance)
                printers.push_back({QString::fromUtf8(found[i].name), found[i].is_default != 0});
        CUPS(cupsFreeDests)(count, found);
        return printers;
    }

    // The system takes documents for printers that fail later, so the job is followed to its end.
    PrintResult print(const PrintJob& job) override {
        SystemPrinter printer(job.printer);
        const int id = printer.send(job);
        // A steady clock, so that setting the computer's time neither shortens nor stretches the
        // wait.
        const auto end = std::chrono::steady_clock::now() + longestWait;
        // Holds the calling thread until the job ends or 20 seconds have passed. States not named
        // here, such as held or stopped, go on waiting, with a question about every quarter of a
        // second.
        while (std::chrono::steady_clock::now() < end) {
            const ipp_jstate_t state = printer.stateOf(id);
            if (state == IPP_JSTATE_COMPLETED) return PrintResult::printed;
            if (state == IPP_JSTATE_CANCELED) throw ShownError(tr("Printing was cancelled."));
            if (state == IPP_JSTATE_ABORTED)
                throw ShownError(tr("The printer could not print the document."));
            QThread::msleep(250);
        }
        // The job isn't cancelled here: it stays in the queue and may still be printed.
        return PrintResult::waiting;
    }
};

} // namespace

std::unique_ptr<PrintService> systemPrintService() { return std::make_unique<SystemPrintService>(); }
