#pragma once

#include "ui/kit/each_minute.h"
#include "ui/kit/page_header.h"
#include "ui/kit/view.h"
#include "util/time.h"

// The bar above the page: what page it is, and who works here.
class ShellToolbar : public View {
public:
    struct Options {
        PageTitle usual; // as long as the page sets none
        std::function<void()> toggleSidebar;
        bool sidebarShown = false;
    };
    ShellToolbar(std::shared_ptr<ToolbarTitle> title, Options options);
    void update(std::shared_ptr<ToolbarTitle>, Options options) { this->options = std::move(options); }
    Element build() override;

private:
    std::shared_ptr<ToolbarTitle> title;
    Options options;
};

// The bar below the page: when the data was last backed up, and by whom the work is done.
class ShellBottomBar : public View {
public:
    ShellBottomBar();
    Element build() override;

private:
    Element backupState();
    EachMinute minute{[this] { refresh(); }}; // after midnight, today's backup is yesterday's
};
QString backupText(std::optional<Time> last, Time now);
