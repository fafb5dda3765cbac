#pragma once

// How long tests wait for what has to come, in milliseconds: enough for a PIN to be hashed under the
// sanitizers on a machine with eight times the work it can do.
constexpr int patience = 60'000;
