#pragma once

#include "reports/issuer.h"
#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/pdf.h"
#include "reports/paper/picture.h"
#include "reports/paper/text.h"

// What gives every document of the shop the same face.
class PdfKit {
public:
    explicit PdfKit(const Issuer& issuer)
        : issuer(issuer) {}

    // The shop has no name of its own, and shows the product's.
    static bool isQuelmo(const AppSettings& settings);

    paper::Picture shopLogo(paper::Printed printed = paper::Printed::onSheet) const;
    paper::BlockPtr logoTile(const paper::Picture& logo) const;
    paper::BlockPtr header(const QString& number, const QString& title) const;
    paper::BlockPtr footer(paper::PageNumber at) const;
    static paper::BlockPtr madeWith(double size = 6.5, paper::Color color = paper::muted);
    // Empty when the shop has no link for reviews.
    paper::Blocks reviewInvite(bool centered = false, paper::Printed printed = paper::Printed::onSheet) const;

    // An A4 document with the shop's header and footer on every page.
    QByteArray a4Document(const QString& documentTitle, const QString& number, const QString& title,
                          paper::Blocks body, paper::Sides margins = paper::Sides::even(32, 28)) const;

private:
    paper::BlockPtr identity() const;

    const Issuer& issuer;
};
