#pragma once

class AppStore;

// Adds a small shop to try everything with: customers, jobs at every stage, stock, sales, purchases. What it
// adds is noted in the settings, so that AppStore::removeDemoData can take it out again.
void loadDemoData(AppStore& store);
