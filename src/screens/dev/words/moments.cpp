#include "engine/frames.h"
#include "screens/dev/player.h"
#include "screens/dev/words/approach_demo.h"
#include "screens/dev/words/deeds.h"

namespace {

using dev::Player;
using dev::Said;

void approach(Player& player, const Said&) {
    Shell& shell = player.screen.parts();
    player.started.add(dev::approach_demo(shell, shell.hud));
}

void received(Player& player, const Said&) {
    const Reward chest{{RewardKind::food, 12'000.0},
                       {RewardKind::wood, 12'000.0},
                       {RewardKind::speedup_60, 2.0},
                       {RewardKind::medal, 3.0},
                       {RewardKind::key_gold, 1.0}};
    player.screen.parts().guide.show_received(chest, "Сундук 80 очков");
}

Task<> move_city(Player& player) {
    constexpr double SEEN_FIRST = 2;
    constexpr Vec2 CAME_FROM{-9, 4};
    co_await frames::after(SEEN_FIRST);
    player.screen.map_view().play_move(player.game().home_pos() + CAME_FROM);
}

constexpr struct {
    std::string_view name;
    void (*go_on)(Player&, const Said&);
} MOMENTS[] = {
    {"approach", &approach},
    {"received", &received},
    {"rally_rep", [](Player& player, const Said&) { player.started.add(dev::report_rally(player)); }},
    {"z305", [](Player& player, const Said&) { player.started.add(dev::play_series(player)); }},
    {"wall_move", [](Player& player, const Said&) { player.started.add(move_city(player)); }},
};

}  // namespace

std::vector<std::string_view> dev::moments() {
    std::vector<std::string_view> names;
    for (const staging::State& state : staging::states()) names.push_back(state.name);
    for (const auto& moment : MOMENTS)
        if (std::ranges::count(names, moment.name) == 0) names.push_back(moment.name);
    return names;
}

void dev::go_on(Player& player, const Said& said) {
    if (!player.game().is_offline()) return;
    for (const auto& [name, go_on] : MOMENTS)
        if (name == said.text()) go_on(player, said);
}
