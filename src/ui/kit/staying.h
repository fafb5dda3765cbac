#pragma once

#include "ui/kit/element.h"

#include <functional>

struct StayingSpec : Spec {
    std::function<Element()> make;
    bool shown = false;
    QString title;
    std::unique_ptr<Node> create() const override;
};

// A page or tab that stays as it is while another is shown: with what was typed, chosen and scrolled there.
// It is made when it is first shown, and built again when it comes back. Put them all into one stack():
//     stack({staying(tab == Tab::notes, [&] { return view<NotesTab>(id); }),
//            staying(tab == Tab::money, [&] { return view<MoneyTab>(id); })})
class Staying : public Made<Staying, StayingSpec> {
public:
    Staying(bool shown, std::function<Element()> make) {
        data().shown = shown, data().make = std::move(make);
    }
    // For a whole page: the keyboard comes with it, and a screen reader says which page that is.
    Staying& page(const QString& title) {
        return set([&] { data().title = title; });
    }
};
inline Staying staying(bool shown, std::function<Element()> make) { return {shown, std::move(make)}; }
