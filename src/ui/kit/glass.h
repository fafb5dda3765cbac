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
    // Makes a picture of the whole, from which painting is quicker. For a window that keeps its size.
    void keep(QSize window, double density);

    using Color = std::array<float, 3>; // red, green, blue

private:
    void fit(QSize pixels);
    void reckon(const QRect& part, QRgb* into, qsizetype lineLength) const;

    QSize size; // in pixels of the display
    int columns = 0;
    std::vector<Color> corners; // of small cells; the colour runs evenly between them
    QImage whole;               // none while the window is new or changes its size
    std::vector<QRgb> band;
};
