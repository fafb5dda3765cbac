#pragma once

#include "data/store.h"

// The customers whose name, contact person, e-mail or phone number holds what was typed, the first ones by
// name.
Records<Customer> matchCustomers(const QString& typed, int limit = 6);
