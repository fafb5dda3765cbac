/*
 * Picks the paper for a print job from what the printer tells. The page size becomes hundredths of
 * a millimetre and then goes through rules in a fixed order, where the first that fits wins. If
 * none does, the choice has neither name nor cut.
 */
#include "reports/printer_papers.h"

#include <algorithm>

namespace {

constexpr int tolerance = 150; // makers round sizes their own way

bool isSame(const QSize& a, const QSize& b) {
    return std::abs(a.width() - b.width()) <= tolerance && std::abs(a.height() - b.height()) <= tolerance;
}

bool canCut(const PrinterPapers& papers, const QSize& wanted) {
    const QSize &least = papers.smallestCut, &most = papers.largestCut;
    // A size the printer didn't give is invalid and rules out cutting. The width has some play,
    // the cut length none.
    return least.isValid() && most.isValid() && wanted.width() >= least.width() - tolerance &&
           wanted.width() <= most.width() + tolerance && wanted.height() >= least.height() &&
           wanted.height() <= most.height();
}

} // namespace

// An inch is 72 points or 2540 hundredths: 595 points become 20990, within the tolerance of 21000.
QSize hundredths(QSizeF points) { return (points * 2540 / 72).toSize(); }

PaperChoice paperFor(const PrintJob& job, const PrinterPapers& papers) {
    const QSize wanted = hundredths(job.paper);
    const bool isSheet = std::min(job.paper.width(), job.paper.height()) > 400;
    // This comes before the search by name, so a listed A4 isn't asked for unless it is the usual
    // paper.
    if (isSheet && job.shopUsesLetter && !isSame(papers.usual.size, {21000, 29700})) return {.fitted = true};
    // The printer's paper may lie the other way round; the system then turns the page.
    for (const QSize& size : {wanted, wanted.transposed()})
        for (const PrinterPapers::Paper& paper : papers.listed)
            if (isSame(paper.size, size)) return {.name = paper.name};
    if (isSame(papers.nearest.size, wanted)) return {.name = papers.nearest.name};
    if (canCut(papers, wanted)) return {.cut = wanted};
    return {.fitted = isSheet};
}
