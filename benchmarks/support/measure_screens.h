#pragma once

#include <functional>

class AppStore;
class Window;

// The whole program of a benchmark of screens: its window, on a shop in a folder of its own.
int measureScreens(int argc, char** argv, const std::function<void(AppStore&)>& fillShop,
                   const std::function<void(Window&)>& measure);

// Lets the program do what it has to do at once, painting included.
void turn();
