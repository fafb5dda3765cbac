#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/job.h"
#include "reports/issuer.h"
#include "reports/paper/code.h"
#include "reports/paper/layout.h"
#include "reports/paper/picture.h"
#include "reports/paper/text.h"

#include <optional>

// A job with its customer and its device, as copies; either may be gone.
struct JobRecords {
    Job job;
    std::optional<Customer> customer;
    std::optional<Device> device;
};

// The blocks that job documents share.
namespace paper {

BlockPtr heading(const QString& text);
BlockPtr tableCell(const QString& text, Align align = Align::left, bool bold = false);
BlockPtr titledBox(const QString& title, Blocks blocks);
// Nothing at all when the value is blank.
BlockPtr labelled(const QString& label, const QString& value);
BlockPtr sumRow(const QString& label, const QString& amount, const TextStyle& style = {});
BlockPtr tick(const QString& text);

BlockPtr lineTable(const QList<LineItem>& lines);
// The line table of a job and its sums.
BlockPtr linesWithSums(const Job& job, const AppSettings& settings);

BlockPtr customerBox(const std::optional<Customer>& customer, const AppSettings& settings,
                     const QString& title);
BlockPtr deviceBox(const std::optional<Device>& device);

struct Signature {
    QString caption;
    std::optional<QString> file = {};
    std::optional<Time> at = {};
};
BlockPtr signature(const Signature& signature, const Issuer& issuer);

} // namespace paper
