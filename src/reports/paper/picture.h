#pragma once

#include "reports/paper/block.h"
#include "reports/paper/style.h"

#include <QString>

class QImage;
typedef struct _cairo_surface cairo_surface_t;

namespace paper {

// Pixels ready for paper. One picture drawn on many pages is stored once in the PDF.
class Picture {
public:
    Picture() = default;
    explicit Picture(const QImage& image);

    // A picture file, no finer than a frame of this size in points needs on paper.
    // Empty when the file can't be read.
    static Picture fromFile(const QString& path, double width, double height);
    // A photo, cropped to fill the frame exactly and compressed as a photo.
    static Picture photo(const QString& path, double width, double height);
    // A drawing for printers that know no greys: its darker colours become black, the others blank.
    static Picture black(const QString& path, double width, double height);

    // What is drawn on a transparent ground, without the empty ground around it.
    static Picture ink(const QString& path);

    explicit operator bool() const { return surface_ != nullptr; }
    double aspect() const;
    double pixelsWide() const;
    cairo_surface_t* surface() const { return surface_.get(); }

private:
    std::shared_ptr<cairo_surface_t> surface_;
};

// Scaled to fit into the frame, in its middle.
BlockPtr picture(const Picture& picture, double width, double height);

} // namespace paper
