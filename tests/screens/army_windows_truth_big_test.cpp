#include <gtest/gtest.h>

#include "base/format.h"
#include "base/random.h"
#include "game/march/fights.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "screens/dev/stage.h"
#include "screens/windows/army/list.h"
#include "tests/screens/player.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, ARCHER{TroopType::archer, 1};

std::vector<Id> targets(const GameState& game) {
    std::vector<Id> ids;
    for (const ObjectKind kind : {ObjectKind::camp, ObjectKind::roam, ObjectKind::mana, ObjectKind::node,
                                  ObjectKind::ruins, ObjectKind::ai, ObjectKind::boss})
        for (const MapObject* const object : game.kingdom->objects.of(kind)) ids.push_back(object->id);
    return ids;
}

MarchKind deed(ObjectKind kind) {
    if (kind == ObjectKind::mana || kind == ObjectKind::node) return MarchKind::gather;
    return kind == ObjectKind::ruins ? MarchKind::ruins : MarchKind::attack;
}

}  // namespace

/// What the button says before an army is sent is what happens when it is pressed.
TEST(march_window, keeps_its_word_for_every_target) {
    use_data(Data::load("data"));
    dev::Stage stage{session_app()};
    for (const Race race : RACE_KEYS) {
        dev::Player& player = stage.alone({"race=" + std::string(name_of(race)), "setup=grown"});
        GameState& game = player.game();
        const std::vector<Id> all = targets(game);
        ASSERT_GT(all.size(), 20U);
        int sent = 0;
        for (const Id target : all) {
            const MapObject& object = *rules::obj(game, target);
            const std::string about = std::string(name_of(race)) + " " + rules::obj_name(object);
            const Army troops = game.troops;
            player.windows().open(window::march, target, deed(object.kind), Vec2());
            player.wait(0.02, 0.02);
            const Button& go = *player.seen<Button>("go");
            const std::string caption = go.text(), load = player.seen<Label>("strength")->text();
            const bool is_enabled = go.enabled();
            player.press("go");
            EXPECT_EQ(game.marches.size(), is_enabled ? 1U : 0U) << about << ": " << caption;
            if (!game.marches.empty()) {
                ++sent;
                const March& march = game.marches.front();
                const auto seconds = static_cast<double>(march.arrive - march.start);
                if (object.kind != ObjectKind::boss && object.kind != ObjectKind::roam) {
                    EXPECT_TRUE(caption.ends_with(" " + text::fmt_time(seconds))) << about << ": " << caption;
                }
                EXPECT_TRUE(load.ends_with(" " + text::fmt(rules::army_load(game, march.troops, march.hero))))
                    << about << ": " << load;
            }
            player.windows().close_all();
            game.marches.clear();
            game.troops = troops;
            game.touch();
        }
        EXPECT_GT(sent, 10) << name_of(race);
    }
}

/// Fights end as the player was told.
TEST(fight_warn, is_right) {
    use_data(Data::load("data"));
    dev::Stage stage{session_app()};
    GameState& game = stage.alone({"race=humans", "setup=grown"}).game();
    const HeroId hero = game.heroes.begin()->first;
    std::vector<Id> camps;
    for (const ObjectKind kind : {ObjectKind::camp, ObjectKind::ai})
        for (const MapObject* const camp : game.kingdom->objects.of(kind)) camps.push_back(camp->id);
    Random random(5);
    OrderedMap<FightWarning::Level, int> fought, won;
    for (int i = 0; i < 4000; ++i) {
        const Id camp = camps[static_cast<std::size_t>(random.whole(0, static_cast<int>(camps.size()) - 1))];
        const double foot = random.whole(20, 2500), archers = random.whole(0, 1500);
        const std::vector<Squad> squads{{.hero = hero, .troops = {{FOOT, foot}, {ARCHER, archers}}}};
        const MapObject& object = *rules::obj(game, camp);
        const auto level = rules::fight_warn(game, squads, object, MarchKind::attack).level;
        if (fought[level] >= 100) continue;
        March march{.id = Id("m" + std::to_string(game.next_id++)), .target = camp, .hero = hero};
        march.troops = squads.front().troops;
        march.path = {game.home_pos(), object.at()};
        game.marches.push_back(march);
        ++fought[level];
        won[level] += rules::battle_now(game, march.id, camp, game.now());
        game.marches.clear();
        game.kingdom->objects.change(camp,
                                     [](MapObject& beaten) { beaten.alive = true, beaten.respawn_at = 0; });
        for (auto& [id, city] : game.ai) city.loss = 0, city.shield_until = 0;
    }
    using enum FightWarning::Level;
    ASSERT_EQ(fought[none], 100);
    ASSERT_EQ(fought[low], 100);
    EXPECT_GE(won[none], 98);
    EXPECT_LE(won[low], 3);
}
