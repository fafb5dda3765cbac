#pragma once

#include "support/patience.h"

#include <QKeySequence>
#include <QList>
#include <QPoint>
#include <QPointF>
#include <QString>
#include <QStringList>
#include <functional>

class QWidget;
class Window;

// Somebody who sits at a window of the program. Things are found by what is written on them, by their
// accessible name or by their identifier, on what lies on top first. Mouse and keys go the whole way through
// the window, so that what is covered can't be clicked. Whatever isn't there yet is waited for; what doesn't
// come within a few seconds fails the test with what is on the screen instead.
//
// With the environment variable QUELMO_SCREENSHOTS set to a folder, screenshot() and every failure leave a
// picture there.
class User {
public:
    explicit User(Window& window); // shows it

    void click(const QString& what);
    void doubleClick(const QString& what);
    void doubleClickSlowly(const QString& what); // the second half comes when the first has had its effect
    void tripleClick(const QString& what);       // in the same way
    void rightClick(const QString& what);
    void clickAt(QPoint inWindow);
    void hover(const QString& what);
    void drag(const QString& from, const QString& to);
    // Draws a line on it through these points, each given as a share of its width and height.
    void draw(const QString& on, const QList<QPointF>& points);
    void turnWheel(const QString& over, int down, Qt::KeyboardModifiers held = {}); // pixels

    void type(const QString& text);                       // into what has the focus
    void fill(const QString& field, const QString& text); // in place of what stands there
    void press(const QKeySequence& keys);
    void hold(Qt::Key key);                               // as the keyboard repeats it
    void scan(const QString& field, const QString& code); // a hand scanner, which doesn't wait for the screen

    // Words on the screen, also those that are scrolled out of view.
    bool sees(const QString& text);
    QStringList texts();
    QStringList cutTexts(); // those that end in an ellipsis or within a word
    QString valueOf(const QString& field);
    QWidget* find(const QString& what); // the control itself; none when it isn't there
    QString focused();                  // what has the focus: its name, words or label

    void waitToSee(const QString& text);
    void waitUntilGone(const QString& text);
    void waitFor(const std::function<bool()>& condition, const QString& what = "a condition");
    void screenshot(const QString& name);

private:
    QPoint reach(const QString& what);
    void clickInHaste(const QString& what, int times);
    [[noreturn]] void fail(const QString& problem);
    Window& window;
};

// Lets the program do what it has to do at once: events, refreshes, layout, deletions.
void settle();
// Runs the event loop until the condition holds, at most this long; tells whether it does.
bool eventually(const std::function<bool()>& condition, int ms = patience);
