#pragma once

#include <QList>
#include <QString>
#include <memory>

// The lines of a purchase or an order while somebody edits them on a copy. Each is held by itself, so that
// what was begun on one never meets another that has moved to its place.
template <class R> class EditedLines {
public:
    using Line = std::shared_ptr<R>;

    explicit EditedLines(const QList<R>& stored) { follow(stored); }

    // What nobody has edited yet is as the shop has it.
    void follow(const QList<R>& stored) {
        if (edited) return;
        all.resize(stored.size());
        for (qsizetype i = 0; i < stored.size(); ++i) {
            if (all[i])
                *all[i] = stored[i];
            else
                all[i] = std::make_shared<R>(stored[i]);
        }
    }
    void add(const R& line) { all << std::make_shared<R>(line), edited = true; }
    void change(const Line& line, const R& now) { *line = now, edited = true; }
    void remove(const Line& line) { all.removeOne(line), edited = true; }
    void clear() { all.clear(), edited = true; }
    void wereStored() { edited = false; }

    const QList<Line>& lines() const { return all; }
    QList<R> values() const {
        QList<R> values;
        for (const Line& line : all) values << *line;
        return values;
    }
    bool isEmpty() const { return all.isEmpty(); }
    bool isEdited() const { return edited; }
    static QString keyOf(const Line& line) { return QString::number(quintptr(line.get())); }

private:
    QList<Line> all;
    bool edited = false;
};
