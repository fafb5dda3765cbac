#include "reports/paper/pdf.h"

#include "reports/paper/layout.h"

#include <cairo-pdf.h>
#include <stdexcept>

namespace paper {
namespace {

constexpr const char* creator = "Quelmo Technician Console";

cairo_status_t append(void* bytes, const unsigned char* data, unsigned length) {
    static_cast<QByteArray*>(bytes)->append(reinterpret_cast<const char*>(data), qsizetype(length));
    return CAIRO_STATUS_SUCCESS;
}

Blocks brokenIntoPages(BlockPtr rest, double width, double height) {
    Blocks pages;
    while (rest) {
        Broken broken{rest, nullptr};
        if (rest->height(width) > height) broken = rest->breakAt(width, {height, height});
        // Nothing can break it: it is printed as far as the page goes.
        if (!broken.fits) broken = {rest, nullptr};
        pages.push_back(broken.fits);
        rest = broken.rest;
    }
    return pages;
}

} // namespace

class Pdf::Writer {
public:
    Writer(const QString& title, const QString& author)
        : surface_(cairo_pdf_surface_create_for_stream(append, &bytes_, 1, 1)) {
        set(CAIRO_PDF_METADATA_TITLE, title);
        if (!author.isEmpty()) set(CAIRO_PDF_METADATA_AUTHOR, author);
        set(CAIRO_PDF_METADATA_CREATOR, creator);
    }
    ~Writer() {
        cairo_destroy(canvas_);
        cairo_surface_destroy(surface_);
    }
    Writer(const Writer&) = delete;
    Writer& operator=(const Writer&) = delete;

    template <class Draw> void page(double width, double height, Draw draw) {
        cairo_pdf_surface_set_size(surface_, width, height);
        if (!canvas_) canvas_ = cairo_create(surface_);
        draw(canvas_);
        cairo_show_page(canvas_);
    }

    QByteArray finish() {
        cairo_surface_finish(surface_);
        const cairo_status_t canvas = canvas_ ? cairo_status(canvas_) : CAIRO_STATUS_SUCCESS;
        const cairo_status_t status =
            canvas != CAIRO_STATUS_SUCCESS ? canvas : cairo_surface_status(surface_);
        if (status != CAIRO_STATUS_SUCCESS) throw std::runtime_error(cairo_status_to_string(status));
        return bytes_;
    }

private:
    void set(cairo_pdf_metadata_t key, const QString& value) {
        cairo_pdf_surface_set_metadata(surface_, key, value.toUtf8().constData());
    }

    QByteArray bytes_;
    cairo_surface_t* surface_;
    cairo_t* canvas_ = nullptr;
};

Pdf::Pdf(const QString& title, const QString& author)
    : writer_(std::make_unique<Writer>(title, author)) {}
Pdf::~Pdf() = default;

void Pdf::addPages(const Flow& flow) {
    const PageFormat& format = flow.format;
    const double width = format.width - format.margins.across();
    const double header = flow.header->height(width);
    const auto footerHeight = [&](int pages) { return flow.footer({pages, pages})->height(width); };
    const double inner = format.height - format.margins.down() - header;

    // A higher page count can make the footer wrap, which leaves less room.
    double reserved = footerHeight(1);
    Blocks pages = brokenIntoPages(column(flow.body), width, inner - reserved);
    while (footerHeight(int(pages.size())) > reserved) {
        reserved = footerHeight(int(pages.size()));
        pages = brokenIntoPages(column(flow.body), width, inner - reserved);
    }

    const double left = format.margins.left, top = format.margins.top;
    for (int i = 0; i < int(pages.size()); ++i)
        writer_->page(format.width, format.height, [&](cairo_t* canvas) {
            flow.header->draw(canvas, {left, top, width, header});
            pages[std::size_t(i)]->draw(canvas, {left, top + header, width, inner - reserved});
            const BlockPtr footer = flow.footer({i + 1, int(pages.size())});
            const double height = footer->height(width);
            footer->draw(canvas, {left, format.height - format.margins.bottom - height, width, height});
        });
}

void Pdf::addPage(const PageFormat& format, const BlockPtr& body) {
    const Sides& margins = format.margins;
    writer_->page(format.width, format.height, [&](cairo_t* canvas) {
        body->draw(canvas, {margins.left, margins.top, format.width - margins.across(),
                            format.height - margins.down()});
    });
}

void Pdf::addRoll(double width, double margin, const BlockPtr& body) {
    const double height = body->height(width - 2 * margin) + 2 * margin;
    addPage({width, height, Sides::all(margin)}, body);
}

QByteArray Pdf::finish() { return writer_->finish(); }

} // namespace paper
