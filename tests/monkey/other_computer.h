#pragma once

// Another computer of the shop, which changes the data under everybody's hands.

void news();                   // one change
void openElsewhere(bool open); // the shop's data, so that it can only be read here
void signIn();
void prepareShop(); // with sample data, to which restoreShop() comes back
void restoreShop();
