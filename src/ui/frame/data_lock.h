#pragma once

#include "ui/kit/view.h"

// A page, or why nothing can be changed on it now: another computer has the shop's data open.
class DataLockGuard : public View {
public:
    explicit DataLockGuard(Element page);
    void update(Element page) { this->page = std::move(page); }
    Element build() override;

private:
    Element lockBanner();
    Task<> reload();
    Element page;
};
