#pragma once

// The notes of this version, which count as seen from then on.
void showWhatsNew();
