/*
 * Shows a board from bytes, from a picked file or from the sample; all three ways meet in
 * showBoard.
 */
#include "ui/bench/open_board.h"
#include "data/board.h"
#include "l10n/l10n.h"
#include "ui/bench/board_page.h"
#include "ui/kit/messages.h"
#include "ui/shared/picking.h"
#include "util/background.h"

static Background& reading() {
    static Background background(1);
    return background;
}

static Task<> readAndShow(QByteArray file, QString title, BenchFor about) {
    // The board is read in the background and shared as const from then on.
    auto board = co_await reading().run([file] { return std::make_shared<const Board>(readBoard(file)); });
    co_await showBoardPage(board, title, about);
}

Task<> showBoard(QByteArray file, QString title, BenchFor about) {
    try {
        // Errors from reading and from the page end here, so a bad file throws nothing at the
        // caller.
        co_await readAndShow(file, title, about);
    } catch (const std::exception&) {
        snack(friendlyError(std::current_exception()));
    }
}

Task<> pickBoard(BenchFor about) {
    const FileTypes boards{tr("Boardview file"), {"brd", "bdv", "bvr", "bv", "cad", "pcb", "fz"}};
    const auto file = co_await pickFile(boards);
    // Leaving the file dialog without a file ends quietly.
    if (file) co_await showBoard(file->bytes, file->name, about);
}

Task<> showSampleBoard(BenchFor about) {
    return showBoard(sampleBoard(), tr("Sample amplifier board"), about);
}
