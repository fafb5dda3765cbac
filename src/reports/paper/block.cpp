#include "reports/paper/block.h"

namespace paper {

Broken Block::breakAt(double, Room) const { return {nullptr, shared_from_this()}; }

} // namespace paper
