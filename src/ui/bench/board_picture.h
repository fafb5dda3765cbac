#pragma once

#include "data/board.h"
#include "ui/kit/drawing.h"

#include <QTransform>

struct BoardHit {
    const BoardPart* part = nullptr;
    const BoardPin* pin = nullptr;
};

// One side of a board, with what was chosen there in colour. The lower side is seen as the board lies turned
// over.
struct BoardPicture {
    std::shared_ptr<const Board> board;
    BoardSide side = BoardSide::top;
    QString part = {}, pin = {}, net = {};

    bool operator==(const BoardPicture&) const = default;
    void paint(QPainter& painter, const QRectF& in) const;
    BoardHit at(QPointF point, QSizeF area) const;

private:
    QTransform placedIn(const QRectF& in) const;
};
