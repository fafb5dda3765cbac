#pragma once

// Amounts that differ by no more than this are equal; money is owed, paid or left only above it.
inline constexpr double moneyTolerance = 0.004;

// To whole cents by the exact value of the double, halves away from zero: 0.125 gives 0.13, but 2.675,
// which is stored slightly below, gives 2.67.
double roundToCents(double amount);

// Adds money that came in, or went out. When nothing is left the sum is 0, never a trace of the fractions,
// which would be shown as -0,00.
void addMoney(double& sum, double amount);

// To the smallest coin that the shop takes, where cash changes hands. No step, no rounding.
double roundCash(double amount, double step);
