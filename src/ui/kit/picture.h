#pragma once

#include "ui/kit/element.h"

#include <QByteArray>
#include <QImage>

struct PictureSpec : Spec {
    QByteArray bytes;
    QString file;
    double radius = 0;
    bool whole = false;
    std::unique_ptr<Node> create() const override;
};

// A photo, read in the background at the size in which it is shown. It fills its place, and what doesn't fit
// is cut off. Without a height it takes the one that its width needs.
class Picture : public Made<Picture, PictureSpec> {
public:
    Picture(const QByteArray& bytes, const QString& file) { data().bytes = bytes, data().file = file; }
    Picture& radius(double v) {
        return set([&] { data().radius = v; });
    }
    // Seen whole, with room beside it where the shapes differ.
    Picture& whole(bool v = true) {
        return set([&] { data().whole = v; });
    }
};
inline Picture picture(const QByteArray& bytes) { return {bytes, {}}; }
inline Picture pictureFile(const QString& file) { return {{}, file}; }

// For the background: reads a picture, from its bytes or its file, no finer than this room needs.
QImage readPicture(const QByteArray& bytes, const QString& file, QSize room, bool whole);
