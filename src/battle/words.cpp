/*
 * Words battle amounts and unit counts in Russian for display.
 */
#include "base/format.h"
#include "battle/battle_sim.h"

std::string BattleSim::fmt(double v) {
    constexpr double MILLION = 1e6;
    // Rounded before the comparison, so 999999.6 reads as 1.0 million and not as "1000 000".
    const double whole = math::round(v);
    if (whole >= MILLION) return text::filled("%.1f млн", whole / MILLION);
    const int n = math::to_int(whole);
    return n < 1000 ? text::filled("%d", n) : text::filled("%d %03d", n / 1000, n % 1000);
}

std::string BattleSim::units_word(int n) { return text::counted(n, "отряд", "отряда", "отрядов"); }
