#include "ui/frame/pages.h"
#include "data/store.h"
#include "ui/frame/page_views.h"

#include <algorithm>

std::vector<Destination> allDestinations() {
    struct Row {
        int index;
        const char *icon, *label;
    };
    static const Row rows[] = {
        {todayPage, "today", trLater("Today")},
        {customersPage, "people_outline", trLater("Customers")},
        {devicesPage, "devices", trLater("Devices")},
        {jobsPage, "assignment", trLater("Jobs")},
        {reportsPage, "description", trLater("Reports")},
        {settingsPage, "settings", trLater("Settings")},
        {usbPage, "usb", trLater("USB verification")},
        {priceListPage, "sell", trLater("Price list")},
        {counterPage, "point_of_sale", trLater("Counter")},
        {purchasesPage, "shopping_basket", trLater("Purchases")},
        {benchPage, "handyman", trLater("Bench")},
        {schematicsPage, "developer_board", trLater("Schematics")},
    };
    std::vector<Destination> all;
    for (const Row& row : rows)
        if (const auto page = pageView(row.index)) all.push_back({row.index, row.icon, tr(row.label), page});
    return all;
}

const Destination* destination(const std::vector<Destination>& all, int index) {
    const auto found = std::find_if(all.begin(), all.end(), [=](const auto& d) { return d.index == index; });
    return found == all.end() ? nullptr : &*found;
}

bool destinationVisible(int index) {
    if (!pageView(index)) return false;
    switch (index) {
    case reportsPage:
    case purchasesPage: return store->can(Permission::reports);
    case counterPage: return store->can(Permission::counter);
    default: return true;
    }
}

int homePage() {
    for (int index = todayPage; index <= schematicsPage; ++index)
        if (destinationVisible(index)) return index;
    return todayPage;
}

QString labelOf(JobList list) {
    switch (list) {
    case JobList::late: return tr("Late");
    case JobList::waiting: return tr("Waiting for customer");
    case JobList::ready: return tr("Ready to collect");
    }
    return {};
}

int jobListCount(JobList list) {
    return int(std::count_if(store->jobs.begin(), store->jobs.end(), [list](const auto& job) {
        switch (list) {
        case JobList::late: return job->status < JobStatus::ready && job->isLate();
        case JobList::waiting: return job->status == JobStatus::awaitingApproval;
        case JobList::ready: return job->status == JobStatus::ready;
        }
        return false;
    }));
}

std::vector<SidebarGroup> sidebarGroups() {
    std::vector<SidebarGroup> groups = {
        {"", {{todayPage}}},
        {tr("Repairs"),
         {{jobsPage}, {jobsPage, JobList::late}, {jobsPage, JobList::waiting}, {jobsPage, JobList::ready}}},
        {tr("Front desk"), {{counterPage}, {customersPage}, {devicesPage}}},
        {tr("Business\4purchases, prices and reports"), {{purchasesPage}, {priceListPage}, {reportsPage}}},
        {tr("Tools"), {{benchPage}, {schematicsPage}, {usbPage}}},
    };
    for (auto& group : groups)
        std::erase_if(group.items, [](const SidebarItem& item) { return !destinationVisible(item.page); });
    std::erase_if(groups, [](const SidebarGroup& group) { return group.items.empty(); });
    return groups;
}
