#include "reports/paper/block.h"

namespace paper {

// At the top of a page a block is as well placed as it can be. What is still too high is cut, and nothing
// else.
Broken Block::breakAt(double, Room room) const {
    if (room.left >= room.page) return {shared_from_this(), nullptr};
    return {nullptr, shared_from_this()};
}

} // namespace paper
