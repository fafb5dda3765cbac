#pragma once

#include "ui/kit/element.h"

// The invoices that cover several jobs of a customer, on the customer's page; nothing without any.
Element combinedInvoices(const QString& customerId);
