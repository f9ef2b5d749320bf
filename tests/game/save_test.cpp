#include "game/save.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/files.h"
#include "base/profile.h"
#include "city.h"
#include "game/march/actions.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/pulse.h"
#include "kingdom/kingdom.h"
#include "tests/base/own_time.h"

namespace {

/// A fresh place for a save.
std::string save_path() {
    const std::string folder = testing::TempDir() + "tarvelia_save";
    files::make_folders(folder);
    for (const std::string& name : files::list(folder)) files::remove(folder + '/' + name);
    return folder + "/save.json";
}

std::string keys_of(const std::string& text) {
    json::Reader in(text);
    std::string keys;
    in.object([&](std::string_view key) {
        keys += std::string(key) + ' ';
        return in.skip();
    });
    return in.finish() ? "broken" : keys;
}

/// A player of whom everything is worth saving.
void fill(GameState& state) {
    const std::int64_t now = state.now();
    state.build_queue = {{{now, now + 50}, "farm", 2, true, 1, {"u7"}}};
    state.train_queue = {{{now, now + 60}, "barracks", {TroopType::infantry, 1}, 10}};
    state.heal_queue = {{now, now + 70}, {{{TroopType::archer, 2}, 5}}};
    state.research_queue = {{now, now + 80}, "armor", 1};
    state.wounded = {{{TroopType::mage, 3}, 2.5}};
    state.heroes["greta"] = {.level = 7,
                             .experience = 12.5,
                             .stars = 2,
                             .shards = 4,
                             .talents = {{{"Пехота", 3}, 2}},
                             .cards = {{"", "s_frost", ""}}};
    state.marches = {{.id = "m1",
                      .target = "k5",
                      .troops = {{{TroopType::flying, 1}, 9}},
                      .from = {1, 2},
                      .path = {{1, 2}, {3.25, 4}},
                      .arrive = now + 999}};
    state.reports = {
        {.id = "r2", .title = "Победа \"у\" моста", .read = true, .light = {{{TroopType::siege, 1}, 1}}}};
    state.stats[Counter::camps_2] = 3;
    state.stats.bosses["hydra"] = true;
    state.quest_claimed["c1_th2"] = true;
    state.daily.expedition = {.stars = {{"4", 2}}};
    state.incoming = {{.id = "i3", .ai = "raider", .arrive = now + 999, .why = "Набег"}};
    state.presets[1] = {.hero = "greta", .army = {{{TroopType::siege, 1}, 1}}};
    state.skills["s_frost"] = {2, 5};
    state.hero_tokens[Rarity::epic] = 3;
    state.hero_shards["edgar"] = 8;
    state.profile = {.avatar = "h:greta", .renames = 1};
    state.pname = "Ёж";
    state.wall_s = {.durability = 70, .at = now, .hit_from = {{3, 4}}};
    state.auth_min = 5;
    state.next_id = 4;
}

}  // namespace

TEST(Save, each_form_has_its_keys_in_their_order) {
    City city;
    const std::string head =
        "version saved_at race resources buildings collected_at build_queue queues_max troops wounded "
        "train_queue heal_queue speedups medals heroes artifacts marches ";
    const std::string middle =
        "stats quest_claimed chapter daily ai incoming shield_until last_seen created_at "
        "world_seed next_id research research_queue terrain_v presets gems gems_spent ";
    const std::string kingdom =
        "home uid alliance alliance_tag flags map fog_back war_buffs war_camp reinf_in al_buffs holy_buffs ";
    EXPECT_EQ(keys_of(state_text(city.state, Form::file)),
              head + "fogb fogn fogc reports " + middle + "fog objs ");
    city.state.home_cell = {30, 40};
    EXPECT_EQ(keys_of(state_text(city.state, Form::wire)), head + middle + "rv " + kingdom);
    fill(city.state);
    EXPECT_EQ(keys_of(state_text(city.state, Form::store)),
              head + "fogb fogn fogc reports " + middle +
                  "fog skills auth_min hero_tokens hero_shards profile pname wall_s " + kingdom);
    city.state.fog = Fog(31, 8);
    EXPECT_EQ(keys_of(state_text(city.state, Form::store)).find(" fog "), std::string::npos)
        << "too large for a list";
}

