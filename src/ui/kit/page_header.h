#pragma once

#include "ui/kit/element.h"
#include "util/notifier.h"

#include <QString>
#include <optional>

struct PageTitle {
    QString title, subtitle;
    bool operator==(const PageTitle&) const = default;
};

// The heading in the frame's toolbar, which the page shown there sets.
class ToolbarTitle {
public:
    const std::optional<PageTitle>& title() const { return now; }
    void set(std::optional<PageTitle> title) {
        if (now == title) return;
        now = std::move(title);
        changed.notify();
    }
    Notifier changed;

private:
    std::optional<PageTitle> now;
};

struct ToolbarScopeSpec : Spec {
    std::shared_ptr<ToolbarTitle> toolbar;
    Element child;
    std::unique_ptr<Node> create() const override;
};
// Hands the toolbar's heading to the pages below.
class ToolbarScope : public Made<ToolbarScope, ToolbarScopeSpec> {
public:
    ToolbarScope(std::shared_ptr<ToolbarTitle> toolbar, Element child) {
        data().toolbar = std::move(toolbar), data().child = std::move(child);
    }
};
inline ToolbarScope toolbarScope(std::shared_ptr<ToolbarTitle> toolbar, Element child) {
    return {std::move(toolbar), std::move(child)};
}

struct PageHeaderSpec : Spec {
    PageTitle title;
    Elements actions;
    bool inToolbar = false;
    std::unique_ptr<Node> create() const override;
};

// A page's title and what can be done there.
class PageHeader : public Made<PageHeader, PageHeaderSpec> {
public:
    PageHeader(const QString& title, const QString& subtitle, Elements actions) {
        data().title = {title, subtitle}, data().actions = std::move(actions);
    }
    // For pages of the frame: its toolbar shows the title where there is one.
    PageHeader& inToolbar(bool v = true) {
        return set([&] { data().inToolbar = v; });
    }
};
inline PageHeader pageHeader(const QString& title, const QString& subtitle = {}, Elements actions = {}) {
    return {title, subtitle, std::move(actions)};
}
