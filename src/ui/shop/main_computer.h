#pragma once

// Some things only the shop's main computer may do. When it can't be reached, a short message has said so.
bool mainIsThere();
