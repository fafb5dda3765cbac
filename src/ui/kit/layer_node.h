#pragma once

#include "ui/kit/canvas.h"
#include "ui/kit/layer.h"

#include <QPointer>
#include <QVariantAnimation>

class Window;

// Short messages stand above it.
inline const QString bottomBarName = QStringLiteral("page-bottom");

// The top of one layer's tree.
class Layer : public Node {
public:
    Layer(Window& window, LayerOptions options, const std::function<Element(Leave)>& content);
    ~Layer() override;

    void leave();      // at once
    void askToLeave(); // as Escape does
    bool isLeaving() const { return leaving; }
    void layOutIfStale(); // now, rather than at the end of the turn
    void arrange();       // to the window's present size
    void setShown(bool shown);
    void renew();        // builds everything again
    void followAnchor(); // what it hangs from has moved
    void focusFirst();
    void restoreFocus();
    bool handleKey(QKeyEvent& event);
    bool takes(QKeyCombination keys) const;
    int bottomBarHeight() const;
    std::vector<QWidget*> focusable() const;
    QPointer<QWidget> focusBefore; // gets the focus back

    const LayerOptions options;
    std::function<Task<bool>()> mayLeave;
    QWidget* widget() const override { return surface; }

private:
    class Surface;
    void visit(const std::function<void(Node&)>&) const override;
    void apply(const Spec&, const Spec*) override {}
    QSize doMeasure(int) override { return {}; }
    void layoutWanted() override;
    QRect placeFor(QSize size) const;
    Task<> question();
    bool scrollBy(const QKeyEvent& event);
    bool goToList(const QKeyEvent& event);

    Window& window;
    std::shared_ptr<Layer*> self;
    Element element;
    std::unique_ptr<Node> child;
    Canvas* surface = nullptr;
    bool layoutPending = false, asking = false, leaving = false;
    bool arranging = false;
};

// Whether it stands on a layer that has been left and is about to go: the second half of a double click does
// nothing there.
bool isLeaving(const Node& node);
