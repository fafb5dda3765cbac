
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/bench/bench_page.h"
#include "ui/bench/benches_page.h"
#include "ui/bench/open_board.h"
#include "ui/bench/schematics_page.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"
#include "ui/shared/picking.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

namespace {

struct Bench : ScreenTest {
    Bench() {
        const auto owner = shop.addCustomer("Mette Holm");
        const auto amplifier = shop->upsertDevice(
            {.customerId = owner->id, .type = DeviceType::audio, .brand = "Rotel", .model = "RA-12"});
        about = {amplifier->id, shop->createJob(owner->id, amplifier->id, "No sound at the left")->id};
        const auto other = shop->createJob(owner->id, amplifier->id, "");
        shop->addReading(other,
                         {.net = "V_12V", .kind = ReadingKind::voltage, .value = "12.1", .goodBoard = true});
        open(text("Shop"));
    }
    ~Bench() override { askForFiles = asked; }
    void answerWithFile(const QString& name, const QByteArray& bytes) {
        QFile file(shop.path(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write(bytes) == bytes.size());
        askForFiles = [path = file.fileName()](FileQuestion) -> Task<QStringList> {
            co_return QStringList{path};
        };
    }
    BenchFor about;
    const std::function<Task<QStringList>(FileQuestion)> asked = askForFiles;
};

} // namespace

TEST_F(Bench, AReadingStandsBesideThoseOfWorkingBoards) {
    startFlow(showBench(about.jobId));
    user->click("Add reading");
    user->click("Voltage");
    user->fill("Value (V)", "7,4");
    user->fill("Net", "V_12V");
    expectEveryoneCanUse(*window);
    user->click("Save");
    user->waitToSee("Off");
    expectEveryoneCanUse(*window);
    user->screenshot("bench");
    EXPECT_EQ(shop->job(about.jobId)->readings.size(), 1);
    user->click("More");
    user->click("Remove");
    user->waitUntilGone("Off");
    user->click("Undo");
    user->waitToSee("Off");
}

TEST_F(Bench, ABoardShowsWhereANetRuns) {
    startFlow(showSampleBoard(about));
    user->fill("Find a part or net", "spk_l");
    user->click("SPK_L");
    user->waitToSee("K1.6, J3.1");
    expectEveryoneCanUse(*window);
    user->screenshot("board");
    user->click("Bottom");
    resize({800, 600});
    user->screenshot("board-narrow");
}

TEST_F(Bench, AForeignBoardIsRefusedInWords) {
    answerWithFile("phone.brd", "str_length: 12 12\nvar_data: 1 2 3 4");
    startFlow(pickBoard(about));
    user->waitFor([this] { return user->texts().join('\n').contains("in a format that Quelmo can't read"); });
}

TEST_F(Bench, AManualIsAddedForTheModelAndOpened) {
    startFlow(showBench(about.jobId));
    answerWithFile("service_manual-rev2.pdf", "no PDF at all");
    user->click("Add file");
    user->click("Save");
    user->waitToSee("Choose a file first.");
    user->click("Choose file");
    user->waitToSee("service_manual-rev2.pdf");
    EXPECT_EQ(user->valueOf("Title"), "service manual rev2");
    expectEveryoneCanUse(*window);
    user->screenshot("add-manual");
    user->click("Save");
    user->waitUntilGone("Add a manual");
    EXPECT_EQ(shop->manuals.back()->model, "RA-12");
    user->click("service manual rev2");
    user->waitFor([this] { return user->texts().join('\n').contains("Could not open the manual: "); });

    user->click("Add link");
    user->fill("Web address", "ftp://example.org");
    user->click("Save");
    user->waitToSee("Enter a web address starting with https://");
}

static QByteArray drawingOfTwoSheets() {
    QBuffer file;
    file.open(QBuffer::WriteOnly);
    QPdfWriter pdf(&file);
    pdf.setPageSize(QPageSize(QPageSize::A3));
    pdf.setPageOrientation(QPageLayout::Landscape);
    QPainter painter(&pdf);
    QFont font = painter.font();
    font.setPixelSize(400);
    painter.setFont(font);
    painter.setPen(QPen(Qt::black, 30));
    painter.drawRect(400, 400, 12000, 8000);
    painter.drawText(800, 1200, "Power supply");
    pdf.newPage();
    painter.drawText(800, 1200, "Output stage");
    painter.end();
    return file.data();
}

TEST_F(Bench, TheLibraryHoldsTheManualsOfAllDevices) {
    open(view<SchematicsPage>());
    user->waitToSee("No manuals yet");
    expectEveryoneCanUse(*window);
    answerWithFile("RA-12_schematic.PDF", drawingOfTwoSheets());
    user->click("Add file");
    user->click("Choose file");
    user->waitToSee("RA-12_schematic.PDF");
    user->click("Save");
    user->waitUntilGone("Add a manual");
    for (int i = 0; i < 57; ++i)
        shop->addManualLink("https://example.org", "Rotel", "", "Page " + QString::number(i));
    user->fill("manuals-search", "ra schem");
    user->waitUntilGone("Page 0");
    expectEveryoneCanUse(*window);
    user->click("RA 12 schematic");
    user->waitToSee("Open in PDF program");
    const auto isDrawn = [this] { // "Power supply", on the white sheet
        const QImage sheet = window->grab(QRect(60, 100, 400, 250)).toImage();
        for (int y = 0; y < sheet.height(); ++y)
            for (int x = 0; x < sheet.width(); ++x)
                if (qGray(sheet.pixel(x, y)) < 100) return true;
        return false;
    };
    user->waitFor(isDrawn, "the drawing");
    user->screenshot("schematic");
    expectEveryoneCanUse(*window);
    user->click("Page 1 of 2");
    user->waitFor([this] { return user->find("Larger"); });
    for (int i = 0; i < 3; ++i) user->click("Larger");
    expectEveryoneCanUse(*window);
    user->screenshot("sheet");
    user->press(Qt::Key_Escape);
    user->waitFor([this] { return !user->find("Larger"); });
    user->press(Qt::Key_Escape);
    user->waitUntilGone("Open in PDF program");
    user->fill("manuals-search", "");
    user->waitToSee("Page 0");
    user->screenshot("library");
    resize({800, 600});
    user->screenshot("library-narrow");
    user->click("Delete");
    user->click("Delete");
    user->waitFor([this] { return shop->manuals.size() == 57; });
}

TEST_F(Bench, EverybodySeesTheirOwnBench) {
    shop.change(shop->job(about.jobId)).technician = "Anna";
    open(view<BenchesPage>());
    expectEveryoneCanUse(*window);
    user->screenshot("benches");
    user->click("Open the board and bench");
    user->waitToSee("Add reading");
    user->press(Qt::Key_Escape);
    resize({800, 600});
    user->screenshot("benches-narrow");
}
