#include "data/board.h"
#include "l10n/l10n.h"
#include "util/errors.h"

#include <QFile>
#include <cmath>

bool isBoardFileName(const QString& name) {
    static const QStringList known{"brd", "bdv", "bvr", "bv", "cad", "pcb", "fz"};
    const qsizetype dot = name.lastIndexOf(u'.');
    return dot >= 0 && known.contains(name.mid(dot + 1).toLower());
}

namespace {

constexpr qsizetype mostBytes = 256 * 1024 * 1024;
constexpr int mostPins = 2'000'000;

class Reader {
public:
    Board read(const QByteArray& file) {
        if (file.size() > mostBytes) throw ShownError(tr("The board file is too large."));
        qsizetype from = 0;
        bool begun = false;
        while (from < file.size()) {
            qsizetype end = file.indexOf('\n', from);
            if (end < 0) end = file.size();
            // Whatever else it is, its first line needn't be a short one.
            const QByteArray text = file.mid(from, begun ? end - from : std::min<qsizetype>(end - from, 80));
            from = end + 1, ++line;
            const QList<QByteArray> words = text.simplified().split(' ');
            if (words[0].isEmpty() || words[0].startsWith('#')) continue;
            if (!begun && words != QList<QByteArray>{"quelmo", "board", "1"}) refuse();
            if (begun) take(words);
            begun = true;
        }
        if (!begun) refuse();
        return board;
    }

private:
    [[noreturn]] static void refuse() {
        throw ShownError(
            tr("This board file is in a format that Quelmo can't read. It opens boards in its own "
               "text format only."));
    }
    [[noreturn]] void fail() const {
        throw ShownError(tr("The board file is damaged at line {n}.", {{"n", line}}));
    }
    void take(const QList<QByteArray>& words) {
        if (words[0] == "outline" && words.size() >= 7 && words.size() % 2) {
            for (qsizetype i = 1; i < words.size(); i += 2) board.outline << point(words, i);
        } else if (words[0] == "part" && words.size() == 7 && (words[2] == "top" || words[2] == "bottom")) {
            const QPointF size = point(words, 5);
            if (size.x() <= 0 || size.y() <= 0) fail();
            board.parts << BoardPart{.name = QString::fromUtf8(words[1]),
                                     .side = words[2] == "top" ? BoardSide::top : BoardSide::bottom,
                                     .area = QRectF(point(words, 3), QSizeF(size.x(), size.y())),
                                     .pins = {}};
        } else if (words[0] == "pin" && (words.size() == 4 || words.size() == 5) && !board.parts.isEmpty()) {
            if (++pins > mostPins) throw ShownError(tr("The board file has too many pins."));
            board.parts.last().pins << BoardPin{.name = QString::fromUtf8(words[1]),
                                                .net = QString::fromUtf8(words.value(4)),
                                                .at = point(words, 2)};
        } else {
            fail();
        }
    }
    QPointF point(const QList<QByteArray>& words, qsizetype at) const {
        return {number(words[at]), number(words[at + 1])};
    }
    double number(const QByteArray& word) const {
        bool isNumber = false;
        const double value = word.toDouble(&isNumber);
        if (!isNumber || !(std::fabs(value) < 1e9)) fail();
        return value;
    }

    Board board;
    int line = 0, pins = 0;
};

} // namespace

Board readBoard(const QByteArray& file) { return Reader().read(file); }

QByteArray sampleBoard() {
    QFile file(":/assets/boards/amplifier.brd");
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}
