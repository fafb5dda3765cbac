#include "app/start.h"

int main(int argc, char** argv) { return startQuelmo(argc, argv); }
