#pragma once

// The licences of the outside software that the program contains.
void showNotices();
