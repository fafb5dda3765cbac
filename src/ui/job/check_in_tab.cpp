#include "ui/job/check_in_tab.h"
Element checkInTab(const QString&) { return {}; }
