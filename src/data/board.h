#pragma once

#include "models/board_note.h"

#include <QByteArray>
#include <QList>
#include <QPointF>
#include <QRectF>
#include <QString>

// A circuit board: where its parts and their pins are, and which pins a net connects.
struct BoardPin {
    QString name, net;
    QPointF at;
};
struct BoardPart {
    QString name;
    BoardSide side = BoardSide::top;
    QRectF area;
    QList<BoardPin> pins;
};
struct Board {
    QList<QPointF> outline;
    QList<BoardPart> parts;
};

bool isBoardFileName(const QString& name);

// Reads our own plain text, of which assets/boards holds a sample:
//     quelmo board 1
//     outline X Y  X Y  X Y …            its corners, in any unit
//     part NAME top|bottom X Y WIDTH HEIGHT
//     pin NAME X Y NET                   of the part above; without a net when it is connected to nothing
// Empty lines, and those that begin with #, say nothing. Throws ShownError for any other file.
Board readBoard(const QByteArray& file);

QByteArray sampleBoard();
