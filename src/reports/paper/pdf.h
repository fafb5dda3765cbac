#pragma once

#include "reports/paper/block.h"
#include "reports/paper/style.h"

#include <QByteArray>
#include <QString>
#include <functional>

namespace paper {

constexpr double perMillimetre = 72 / 25.4;

struct PageFormat {
    double width = 0, height = 0;
    Sides margins;
};
constexpr PageFormat a4(Sides margins) { return {210 * perMillimetre, 297 * perMillimetre, margins}; }

struct PageNumber {
    int page = 1, pages = 1;
};

// A document with running pages: the header and the footer stand on each.
struct Flow {
    PageFormat format;
    BlockPtr header;
    std::function<BlockPtr(PageNumber)> footer;
    Blocks body;
};

class Pdf {
public:
    Pdf(const QString& title, const QString& author);
    ~Pdf();

    void addPages(const Flow& flow);
    // One page of exactly this size, such as a label.
    void addPage(const PageFormat& format, const BlockPtr& body);
    // One page as high as its content, for receipt printers.
    void addRoll(double width, double margin, const BlockPtr& body);

    QByteArray finish();

private:
    class Writer;
    std::unique_ptr<Writer> writer_;
};

} // namespace paper
