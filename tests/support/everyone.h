#pragma once

class Window;

// Once in each screen's tests: whether it can be used by people who can't see it, who have no mouse, or who
// see poorly, with texts of the usual size and half as large again. It fails for a text that is never said, a
// control without a name, a control that the Tab key doesn't reach, a focus that can't be seen, a text that
// is too faint or cut off below, and a control that is hard to hit.
void expectEveryoneCanUse(Window& window);
