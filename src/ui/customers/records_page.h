#pragma once

#include "data/store.h"
#include "ui/kit/choices.h"
#include "ui/kit/field.h"
#include "ui/kit/focus.h"
#include "ui/kit/keys.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shop/page_keys.h"

// A page of the frame with all records of one sort: searched by typing, narrowed to a kind, and walked with
// the arrows from the search field on.
template <class R, class Kind> class RecordsPage : public View {
public:
    RecordsPage() { follow(*store); }

protected:
    virtual PageHeader header() = 0;
    virtual QString searchHint() const = 0;
    virtual Choices<Kind> kinds() const = 0;
    virtual Kind kindOf(const R& record) const = 0;
    virtual Records<R> search(const QString& typed) const = 0; // in the order of the list
    virtual Panel tile(const R& record) const = 0;
    virtual void open(const QString& id) const = 0;
    virtual Element nothingFound() = 0;

    void clearSearch() {
        query.clear();
        show({});
    }

private:
    Element build() override {
        find();
        const auto content =
            column({header().inToolbar(),
                    column({searchField(), chips(), found.empty() ? nothingFound() : tiles()}).gap(14)});
        return searchedByTyping(query, keys(), scroll(Line(content).padding(pagePadding())).with(scroller),
                                [this] {
                                    scroller.to(0);
                                    refresh();
                                });
    }

    Element searchField() {
        const auto intoList = [this] { move(0); };
        return withKeys({{Qt::Key_Down, intoList, [this] { return query.hasFocus() && !found.empty(); }}},
                        field("", query)
                            .icon("search")
                            .hint(searchHint())
                            .name("records-search")
                            .trailing(searchEnder(query, [this] { refresh(); }))
                            .onChange([this](const QString&) {
                                scroller.to(0);
                                refresh();
                            })
                            .onSubmit(intoList));
    }

    Element chips() {
        Elements all{chip(tr("All\4customers or devices"), !kind, [this] { show({}); })};
        for (const Choice<Kind>& one : kinds())
            all.push_back(chip(
                one.label, kind == one.value, [this, value = one.value] { show(value); }, one.icon));
        return wrap(std::move(all)).gap(6, 8);
    }

    Element tiles() {
        const auto row = [this](int i) {
            const R& record = *found[size_t(i)];
            return tile(record).selected(record.id == selected).key(record.id);
        };
        return focusArea(listFocus, list(int(found.size()), row).gap(10).name("records"));
    }

    void show(std::optional<Kind> wanted) {
        kind = wanted;
        refresh();
    }

    void find() {
        found = search(query.text());
        if (kind) std::erase_if(found, [this](const auto& record) { return kindOf(*record) != *kind; });
    }

    void move(int step) {
        if (!step) find(); // a scanner presses Return before the list has followed its letters
        if (found.empty()) return;
        const auto at = std::ranges::find(found, selected, [](const auto& record) { return record->id; });
        const int last = int(found.size()) - 1;
        const int to = at == found.end() ? 0 : std::clamp(int(at - found.begin()) + step, 0, last);
        selected = found[size_t(to)]->id;
        listFocus.take();
        refresh();
        scroller.revealRow("records", to);
    }

    std::vector<Key> keys() {
        const auto inList = [this] { return listFocus.isHere() || (!found.empty() && keyboardIsOnPage()); };
        const auto onSelected = [this] {
            return listFocus.isHere() &&
                   std::ranges::any_of(found, [this](const auto& one) { return one->id == selected; });
        };
        const auto openSelected = [this] { open(selected); };
        return {{Qt::Key_Down, [this] { move(1); }, inList},
                {Qt::Key_Up, [this] { move(-1); }, inList},
                {Qt::Key_Return, openSelected, onSelected},
                {Qt::Key_Enter, openSelected, onSelected}};
    }

    FieldText query;
    std::optional<Kind> kind; // none: all
    Records<R> found;         // as last looked for
    QString selected;
    Focus listFocus;
    Scroller scroller;
};
