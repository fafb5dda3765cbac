#include "ui/frame/pages.h"
#include "data/store.h"
#include "ui/bench/benches_page.h"
#include "ui/bench/schematics_page.h"
#include "ui/counter/counter_page.h"
#include "ui/customers/customers_page.h"
#include "ui/customers/devices_page.h"
#include "ui/frame/shortcuts.h"
#include "ui/frame/update_notice.h"
#include "ui/jobs/jobs_page.h"
#include "ui/probing/usb_page.h"
#include "ui/purchases/purchases_page.h"
#include "ui/reports/reports_page.h"
#include "ui/settings/settings_page.h"
#include "ui/stock/price_list_page.h"
#include "ui/today/today_page.h"

template <class Page> static Element make() { return view<Page>(); }
static Element makeToday() { return view<TodayPage>(view<UpdateNotice>()); }

static const char *const alone = "", *const repairs = trLater("Repairs"),
                         *const frontDesk = trLater("Front desk"),
                         *const business = trLater("Business\4purchases, prices and reports"),
                         *const tools = trLater("Tools"), *const atTheFoot = nullptr;

static const PageRow rows[] = {
    {.page = todayPage,
     .group = alone,
     .icon = "today",
     .label = trLater("Today"),
     .make = makeToday,
     .key = Qt::Key_1,
     .inMenu = true,
     .inNarrowBar = true},
    {.page = jobsPage,
     .group = repairs,
     .icon = "assignment",
     .label = trLater("Jobs"),
     .make = make<JobsPage>,
     .key = Qt::Key_2,
     .inMenu = true,
     .inNarrowBar = true},
    {.page = counterPage,
     .group = frontDesk,
     .icon = "point_of_sale",
     .label = trLater("Counter"),
     .make = make<CounterPage>,
     .key = Qt::Key_3,
     .inMenu = true,
     .inNarrowBar = true,
     .needs = Permission::counter},
    {.page = customersPage,
     .group = frontDesk,
     .icon = "people_outline",
     .label = trLater("Customers"),
     .make = make<CustomersPage>,
     .key = Qt::Key_4,
     .inMenu = true,
     .inNarrowBar = true},
    {.page = devicesPage,
     .group = frontDesk,
     .icon = "devices",
     .label = trLater("Devices"),
     .make = make<DevicesPage>,
     .key = Qt::Key_5,
     .inMenu = true},
    {.page = purchasesPage,
     .group = business,
     .icon = "shopping_basket",
     .label = trLater("Purchases"),
     .make = make<PurchasesPage>,
     .needs = Permission::reports,
     .inSidebar = trLater("Purchases & stock")},
    {.page = priceListPage,
     .group = business,
     .icon = "sell",
     .label = trLater("Price list"),
     .make = make<PriceListPage>},
    {.page = reportsPage,
     .group = business,
     .icon = "description",
     .label = trLater("Reports"),
     .make = make<ReportsPage>,
     .needs = Permission::reports},
    {.page = benchPage,
     .group = tools,
     .icon = "handyman",
     .label = trLater("Bench"),
     .make = make<BenchesPage>,
     .inMenu = true},
    {.page = schematicsPage,
     .group = tools,
     .icon = "developer_board",
     .label = trLater("Schematics"),
     .make = make<SchematicsPage>,
     .inMenu = true},
    {.page = usbPage,
     .group = tools,
     .icon = "usb",
     .label = trLater("USB verification"),
     .make = make<UsbPage>},
    {.page = settingsPage,
     .group = atTheFoot,
     .icon = "settings",
     .label = trLater("Settings"),
     .make = make<SettingsPage>,
     .key = Qt::Key_Comma},
};

std::span<const PageRow> allPages() { return rows; }

std::vector<const PageRow*> visiblePages() {
    std::vector<const PageRow*> visible;
    for (const PageRow& row : allPages())
        if (!row.needs || store->can(*row.needs)) visible.push_back(&row);
    return visible;
}

const PageRow& pageOrHome(PageIndex page) {
    const auto visible = visiblePages();
    const auto wanted = std::ranges::find(visible, page, &PageRow::page);
    return wanted == visible.end() ? *visible.front() : **wanted;
}

QKeySequence keyOf(const PageRow& page) { return page.key ? appKey(page.key) : QKeySequence(); }
