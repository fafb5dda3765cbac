#include "ui/frame/page_views.h"
#include "ui/frame/pages.h"
#include "ui/jobs/jobs_page.h"
#include "ui/settings/settings_page.h"

std::function<Element()> pageView(int index) {
    switch (index) {
    case jobsPage: return [] { return view<JobsPage>(); };
    case settingsPage: return [] { return view<SettingsPage>(); };
    default: return nullptr;
    }
}
