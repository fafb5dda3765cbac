#pragma once

class AppStore;

// Of a shop whose data was lost: there was no file. Else there was one that couldn't be read, and it is kept.
bool dataFileWasMissing(const AppStore& shop);
