#pragma once

#include "network/linked_shop.h"

// The program's own shop, as the network sees it. Records that nobody touched cost nothing: they are told
// apart by their addresses, and written as JSON only when they travel.
class StoreShop : public LinkedShop {
public:
    explicit StoreShop(AppStore& store); // soon after the store was opened

    Notifier::Subscription listen(std::function<void()> changed) override {
        return store.listen(std::move(changed));
    }
    std::vector<StoredRecord> all() override;
    std::vector<StoredRecord> touched() override;
    Version record(const RecordKey& key) override;
    std::vector<Version> versions(const std::vector<RecordKey>& keys) override;
    void apply(const std::vector<StoredRecord>& records) override;
    void edit(const std::function<void()>& work) override;
    Version prepared(const RecordKey& key, const Version& version) const override;

    Task<bool> save() override;
    bool readOnly() const override { return store.readOnly(); }
    bool dataIsLost() const override { return store.dataWasLost(); }
    void dataHasCome() override { store.startAfresh(); }
    std::optional<Time> savedAt() const override { return store.savedAt(); }
    std::string companysMark() const override { return store.companysMark().toStdString(); }

    std::string name() const override { return store.settings.businessName.toStdString(); }
    std::string actor() const override { return store.actor().toStdString(); }
    void log(const QString& text) override;
    bool mayChangeSettings(const std::string& person) const override;
    std::string takeNumber(NumberKind kind, Time date) override;
    void raiseCounter(const std::string& key, qint64 atLeast) override;

private:
    const std::string& idOf(const Ref<ActivityEntry>& entry);
    template <class T> std::string idOf(const Ref<T>& record) { return record->id.toStdString(); }
    template <class T> std::optional<size_t> placeOf(const Records<T>& list, const std::string& id);
    // Looks many records up at once: a look at the whole list is cheaper then than a search for each.
    template <class T>
    std::function<std::optional<size_t>(const std::string&)> finder(const Records<T>& list, size_t count);
    template <class T> void apply(Records<T>& list, const std::vector<const StoredRecord*>& records);

    AppStore& store;
    ShopData last; // the shop as it was last looked at
    std::shared_ptr<const AppSettings> settings;
    // Lines of the activity log have no id of their own: theirs is a digest, made once.
    std::unordered_map<const ActivityEntry*, std::pair<Ref<ActivityEntry>, std::string>> activityIds;
    RecordIndexes indexes;
};
