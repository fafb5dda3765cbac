#pragma once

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
    void go(int page);

private:
    bool docked() const { return windowWidth() >= 1100; }
    bool sidebarShown() const;
    void toggleSidebar();
    void closeOverlay();

    Element page() const;
    Element toolbar();
    Element slidingSidebar();
    Element topBar();
    Element bottomNavigation();
    Element withMenusAndKeys(Element frame);
    void announceFailedSave();
    void offerRecoveryCode();

    int current;
    bool overlay = false, recoveryAsked = false;
    QString seenFailure;
    std::shared_ptr<ToolbarTitle> toolbarTitle = std::make_shared<ToolbarTitle>();
    Movement sidebar{*this};
};

// Shows a page of the main frame, from anywhere; nothing while there is no frame.
void shellGoTo(int page);
