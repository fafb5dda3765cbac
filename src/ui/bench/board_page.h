#pragma once

#include "data/board.h"
#include "ui/shop/open.h"

// A board with its parts, and where each net runs. Ends when the page is closed.
Task<> showBoardPage(std::shared_ptr<const Board> board, QString title, BenchFor about);
