#pragma once

// Tells assistive technology what the kit's own controls are, what they say and how to use them.
void installAccessibility();