TEST(Save, a_player_comes_back_as_he_was) {
    City city(Race::orcs);
    fill(city.state);
    city.state.home_cell = {30, 40};
    city.state.uid = "u1";
    city.state.flags = {{1, 2, 3}};
    city.state.reinf_in = {{.uid = "u9", .name = "Уж", .mid = "m4", .troops = {{{TroopType::siege, 1}, 1}}}};
    city.state.holy_buffs[Bonus::loot] = 0.1;
    const std::string stored = state_text(city.state, Form::store);
    GameState other(city.clock, GameState::Mode::deciding);
    ASSERT_EQ(apply_state(other, stored, Form::store), std::nullopt);
    const SaveState &before = city.state, &after = other;
    EXPECT_TRUE(before == after);
    EXPECT_TRUE(state_text(other, Form::store) == stored);
}

TEST(Save, a_pushed_state_leaves_the_rest_alone) {
    City city;
    fill(city.state);
    std::string pushed = state_text(city.state, Form::wire);
    city.state.kingdom->objects.put({.id = "k1", .x = 5, .y = 5});
    city.state.gems = 77;
    city.state.fog.reveal({0, 0}, 1e9);
    const Fog fog = city.state.fog;
    const std::size_t objects = city.state.kingdom->objects.size();
    ASSERT_EQ(apply_state(city.state, pushed, Form::wire), std::nullopt);
    EXPECT_EQ(city.state.gems, 0);
    EXPECT_EQ(city.state.reports.size(), 1U);
    EXPECT_EQ(city.state.fog, fog);
    EXPECT_EQ(city.state.kingdom->objects.size(), objects);
}

TEST(Save, older_and_odd_records_are_understood) {
    City city;
    const std::string text = state_text(city.state, Form::file);
    const auto changed = [&](std::string_view part, std::string_view into) {
        std::string other = text;
        const std::size_t at = other.find(part);
        EXPECT_NE(at, other.npos) << part;
        return other.replace(at, part.size(), into);
    };
    const auto applied = [&](const std::string& record) {
        const auto fault = apply_state(city.state, record, Form::file);
        return fault ? fault->reason : "";
    };
    EXPECT_EQ(applied(changed("\"terrain_v\":2,", "")), "");
    EXPECT_EQ(city.state.terrain_v, 1);
    EXPECT_EQ(applied(changed("\"farm\":1,", "\"windmill\":4,")), "");
    EXPECT_EQ(city.state.buildings.find("windmill"), nullptr);
    EXPECT_EQ(city.state.buildings.at("farm"), 0);
    EXPECT_EQ(applied(changed("\"gems\":0", "\"gems\":7.0,\"skills\":[],\"wall_s\":5,\"hero_shards\":\"\"")),
              "");
    EXPECT_EQ(city.state.gems, 7);
    EXPECT_EQ(applied(changed("\"star\":1", "\"stars\":1,\"x\":[{}]")), "");
    EXPECT_EQ(city.state.heroes.begin()->second.stars, 1);

    city.state.gems = 8;
    EXPECT_NE(applied(changed("\"medals\":0,", "")), "") << "a record without its parts is no player";
    EXPECT_NE(applied(changed("\"version\":2", "\"version\":1")), "");
    EXPECT_NE(applied(changed("\"race\":\"humans\"", "\"race\":\"\"")), "");
    EXPECT_NE(applied(text.substr(0, text.size() / 2)), "");
    EXPECT_EQ(city.state.gems, 8) << "what is refused changes nothing";
}

TEST(Save, the_offline_game_survives) {
    const SaveFile file(save_path());
    City city;
    fill(city.state);
    city.state.kingdom->objects.put({.id = "k1", .x = 5, .y = 5});
    file.save(city.state);

    city.wait(55);
    GameState loaded(city.clock);
    ASSERT_TRUE(file.load(loaded));
    EXPECT_EQ(loaded.buildings.at("farm"), 2) << "what was due meanwhile has happened";
    EXPECT_EQ(loaded.train_queue, city.state.train_queue);
    EXPECT_EQ(loaded.fog, city.state.fog);
    EXPECT_GT(loaded.fog_v, 0);
    EXPECT_EQ(loaded.reports, city.state.reports);
    EXPECT_EQ(loaded.kingdom->seed(), city.state.world_seed);
    EXPECT_NE(loaded.kingdom->objects.find("k1"), nullptr);
    EXPECT_FALSE(loaded.kingdom->terrain().ridges().empty());

    city.state.terrain_v = 1;
    file.save(city.state);
    ASSERT_TRUE(file.load(loaded));
    EXPECT_TRUE(loaded.kingdom->terrain().ridges().empty()) << "the first games had none";
}

