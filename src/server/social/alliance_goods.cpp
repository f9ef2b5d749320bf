#include "server/social/alliance_goods.h"

#include <algorithm>

std::string Technology::text(int level) const {
    return gain + std::to_string(math::to_int(math::round(per_level * 100 * level))) + '%';
}

std::span<const Technology> alliance_goods::technologies() {
    static const std::array ALL{
        Technology{"build", "Общая стройка", "build", "стройка быстрее на ", {Bonus::build_speed}, 0.02},
        Technology{"roads", "Дороги альянса", "cavalry", "марш быстрее на ", {Bonus::march_speed}, 0.02},
        Technology{"craft",
                   "Ремёсла",
                   "food",
                   "выработка ресурсов в городе +",
                   {Bonus::food_prod, Bonus::wood_prod, Bonus::stone_prod, Bonus::gold_prod},
                   0.03},
        Technology{"trade", "Торговый союз", "gold", "налог рынка ниже на ", {Bonus::tax_cut}, 0.01}};
    return ALL;
}

const Technology* alliance_goods::technology(Id id) {
    const auto found = std::ranges::find(technologies(), id, &Technology::id);
    return found == technologies().end() ? nullptr : &*found;
}

std::int64_t alliance_goods::points_for_next(int level) {
    constexpr std::array<std::int64_t, Technology::LEVELS> NEED{200, 500, 1000, 2000, 4000};
    return level < Technology::LEVELS ? NEED.at(static_cast<std::size_t>(level)) : 0;
}

const std::vector<AllianceSocialView::Item>& alliance_goods::shop() {
    static const std::vector<AllianceSocialView::Item> SHOP{
        {"sp5", "Ускоритель 5 мин", 20, {{RewardKind::speedup_5, 1}}},
        {"sp60", "Ускоритель 60 мин", 120, {{RewardKind::speedup_60, 1}}},
        {"food", "Еда 10 000", 40, {{RewardKind::food, 10000}}},
        {"wood", "Дерево 10 000", 40, {{RewardKind::wood, 10000}}},
        {"medal", "Медаль героя", 200, {{RewardKind::medal, 1}}}};
    return SHOP;
}

Reward alliance_goods::chest(int level) {
    Reward chest{{RewardKind::food, 3000.0 * level},
                 {RewardKind::wood, 3000.0 * level},
                 {RewardKind::gold, 500.0 * level}};
    if (level >= 2) chest.add(RewardKind::speedup_15, 1);
    if (level >= 4) chest.add(RewardKind::medal, 1);
    return chest;
}

std::int64_t alliance_goods::exp_for_next(int level) {
    constexpr std::array<std::int64_t, 6> LEVELS{0, 100, 300, 600, 1000, 1600};
    return level < std::ssize(LEVELS) ? LEVELS.at(static_cast<std::size_t>(level)) : 0;
}
