#pragma once

#include "ui/shop/open.h"

#include <QByteArray>

// Show a circuit board until its page is closed. A file that can't be read is told in a short message.
Task<> showBoard(QByteArray file, QString title, BenchFor about);
Task<> pickBoard(BenchFor about);
Task<> showSampleBoard(BenchFor about);
