#pragma once

// Whether Quelmo opens by itself when the person logs in to this computer. Throws what keeps the system from
// doing so; a system that knows nothing of the kind is left as it is.
void startWithComputer(bool on);

// Macs slow down a program whose window is closed, while the other computers wait for its answers.
void stayAwake();
