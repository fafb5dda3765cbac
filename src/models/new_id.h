#pragma once

#include <QString>

// An id for a new record, unique in the shop and among its computers: ten digits of time, then chance.
QString newId();
