#pragma once

// Some things only the shop's main computer may do. When it can't be reached, a short message has said so.
bool mainIsThere();

// Restoring, erasing and taking the sample away concern every computer of the shop, so they are done at the
// main one. On any other, a short message has said so.
bool isMainComputer();
