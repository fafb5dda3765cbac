#pragma once

#include "ui/kit/element.h"
#include "util/task.h"

#include <QImage>
#include <functional>

// A picture seen whole, which the wheel or a tap on + brings up to six times nearer and a drag moves.
Element zoomPicture(const QString& file);
// The same for one that is drawn first, such as a page of a document.
struct PictureToZoom {
    QString key, label;
    std::function<Task<QImage>()> draw;
};
Element zoomPicture(const PictureToZoom& picture);
