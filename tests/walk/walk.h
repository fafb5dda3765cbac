#pragma once

#include "support/user.h"
#include "util/task.h"
#include "walk/english.h"

#include <functional>
#include <map>

class Layer;
class Node;
class Window;

// Goes through the program, takes a picture of everything, and notes what is cut or still English.
class Walk {
public:
    Walk(Window& window, const QString& language, const QString& folder);

    void meetSetup();
    void meetScreens();
    void makePapers();
    int writeReport() const; // the number of faults

private:
    // --- What there is to see: screens.cpp ---
    void meetPages();
    void meetSettings();
    void meetJobs();
    void meetJobDialogs();
    void meetCounterDialogs();
    void meetStockDialogs();
    void meetCustomerDialogs();
    void meetFrame();
    void meetTheRest();

    // --- How it is looked at ---
    void look(const QString& name); // with what has to be scrolled to
    void opened(const QString& name, std::function<Task<>()> flow, int loading = 60); // milliseconds
    void clicked(const QString& name, const QString& what);                           // opens something
    void leaveAll();
    void attempt(const QString& name, const std::function<void()>& step);
    void paper(const QString& name, Task<QByteArray> made);

    // --- What is wrong there ---
    void check(const QString& screen);
    void checkText(const QString& screen, const Node& node);
    void note(const QString& kind, const QString& text, const QString& screen);

    Window& window;
    User user;
    English english;
    const QString folder;
    int count = 0;
    std::map<QString, std::map<QString, QStringList>> faults; // by kind and text: the screens
};
