#include "ui/kit/page_header.h"
#include "ui/kit/in_place.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

#include <QCoreApplication>
#include <QTimer>

namespace {

class ToolbarScopeNode : public Wrapper {
public:
    std::shared_ptr<ToolbarTitle> toolbar;

private:
    void apply(const Spec& now, const Spec*) override {
        const auto& a = static_cast<const ToolbarScopeSpec&>(now);
        toolbar = a.toolbar;
        wrap(a.child);
    }
};

Element wholeHeader(const PageTitle& title, const Elements& actions) {
    Elements words;
    if (!title.subtitle.isEmpty()) words = {text(title.subtitle).color(theme::secondary), space(4)};
    words.push_back(heading(title.title).font(28, theme::medium, -0.6).lineHeight(1.1));
    Elements parts{column(std::move(words))};
    if (!actions.empty()) parts.push_back(wrap(actions));
    return padded({0, 0, 0, 20}, wrap(std::move(parts)).gap(16, 12).along(Along::between));
}

class PageHeaderNode : public Wrapper {
    void apply(const Spec& now, const Spec*) override {
        const auto& a = static_cast<const PageHeaderSpec&>(now);
        auto* scope = a.inToolbar ? ancestor<ToolbarScopeNode>() : nullptr;
        if (!scope || !scope->toolbar) return wrap(wholeHeader(a.title, a.actions));
        publish(scope->toolbar, a.title);
        wrap(a.actions.empty() ? Element() : padded({0, 0, 0, 16}, ::wrap(a.actions).along(Along::end)));
    }

    // The toolbar may be in the middle of being built itself.
    void publish(const std::shared_ptr<ToolbarTitle>& toolbar, const PageTitle& title) {
        if (toolbar->title() == title) return;
        QTimer::singleShot(0, QCoreApplication::instance(), [toolbar, title, here = std::weak_ptr(standing)] {
            if (!here.expired()) toolbar->set(title);
        });
    }
    std::shared_ptr<bool> standing = std::make_shared<bool>(true);
};

} // namespace

std::unique_ptr<Node> ToolbarScopeSpec::create() const { return std::make_unique<ToolbarScopeNode>(); }
std::unique_ptr<Node> PageHeaderSpec::create() const { return std::make_unique<PageHeaderNode>(); }
