#pragma once

#include "network/json.h"

// What keeps a record that came over the network out of the shop; empty when nothing does.
std::string recordProblem(std::string_view col, std::string_view id, const Json& record);
