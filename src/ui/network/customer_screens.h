#pragma once

// Where the browsers of screens and tablets find the pages for customers.
void showCustomerScreens();
