#pragma once

// Puts every screen behind its door.
void hangDoors();
