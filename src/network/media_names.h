#pragma once

#include "data/shop_data.h"

// The files of the media folder that a record names; those whose names aren't safe are left out.
QStringList mediaNames(const Job& job);
QStringList mediaNames(const ManualEntry& manual);
QStringList mediaNames(const Purchase& purchase);
QStringList mediaNames(const UsedDevice& device);
QStringList mediaNames(const AppSettings& settings);
template <class T> QStringList mediaNames(const T&) { return {}; } // no other record has any
QStringList mediaNamesIn(std::string_view col, const std::string& record);
