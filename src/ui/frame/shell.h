#pragma once

#include "ui/frame/menu_bar.h"
#include "ui/frame/pages.h"
#include "ui/kit/page_header.h"
#include "ui/kit/slide.h"
#include "ui/kit/view.h"

// The main frame: one page at a time, with the sidebar, toolbar and status bar around it.
class Shell : public View {
public:
    Shell();
    ~Shell() override;
    Element build() override;
    static void show(PageIndex page); // nothing while there is no frame

private:
    bool docked() const { return windowWidth() >= 1100; }
    bool sidebarShown() const;
    void toggleSidebar();
    void closeOverlay();

    void go(PageIndex page);
    Element pages() const;
    Element toolbar();
    Element slidingSidebar();
    Element topBar();
    Element bottomNavigation();
    Element withMenusAndKeys(Element frame);
    std::vector<CommandMenu> menus();
    void changed();
    void announceFailedSave();
    void offerRecoveryCode();

    PageIndex current;
    bool overlay = false, recoveryAsked = false;
    QString seenFailure;
    std::shared_ptr<ToolbarTitle> toolbarTitle = std::make_shared<ToolbarTitle>();
    Movement sidebar{*this};
};