/// `tests/game/saves` holds a game and a kingdom's record of each age. They load for ever: whoever changes a
/// form adds new ones, and leaves the old ones as they are.
TEST(Save, those_of_any_age_load) {
    const std::string folder = "tests/game/saves/";
    std::size_t count = 0;
    for (const std::string& name : files::list(folder)) {
        City city;
        const std::string text = files::read(folder + name);
        const Form form = name.ends_with(".store.json") ? Form::store : Form::file;
        EXPECT_EQ(apply_state(city.state, text, form), std::nullopt) << name;
        if (form == Form::file) {
            const std::string path = save_path();
            files::replace(path, text);
            EXPECT_TRUE(SaveFile(path).load(city.state)) << name;
        }
        EXPECT_GT(city.state.heroes.at("greta").experience, 12) << name;
        EXPECT_EQ(city.state.stats.get(Counter::camps_2), 3) << name;
        EXPECT_TRUE(city.state.stats.bosses.get("hydra")) << name;
        EXPECT_FALSE(city.state.reports.empty()) << name;
        EXPECT_EQ(city.state.presets[1].hero, "greta") << name;
        ++count;
    }
    EXPECT_GE(count, 4U);
}

TEST(Save, a_broken_file_never_replaces_its_backup) {
    const std::string path = save_path();
    const SaveFile file(path);
    City city;
    for (const int gems : {1, 2}) {
        city.state.gems = gems;
        file.save(city.state);
    }
    const std::string good = files::read(path), backup = files::read(path + ".bak");
    const std::size_t objects = good.find("\"objs\":[");
    ASSERT_NE(objects, good.npos);
    GameState loaded(city.clock);
    for (const std::string& broken :
         {good.substr(0, good.size() / 2), good.substr(0, objects) + "\"objs\":[5]}"}) {
        files::replace(path, broken);
        files::replace(path + ".bak", backup);
        ASSERT_TRUE(file.load(loaded));
        EXPECT_EQ(loaded.gems, 1);
        file.save(loaded);
        files::remove(path);
        EXPECT_TRUE(file.load(loaded)) << "the backup is still the good one";
    }
    files::remove(path + ".bak");
    EXPECT_FALSE(file.load(loaded));
}

TEST(Save, only_the_offline_game_is_saved) {
    const std::string path = save_path();
    const SaveFile file(path);
    City city;
    city.state.mode = GameState::Mode::deciding;
    file.save(city.state);
    city.state.mode = GameState::Mode::offline;
    city.clock.set_offset(0.001);
    file.save(city.state);
    EXPECT_FALSE(files::exists(path));
}

TEST(Pulse, saves_what_matters_in_the_same_frame) {
    const std::string path = save_path();
    City city;
    const SaveFile file(path);
    Pulse pulse(city.state, file);
    const auto is_saved = [&] {
        while (file.is_saving()) std::this_thread::yield();
        return files::exists(path);
    };
    city.state.unsaved = false;
    pulse.update(0.02);
    EXPECT_FALSE(is_saved());
    city.state.commit();
    pulse.update(0.02);
    EXPECT_TRUE(is_saved());
    files::remove(path);
    pulse.update(9.9);
    EXPECT_FALSE(is_saved());
    pulse.update(0.1);
    EXPECT_TRUE(is_saved()) << "every ten seconds";
}

TEST(Pulse, measures_its_ticks_when_asked) {
    City city;
    Pulse pulse(city.state, SaveFile(save_path()));
    pulse.update(1);
    EXPECT_TRUE(profile::spent.empty());
    profile::on = true;
    pulse.update(1);
    EXPECT_TRUE(pulse.tick_frame);
    EXPECT_GT(pulse.tick_max, 0);
    pulse.update(0.1);
    EXPECT_FALSE(pulse.tick_frame);
    EXPECT_GT(profile::spent.get("pulse.update"), pulse.tick_max);
    profile::on = false;
    profile::spent.clear();
}

TEST(Pulse, leaves_to_the_kingdom_what_has_happened_in_a_long_sleep) {
    const OwnTime time(City::START);
    City city;
    city.state.mode = GameState::Mode::predicting;
    Pulse pulse(city.state, SaveFile(save_path()));
    const auto is_up_to_date = [&] { return city.state.last_seen == city.state.now(); };
    city.wait(20);
    pulse.resume();
    EXPECT_FALSE(is_up_to_date()) << "the kingdom's news come first";
    pulse.update(1);
    EXPECT_TRUE(is_up_to_date()) << "a short one";
    city.wait(3600);
    pulse.resume();
    pulse.update(1);
    EXPECT_FALSE(is_up_to_date());
    time.pass(3600);
    pulse.update(1);
    EXPECT_FALSE(is_up_to_date()) << "it has slept again";
    for (int i = 0; i < 130; ++i) {
        time.pass(1);
        pulse.update(1);
    }
    EXPECT_TRUE(is_up_to_date()) << "nobody answers";
    city.wait(90);
    time.pass(90);
    city.state.last_seen += 70;
    pulse.update(1);
    EXPECT_FALSE(is_up_to_date()) << "the latest news may still be to come";
    time.pass(1);
    pulse.update(1);
    EXPECT_TRUE(is_up_to_date());
}

