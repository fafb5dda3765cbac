#pragma once

#include "ui/kit/element.h"

#include <QString>
#include <functional>
#include <optional>
#include <vector>

// The pages of the main frame. Their numbers are fixed: other screens ask for them.
enum PageIndex {
    todayPage,
    customersPage,
    devicesPage,
    jobsPage,
    reportsPage,
    settingsPage,
    usbPage,
    priceListPage,
    counterPage,
    purchasesPage,
    benchPage,
    schematicsPage,
};

struct Destination {
    int index;
    QString icon, label;
    std::function<Element()> page;
};
// In the language of this moment.
std::vector<Destination> allDestinations();
const Destination* destination(const std::vector<Destination>& all, int index);
bool destinationVisible(int index); // for who is signed in
int homePage();

enum class JobList { late, waiting, ready };
QString labelOf(JobList list);
int jobListCount(JobList list);

struct SidebarItem {
    int page;
    std::optional<JobList> list = {};
};
struct SidebarGroup {
    QString title;
    std::vector<SidebarItem> items;
};
std::vector<SidebarGroup> sidebarGroups();
