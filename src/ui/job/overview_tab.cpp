#include "ui/job/overview_tab.h"
Element overviewTab(const QString&) { return {}; }