TEST(Pulse, meets_a_march_in_the_frame_of_its_arrival) {
    City city;
    Pulse pulse(city.state, SaveFile(save_path()));
    city.state.unsaved = false;
    city.state.marches = {{.id = "m1", .arrive = static_cast<std::int64_t>(City::START) + 5}};
    const auto ticks = [&] {
        city.state.last_seen = 0;
        pulse.update(0.02);
        return city.state.last_seen > 0;
    };
    city.wait(4.95);
    EXPECT_FALSE(ticks());
    city.wait(0.1);
    EXPECT_TRUE(ticks());
    city.state.marches.clear();
    EXPECT_FALSE(ticks());
}

namespace {

/// The player of a stored game into which somebody has written.
std::unique_ptr<GameState> damaged(City& city, const std::function<void(GameState&)>& damage) {
    damage(city.state);
    const SaveFile file(save_path());
    file.save(city.state);
    auto loaded = std::make_unique<GameState>(city.clock);
    EXPECT_TRUE(file.load(*loaded));
    return loaded;
}

}  // namespace

TEST(Save, armies_come_home_from_what_is_lost) {
    const Army soldiers{{{TroopType::infantry, 1}, 100}};
    const auto with = [&](GameState& state, March march) {
        march.id = "m77";
        march.troops = soldiers;
        march.from = march.to = state.home_pos() + Vec2{10, 0};
        state.troops.clear();
        state.marches = {march};
    };
    const std::pair<const char*, std::function<void(GameState&)>> cases[] = {
        {"a fight without its battle",
         [&](GameState& state) {
             with(state, {.phase = MarchPhase::fight, .fight = Fight{.start = state.now(), .end = 1}});
         }},
        {"a battle that names units which it lacks",
         [&](GameState& state) {
             Fight fight{.start = state.now(), .end = state.now() + 60};
             fight.state.side(SideKey::a).groups = {{.unit = 7, .march = "m77"}};
             with(state, {.phase = MarchPhase::fight, .fight = fight});
         }},
        {"an army of several players", [&](GameState& state) { with(state, {.phase = MarchPhase::rally}); }},
        {"a way out of the world",
         [&](GameState& state) {
             with(state, {.kind = MarchKind::move, .path = {{1, 1}, {5e9, 5e9}}, .arrive = state.now() + 5});
         }},
    };
    for (const auto& [name, damage] : cases) {
        City city;
        const auto state = damaged(city, damage);
        for (int hour = 0; hour < 100 && !state->marches.empty(); ++hour) {
            city.wait(3600);
            rules::tick(*state);
            if (!state->marches.empty() && state->marches[0].phase == MarchPhase::idle)
                action::recall(*state, "m77");
        }
        EXPECT_EQ(state->troops, soldiers) << name;
        EXPECT_GT(state->next_id, 77) << name;
    }
}

TEST(Save, the_tables_have_changed_since) {
    City city;
    const auto state = damaged(city, [](GameState& player) {
        for (const char* const sub : {"wood", "mana"})
            player.kingdom->objects.put(
                {.id = sub,
                 .kind = sub == std::string("mana") ? ObjectKind::mana : ObjectKind::node,
                 .sub = sub,
                 .level = 99,
                 .x = 5,
                 .y = 5,
                 .respawn_at = player.now() + 60,
                 .left = 0});
    });
    city.wait(60);
    rules::tick(*state);
    EXPECT_EQ(state->kingdom->objects.find("wood")->left,
              data().game.resource_node.levels.at(data().game.resource_node.levels.top()).capacity);
    EXPECT_TRUE(state->kingdom->objects.find("mana")->guard);

    std::string text = state_text(city.state, Form::file);
    const std::size_t heroes = text.find("\"heroes\":{\"edgar\":{");
    ASSERT_NE(heroes, text.npos);
    text.insert(heroes + 19, "\"sl\":[\"s_steel\"],");
    ASSERT_EQ(apply_state(city.state, text, Form::file), std::nullopt);
    EXPECT_EQ(city.state.heroes.at("edgar").cards->front(), "s_steel");
}
