#pragma once

#include "data/store.h"
#include "ui/kit/field.h"

#include <QKeySequence>

// What is rung up at the counter, before it is paid. It is never stored.
class Till {
public:
    struct Line {
        LineItem item;
        QString key = newId();
    };
    const std::vector<Line>& lines() const { return rung; }
    bool isEmpty() const { return rung.empty(); }
    const Line* latest() const; // the one that was rung up or counted last; none when it has gone
    QList<LineItem> items() const;
    Ref<Customer> customer() const { return store->customer(customerId); }

    void add(const PriceItem& item); // one more of it
    void addByCode(const QString& code);
    void add(const LineItem& line);
    void change(const QString& key, const LineItem& line);
    void step(const QString& key, int by); // the line goes with its last piece
    void setCustomer(const QString& id);
    void clear();

    Totals totals() const;
    double toPay(const QString& method) const;

    // Everything as it was before it was cleared.
    struct Kept {
        std::vector<Line> lines;
        QString customerId, cash;
    };
    Kept keep() const { return {rung, customerId, cash.text()}; }
    void restore(const Kept& kept); // unless something new is rung up by now

    FieldText search, cash; // the article that is looked for, and the cash that was handed over
    QString method;         // the last one that was pressed

    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changed.listen(std::move(action));
    }

private:
    std::vector<Line> rung;
    QString latestKey, customerId;
    Notifier changed;
};

// Leads from the last scan to the cash that was handed over.
inline const QKeySequence cashKey(Qt::CTRL | Qt::Key_Return);

// Whether the person may ask this price: less than the price list says is a discount. A short message has
// said why not.
bool mayCharge(const LineItem& line, const std::optional<LineItem>& before);
