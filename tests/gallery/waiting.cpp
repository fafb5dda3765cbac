/*
 * Shows what a screen offers while something is under way or still to be chosen: spinners and
 * bars, pictures, and a day and a time that open pickers. The pictures come from a JPEG painted in
 * memory, so no image file is needed. A press on a value starts a task that waits for the picker,
 * stores the answer and refreshes; without an answer the old value stays.
 */
#include "gallery/sections.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/picker.h"
#include "ui/kit/picture.h"
#include "ui/kit/progress.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>

namespace {

// The photo is 4:3 with a circle in the middle, so cropping or stretching is easy to see when it
// is drawn at 96 × 96 or 160 × 96.
QByteArray photo() {
    QImage image(1600, 1200, QImage::Format_RGB32);
    QPainter painter(&image);
    QLinearGradient sky(0, 0, 1600, 1200);
    sky.setColorAt(0, QColor(0x49, 0x4F, 0xDF));
    sky.setColorAt(1, QColor(0xFF, 0xA9, 0x4D));
    painter.fillRect(image.rect(), sky);
    painter.setBrush(Qt::white);
    painter.drawEllipse(QPoint(800, 600), 300, 300);
    // Painting ends before the image is encoded, so the JPEG holds all that was drawn.
    painter.end();
    QByteArray bytes;
    QBuffer buffer(&bytes);
    image.save(&buffer, "JPG");
    return bytes;
}

class WaitingThings : public View {
    Element build() override {
        const QString day = date.isValid() ? date.toString("dd.MM.yyyy") : QString();
        // The text "broken" is no image data, so that picture shows what happens when nothing can
        // be decoded.
        return panel(
            column({
                       sectionTitle("Progress"),
                       row({spinner(), spinner(34, theme::lavender), progressBar(0.4).grow(),
                            progressBar().grow()}),
                       sectionTitle("Pictures"),
                       wrap({picture(jpeg).radius(12).size(96, 96),
                             picture(jpeg).radius(12).whole().size(160, 96),
                             picture("broken").radius(12).size(96, 96), picture(jpeg).radius(12).width(200)}),
                       sectionTitle("Day and time"),
                       valueFrame("Promised to the customer", day, "calendar_today").onTap([this] {
                           return askDay();
                       }),
                       valueFrame("Customer comes at…", time.toString("HH:mm"), "schedule").onTap([this] {
                           return askTime();
                       }),
                   })
                .gap(14));
    }
    Task<> askDay() {
        const auto day = co_await shown(pickDate({.title = "Promised to the customer", .start = date}));
        if (day) date = *day, refresh();
    }
    Task<> askTime() {
        const auto chosen = co_await shown(pickTime({.title = "Customer comes at…", .start = time}));
        if (chosen) time = *chosen, refresh();
    }
    // Kept as a member, so a refresh does not paint and encode the photo again.
    const QByteArray jpeg = photo();
    QDate date{2026, 3, 3};
    QTime time{17, 0};
};

} // namespace

Element waitingSection() { return view<WaitingThings>(); }
