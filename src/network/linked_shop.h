#pragma once

#include "data/data_file_company.h"
#include "data/store.h"
#include "network/fingerprints.h"

// The shop's records as the network needs them.
class LinkedShop {
public:
    virtual ~LinkedShop() = default;

    [[nodiscard]] virtual Notifier::Subscription listen(std::function<void()> changed) = 0;
    virtual std::vector<StoredRecord> all() = 0;
    // Every record that may have changed since the last call of this or of `all`.
    virtual std::vector<StoredRecord> touched() = 0;
    virtual Version record(const RecordKey& key) = 0;
    virtual std::vector<Version> versions(const std::vector<RecordKey>& keys) = 0; // much quicker for many
    virtual void apply(const std::vector<StoredRecord>& records) = 0;
    // All that is done to the shop within it is one change for whoever looks at it.
    virtual void edit(const std::function<void()>& work) = 0;
    // The same version as `apply` will keep it; none when it can't be read. Asked for on other threads too.
    virtual Version prepared(const RecordKey&, const Version& version) const { return version; }

    virtual Task<bool> save() = 0;     // writes the data file; false when that fails
    virtual bool readOnly() const = 0; // another program holds the data
    // What is here isn't the shop: its data file is missing, couldn't be read, or has yet to come.
    virtual bool dataIsLost() const = 0;
    virtual void dataHasCome() = 0; // from the main computer
    virtual std::optional<Time> savedAt() const = 0;
    virtual std::string companysMark() const = 0; // what `textTaken` gave for the file that was loaded

    virtual std::string name() const = 0;
    virtual std::string actor() const = 0;
    virtual void log(const QString& text) = 0;
    virtual bool mayChangeSettings(const std::string& person) const = 0;
    virtual std::string takeNumber(NumberKind kind, Time date) = 0;
    virtual void raiseCounter(const std::string& key, qint64 atLeast) = 0;
};
