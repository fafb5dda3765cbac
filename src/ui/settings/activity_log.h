#pragma once

// Who did what, the newest first.
void showActivityLog();
