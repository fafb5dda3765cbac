#pragma once

#include <QImage>
#include <QString>

// The text of the first code in a picture that has any: a QR code, or the bars on a label or a product. Takes
// a while for a large picture, so it belongs in the background.
QString readCode(const QImage& picture);
