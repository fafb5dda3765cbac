#pragma once

#include <QImage>
#include <array>
#include <vector>

class QPainter;

// The near-black glass with its two soft glows that lies behind every page.
class Glass {
public:
    // Paints a part of it as it lies behind a window of this size.
    void paint(QPainter& painter, const QRect& part, QSize window);

    using Color = std::array<float, 3>; // red, green, blue

private:
    void fit(QSize pixels);
    void reckon(const QRect& part, QRgb* into, qsizetype lineLength) const;

    QSize size; // in pixels of the display
    int columns = 0;
    std::vector<Color> corners; // of small cells; the colour runs evenly between them
    QImage whole;               // kept when it is painted again and again
    std::vector<QRgb> band;
    int paints = 0;
};
