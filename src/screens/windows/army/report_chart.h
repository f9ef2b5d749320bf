#pragma once

#include <memory>
#include <vector>

#include "engine/control.h"
#include "game/march/battle_report.h"

/// Both sides of a battle, second by second.
struct ReportChart {
    std::vector<double> own, enemy;  ///< a behemoth's is its health
    bool is_boss = false;
    double boss_health = 0;  ///< when it is unhurt
    bool has_tail = false;   ///< the last own point is from after the battle: the lightly wounded are back

    /// The upper ends of both scales.
    double own_top() const;
    double enemy_top() const;
};

/// Nothing for a battle of which fewer than two moments are known.
std::optional<ReportChart> report_chart(const Report& report);

namespace UI {

std::unique_ptr<Control> chart(ReportChart chart);

}  // namespace UI
