#pragma once

#include "models/activity_entry.h"
#include "models/appointment.h"
#include "models/cash_up.h"
#include "models/combined_invoice.h"
#include "models/customer.h"
#include "models/device.h"
#include "models/gift_card.h"
#include "models/job.h"
#include "models/manual_entry.h"
#include "models/price_item.h"
#include "models/purchase.h"
#include "models/purchase_order.h"
#include "models/records.h"
#include "models/sale.h"
#include "models/self_check_in.h"
#include "models/settings.h"
#include "models/time_entry.h"
#include "models/today_note.h"
#include "models/used_device.h"

#include <functional>
#include <string>

class BigJson;

// Everything that the shop knows: what the data file, backups and the other computers of the shop hold.
struct ShopData {
    AppSettings settings;
    Records<Customer> customers;
    Records<Device> devices;
    Records<Job> jobs;
    Records<PriceItem> items;
    Records<Sale> sales;
    Records<CashUp> cashUps;
    Records<Purchase> purchases;
    Records<CombinedInvoice> invoices;
    Records<ActivityEntry> activity; // oldest first
    Records<ManualEntry> manuals;
    Records<PurchaseOrder> orders;
    Records<TimeEntry> timeEntries;
    Records<TodayNote> todayNotes;
    Records<GiftCard> giftCards;
    Records<UsedDevice> usedDevices;
    Records<Appointment> appointments;
    Records<SelfCheckIn> selfCheckIns;

    // Calls visit(key, list) for the seventeen lists, in the order of the file.
    template <class Data, class Visit> static void eachList(Data& data, Visit&& visit) {
        visit("customers", data.customers);
        visit("devices", data.devices);
        visit("jobs", data.jobs);
        visit("items", data.items);
        visit("sales", data.sales);
        visit("cashUps", data.cashUps);
        visit("purchases", data.purchases);
        visit("invoices", data.invoices);
        visit("activity", data.activity);
        visit("manuals", data.manuals);
        visit("orders", data.orders);
        visit("timeEntries", data.timeEntries);
        visit("todayNotes", data.todayNotes);
        visit("giftCards", data.giftCards);
        visit("usedDevices", data.usedDevices);
        visit("appointments", data.appointments);
        visit("selfCheckIns", data.selfCheckIns);
    }
    // The list of the records of one kind: listOf<Job>().
    template <class T> const Records<T>& listOf() const {
        const Records<T>* found = nullptr;
        eachList(*this, [&](const char*, const auto& list) {
            if constexpr (std::is_same_v<decltype(list), const Records<T>&>) found = &list;
        });
        return *found;
    }
    template <class T> Records<T>& listOf() {
        return const_cast<Records<T>&>(std::as_const(*this).listOf<T>());
    }
};

// The shop's data at one moment, with where it comes from: the text of a data file.
struct ShopDocument {
    std::optional<Time> savedAt;
    QString device, deviceId, writeId;
    ShopData data;
    int sameIds = 0; // records that had the id of one before them, and got a new one when they were read

    // Throws UnreadableData.
    static ShopDocument read(const BigJson& json);

    std::string text(WriteOptions options = {}) const;
    // Hands over the same text in pieces of about a megabyte.
    void writeTo(const std::function<void(std::string_view)>& write, WriteOptions options = {}) const;
};
