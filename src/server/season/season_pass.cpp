#include "server/season/season_pass.h"

#include "base/format.h"
#include "game/progress/rewards.h"

void SeasonPass::turn(std::int64_t t) {
    if (t < record_.end) return;
    record_ = {pass::season_at(t)};
}

void SeasonPass::add(Id uid, std::int64_t points) {
    record_.points[uid] += points;
    realm_.unsaved.add(uid);
}

bool SeasonPass::claim(GameState& player, int level) {
    if (level < 1 || level > pass::LEVELS) return false;
    if (record_.points.get(player.uid) < pass::points_for(level)) return false;
    std::vector<int>& claimed = record_.claimed[player.uid];
    if (std::ranges::count(claimed, level) > 0) return false;
    claimed.push_back(level);
    const std::string given = rules::give_reward(player, pass::reward(level));
    player.touch();
    realm_.alert(player.uid, text::filled("Пропуск, уровень %d: %s", level, given));
    return true;
}

PassView SeasonPass::view(const GameState& player) const {
    static const SharedList<PassView::Level> LEVELS = [] {
        std::vector<PassView::Level> levels;
        for (int level = 1; level <= pass::LEVELS; ++level)
            levels.push_back({level, pass::points_for(level), pass::reward(level)});
        return levels;
    }();
    return {.number = static_cast<int>(record_.number) + 1,
            .end = record_.end,
            .points = record_.points.get(player.uid),
            .per_level = pass::POINTS_PER_LEVEL,
            .levels = LEVELS,
            .claimed = record_.claimed.get(player.uid)};
}
