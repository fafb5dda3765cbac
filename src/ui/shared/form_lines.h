#pragma once

#include "ui/shared/form.h"

#include <QList>

// The lines of a document while somebody edits them: one form for each, so that a line keeps its texts and
// its cursor when others come and go. At the end the record takes them all.
//     lines.rows([](Form<LineItem>& line, Action remove) {
//         return row({line.input(tr("Description"), &LineItem::description).grow(),
//                     line.amount(tr("Price"), &LineItem::unitPrice).width(120),
//                     iconButton("close", tr("Remove"), remove)});
//     })
template <class R> class FormLines {
public:
    FormLines(const QList<R>& stored, std::function<void()> changed)
        : changed(std::move(changed)) {
        for (const R& line : stored) all.push_back(std::make_shared<Form<R>>(line, this->changed));
    }
    FormLines(const FormLines&) = delete;

    Form<R>& add(const R& line = {}) {
        all.push_back(std::make_shared<Form<R>>(line, changed));
        somethingDone = true;
        changed();
        return *all.back();
    }
    template <class Row> Element rows(Row row) {
        Elements made;
        for (const auto& line : all) {
            const auto remove = [this, line] {
                std::erase(all, line);
                somethingDone = true;
                changed();
            };
            made.push_back(column({row(*line, Action(remove))}).key(QString::number(quintptr(line.get()))));
        }
        return column(std::move(made)).gap(14);
    }

    QList<R> values() const {
        QList<R> values;
        for (const auto& line : all) values << **line;
        return values;
    }
    bool isEmpty() const { return all.empty(); }
    // Whether all can be saved. Else the first field that is wrong says so.
    bool check() {
        return std::ranges::all_of(all, [](const auto& line) { return line->check(); });
    }
    bool hasTyped() const {
        return somethingDone || std::ranges::any_of(all, [](const auto& line) { return line->hasTyped(); });
    }

private:
    const std::function<void()> changed;
    std::vector<std::shared_ptr<Form<R>>> all;
    bool somethingDone = false;
};
