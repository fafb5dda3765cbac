#pragma once

// Starts the program's main window and returns when the person has quit.
int startQuelmo(int argc, char** argv);
