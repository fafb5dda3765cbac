#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/job.h"
#include "reports/document_blocks.h"

// A job with its customer and its device, as copies; either may be gone.
struct JobRecords {
    Job job;
    std::optional<Customer> customer;
    std::optional<Device> device;
};

namespace paper {

enum class ContactOrder { addressFirst, phoneFirst };
BlockPtr customerBox(const std::optional<Customer>& customer, const AppSettings& settings,
                     const QString& title, ContactOrder order = ContactOrder::addressFirst);
BlockPtr deviceBox(const std::optional<Device>& device);

} // namespace paper
