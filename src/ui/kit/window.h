#pragma once

#include "ui/kit/glass.h"
#include "ui/kit/layer.h"

#include <QWidget>
#include <vector>

// One window of the program: a page at the bottom and everything that opens over it, in layers.
class Window : public QWidget {
public:
    explicit Window(Element root);
    ~Window() override;

    // The window that questions and short messages appear in.
    static Window* current();
    // Puts in place what has changed, in every window.
    static void layOutAll();
    static void renewAll();

    Leave open(std::function<Element(Leave)> content, LayerOptions options);
    void close(Layer& layer);
    void closeDialogs();         // of the page that is seen; those that ask before they go stay
    void giveFocus(QWidget& to); // once it is uncovered, when something lies over it
    void rememberPlaceOf(const QWidget& focused); // it goes: the Tab key goes on from there
    Layer* top() const;                           // the one that takes the keys
    bool isCovered() const { return top() != layers.front().get(); } // the page at the bottom
    bool takes(QKeyCombination keys) const;                          // what lies on top has a use for them
    int bottomBarHeight() const;                                     // of the page that is seen
    void followAnchors();                                            // something scrolled

    // Builds everything anew, for another language or text size.
    void renew();

    // Asked when the person closes the window.
    std::function<bool()> mayClose;

    // The near-black glass with its two glows, as it lies behind this part of the window.
    void paintGlass(QPainter& painter, const QRect& part);

protected:
    bool event(QEvent*) override;
    void closeEvent(QCloseEvent*) override;
    void resizeEvent(QResizeEvent*) override;
    void paintEvent(QPaintEvent*) override;
    void keyPressEvent(QKeyEvent*) override;
    void showEvent(QShowEvent*) override;
    bool focusNextPrevChild(bool next) override;

private:
    void arrange();
    std::vector<std::unique_ptr<Layer>> layers;
    Glass glass;
    QPoint focusWasAt; // while nothing has it
    bool arranging = false;
};
