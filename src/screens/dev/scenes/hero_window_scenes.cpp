/*
 * Builds the named scenes that bring a staged player to one moment in the hero, summon and ruler
 * windows. veteran() seeds a game by hand, visitor() adds keys and opens the summon window, and
 * the scene functions then press buttons and wait so that the window stands as wanted when they
 * return. The seeded state is shared through the Stage: a scene that builds on another one calls
 * it first and picks the player up again with stage.player(). Draws are arranged with
 * staging::give_luck() before the button is pressed, and timed scenes end at a chosen number of
 * milliseconds after the release.
 */
#include "content/heroes.h"
#include "game/heroes/draws.h"
#include "game/heroes/heroes.h"
#include "kit/sprites.h"
#include "screens/dev/scenes.h"
#include "screens/windows/heroes/list.h"
#include "staging/luck.h"

namespace {

using dev::Player;
using dev::Stage;

/// Somebody who has played for some weeks.
Player& veteran(Stage& stage, const char* race = "race=humans") {
    // The race goes in as a whole "race=..." setting, and game.race is read back below, so the
    // heroes follow whatever race the scene asked for.
    Player& player = stage.alone({race, "blv=town_hall:8,barracks:5", "resv=120000,90000,80000,40000,2600"});
    GameState& game = player.game();
    const auto& heroes = data().race_heroes(game.race);
    // Cleared first, so that exactly two heroes are owned. Places 0 and 2 get records, places 1
    // and 3 only loose shards, and place 4 nothing; hero<PLACE> relies on this split.
    game.heroes.clear();
    game.heroes[heroes[0]->id] = {.level = 20, .experience = 340, .skill = 2, .stars = 3, .shards = 27};
    game.heroes[heroes[2]->id] = {.level = 6, .experience = 80, .stars = 1, .shards = 3};
    game.hero_shards[heroes[1]->id] = 10;
    game.hero_shards[heroes[3]->id] = 4;
    game.hero_tokens = {{Rarity::epic, 12}, {Rarity::legendary, 3}};
    game.medals = 12;
    game.artifacts = {{"dawn_blade", 2}, {"storm_staff", 1}, {"deep_shield", 3}};
    // The worn artifact is one of those listed in game.artifacts just above, as is the deep_shield
    // that six_stars() hands out.
    game.heroes[heroes[0]->id].artifact = "dawn_blade";
    game.skills = {{"s_hymn", {2, 14}}, {"s_counter", {1, 12}}, {"s_steel", {5, 3}},  {"s_frost", {3, 0}},
                   {"s_whirl", {1, 0}}, {"s_spirit", {2, 4}},   {"s_meteor", {1, 0}}, {"s_stride", {1, 10}}};
    game.daily.summon.books = 3;
    game.touch();
    return player;
}

/// The hero at that place of his people's list.
template <int PLACE>
HeroId hero_of(const Player& player) {
    // The const_cast only serves to reach game(); the race is read and nothing is changed. The
    // list must reach as far as PLACE, and the scenes go up to 4.
    return data().race_heroes(const_cast<Player&>(player).game().race)[PLACE]->id;
}

// Opens the window for this hero and then also presses his entry, which is found by the name
// "Hero_" plus his id. The half second in between gives the window time to stand before the button
// is looked for.
void open(Player& player, HeroId hero) {
    player.windows().open(window::heroes, hero);
    player.wait(0.5);
    player.press("Hero_" + std::string(hero.text()));
    player.wait(0.2);
}

// With veteran()'s game, 0 is a hero of level 20 with three stars, 1 one who has 10 shards but no
// record, 2 one with a single star, and 4 one of whom the player has nothing.
template <int PLACE>
void hero(Stage& stage) {
    Player& player = veteran(stage);
    open(player, hero_of<PLACE>(player));
}

// The record is written whole, so it replaces one that veteran() may have put there for the same
// hero. It has to be complete before open() builds the window.
void six_stars(Stage& stage) {
    Player& player = veteran(stage, "race=dwarves");
    const HeroId gundar = "gundar";
    player.game().heroes[gundar] = {.level = 40,
                                    .experience = 12345,
                                    .skill = 5,
                                    .artifact = "deep_shield",
                                    .stars = 6,
                                    .shards = 37,
                                    .awakened = true};
    open(player, gundar);
}

// Does without veteran() and open(): the heroes are those that stage.alone() gives, and the empty
// HeroId names none of them.
void newcomer(Stage& stage) {
    Player& player = stage.alone({"race=orcs"});
    player.windows().open(window::heroes, HeroId());
    player.wait(0.5);
}

// The talents are keyed by branch and place in the branch: 5, 4 and 2 in the first branch and 3 in
// the second, 14 in all. They are written before the window opens. The tab is found by its visible
// text, so a changed label has to be changed here too.
void talents(Stage& stage) {
    Player& player = veteran(stage);
    HeroRecord& own = player.game().heroes[hero_of<0>(player)];
    own.talents = {{{"Пехота", 0}, 5}, {{"Пехота", 1}, 4}, {{"Пехота", 2}, 2}, {{"Поход", 0}, 3}};
    open(player, hero_of<0>(player));
    player.press_text("Таланты");
    player.wait(0.2);
}

// Goes to the tab by its visible text, like talents(). library() continues from the state this
// leaves.
void cards(Stage& stage) {
    Player& player = veteran(stage);
    open(player, hero_of<0>(player));
    player.press_text("Умения");
    player.wait(0.2);
}

// The skills to pick from are those that veteran() put into game.skills. The pick button comes
// before the slot, and library_below() goes on from here.
void library(Stage& stage) {
    cards(stage);
    Player& player = stage.player();
    player.press("SkillPick");
    player.press("SkillSlot1");
    player.wait(4);
}

/// He lets go of the button, and some milliseconds pass.
void press_and_wait(Player& player, std::string_view button, int milliseconds) {
    // The button must be in sight, since the result of seen() is used unchecked. Its centre is
    // kept, so that press and release fall on the same point even if the press moves or changes
    // the button.
    const Vec2 at = player.seen(button)->on_canvas().center();
    player.touch(InputEvent::Kind::PRESS, at);
    player.app.controls.handle(InputEvent::touch(InputEvent::Kind::RELEASE, at));
    // Milliseconds become seconds, plus a hundredth, so that a little time passes even for 0: 0
    // waits 0.01 and 800 waits 0.81.
    player.wait(0.01 + milliseconds / 1000.0, 0.01);
}

/// Further down, where the cards lie.
void library_below(Stage& stage) {
    library(stage);
    Player& player = stage.player();
    player.type("SkillSearch", "о");
    // Only y changes, from 700 to 150, so the finger moves up by 550 and the content below comes
    // into view.
    player.drag({1300, 700}, {1300, 150});
    player.wait(1);
}

void skill_told(Stage& stage) {
    hero<2>(stage);
    // Taps the last child of the skill line, so the line must have at least one.
    stage.player().tap(stage.player().seen("skill_line")->children().back()->on_canvas().center());
}

// Raises the shards from veteran()'s 27 to 45 before the window is built, then stops MS
// milliseconds after the star button is released.
template <int MS>
void star(Stage& stage) {
    Player& player = veteran(stage);
    player.game().heroes[hero_of<0>(player)].shards = 45;
    open(player, hero_of<0>(player));
    press_and_wait(player, "HeroStar", MS);
}

// Both parts are needed: a hero who is already owned also comes as a hero row, but with is_new
// unset.
bool is_new_hero(const SummonRow& row) { return row.type == SummonType::hero && row.is_new; }

/// Before the chests, with keys for all of them.
Player& visitor(Stage& stage, Chest chest, int keys = 12) {
    // Keys and the two counts since the last epic and legendary draw are set before the window
    // opens. A caller that wants a certain draw calls give_luck() after this, because it starts
    // from this state.
    Player& player = veteran(stage);
    GameState& game = player.game();
    // The results are dropped: the faces are asked for here, ahead of the moments that are timed
    // in milliseconds.
    for (const Hero* const hero : data().race_heroes(game.race)) UI::face_tex(hero->id.text());
    game.daily.summon.keys(chest) = keys;
    game.daily.summon.since_epic = 3;
    game.daily.summon.since_legendary = 22;
    player.windows().open(window::summon, chest);
    player.wait(0.5);
    return player;
}

// The test given to give_luck() describes the wanted draw: its single row must be a new legendary
// hero. The count of 1 belongs to the button SummonOne, as 10 belongs to SummonTen.
template <int MS>
void new_hero(Stage& stage) {
    Player& player = visitor(stage, Chest::gold);
    staging::give_luck(player.game(), Chest::gold, 1, [](const auto& rows) {
        return is_new_hero(rows[0]) && rows[0].rarity == Rarity::legendary;
    });
    press_and_wait(player, "SummonOne", MS);
}

/// He has seen who came, and turns back to the chest.
template <int MS>
void after_feast(Stage& stage) {
    // Lets the feast run for 1.01 seconds before the next touch. That touch goes to a fixed point
    // of the canvas instead of a named button, so press_and_wait() can't be used, but the wait is
    // reckoned the same way.
    new_hero<1000>(stage);
    Player& player = stage.player();
    player.touch(InputEvent::Kind::PRESS, {800, 850});
    player.app.controls.handle(InputEvent::touch(InputEvent::Kind::RELEASE, {800, 850}));
    player.wait(0.01 + MS / 1000.0, 0.01);
}

// At least two of the ten rows must be new heroes; which rows they are is left open.
template <int MS>
void ten_best(Stage& stage) {
    Player& player = visitor(stage, Chest::gold);
    staging::give_luck(player.game(), Chest::gold, 10,
                       [](const auto& rows) { return std::ranges::count_if(rows, is_new_hero) >= 2; });
    press_and_wait(player, "SummonTen", MS);
}

// Since is_new must be unset, TYPE hero gives a hero who is already owned. For shards and items
// the same test picks rows without that mark.
template <SummonType TYPE>
void one_silver(Stage& stage) {
    Player& player = visitor(stage, Chest::silver);
    staging::give_luck(player.game(), Chest::silver, 1,
                       [](const auto& rows) { return rows[0].type == TYPE && !rows[0].is_new; });
    press_and_wait(player, "SummonOne", 1000);
}

// Stricter than the absence of new heroes: a repeated hero among the ten rows would fail the test
// too.
void ten_dull(Stage& stage) {
    Player& player = visitor(stage, Chest::silver);
    staging::give_luck(player.game(), Chest::silver, 10, [](const auto& rows) {
        return std::ranges::count(rows, SummonType::hero, &SummonRow::type) == 0;
    });
    press_and_wait(player, "SummonTen", 1500);
}

// Opens the chest with no keys at all, in place of the usual 12, and then the list of chances.
template <Chest CHEST>
void chances(Stage& stage) {
    visitor(stage, CHEST, 0).press("SummonChances");
}

// COUNT picks the button: 0 presses none and leaves MS unused, 1 and 10 draw. No luck is arranged
// here, so what the draw brings isn't fixed by this scene.
template <int COUNT, int MS>
void hall(Stage& stage) {
    Player& player = visitor(stage, Chest::gold);
    player.game().daily.summon.scrolls = 13;
    player.press("SummonTab_skills");
    if (COUNT == 1) press_and_wait(player, "SkillSummon1", MS);
    if (COUNT == 10) press_and_wait(player, "SkillSummon10", MS);
}

// KIND is a reference to the window's own constant and ARGUMENTS are passed on to open() as they
// stand: shown<window::shop, ShopTab::vip> calls open(window::shop, ShopTab::vip), and
// shown<window::items> passes nothing more.
template <const auto& KIND, auto... ARGUMENTS>
void shown(Stage& stage) {
    Player& player = veteran(stage);
    player.game().gems = 64;
    player.game().speedups = {{Speedup::min_5, 14}, {Speedup::min_60, 3}};
    player.windows().open(KIND, ARGUMENTS...);
    player.wait(0.5);
}

// std::nullopt stands for no foreign profile, so the window shows the player himself. His name has
// sixteen letters, to try the room for it.
void own_profile(Stage& stage) {
    Player& player = veteran(stage);
    player.game().pname = "Шестнадцатьбукво";
    player.windows().open(window::profile, std::nullopt);
    player.wait(0.5);
}

// The profile is made up on the spot and handed over whole; no such ruler has to exist in the
// game.
void others_profile(Stage& stage) {
    Player& player = veteran(stage);
    player.windows().open(window::profile, PublicProfile{.name = "Гроза Болот",
                                                         .race = Race::orcs,
                                                         .tag = "ВОЛК",
                                                         .power = 123456,
                                                         .town_hall = 12,
                                                         .frame = "bronze",
                                                         .source = PublicProfile::Source::city});
    player.wait(0.5);
}

// A lone sign without a letter is typed, and the scene ends right there, without a press on any
// button.
void bad_name(Stage& stage) {
    Player& player = veteran(stage);
    player.windows().open(window::rename);
    player.wait(0.5);
    player.type("rename_text", "!");
}

}  // namespace

// A digit at the end of a timed name counts tenths of a second: summon_hero_4 is new_hero<400> and
// stops 0.41 seconds after the release. Each template argument makes a function of its own, so all
// entries have the same signature.
dev::Scenes dev::hero_scenes() {
    return {
        {"hero_newcomer", &newcomer},
        {"hero_grown", &hero<0>},
        {"hero_to_unlock", &hero<1>},
        {"hero_one_star", &hero<2>},
        {"hero_missing", &hero<4>},
        {"hero_six_stars", &six_stars},
        {"hero_talents", &talents},
        {"hero_cards", &cards},
        {"hero_library", &library},
        {"hero_library_below", &library_below},
        {"hero_skill_told", &skill_told},
        {"hero_star_1", &star<100>},
        {"hero_star_3", &star<300>},
        {"summon_silver", &shown<window::summon, Chest::silver>},
        {"summon_gold", &shown<window::summon, Chest::gold>},
        {"summon_hero_0", &new_hero<0>},
        {"summon_hero_1", &new_hero<100>},
        {"summon_hero_2", &new_hero<200>},
        {"summon_hero_4", &new_hero<400>},
        {"summon_hero_8", &new_hero<800>},
        {"summon_then_0", &after_feast<0>},
        {"summon_then_1", &after_feast<100>},
        {"summon_then_2", &after_feast<200>},
        {"summon_then_4", &after_feast<400>},
        {"summon_then_8", &after_feast<800>},
        {"summon_ten_0", &ten_best<0>},
        {"summon_ten_1", &ten_best<100>},
        {"summon_ten_2", &ten_best<200>},
        {"summon_ten_4", &ten_best<400>},
        {"summon_ten_8", &ten_best<800>},
        {"summon_repeated", &one_silver<SummonType::hero>},
        {"summon_shards", &one_silver<SummonType::shard>},
        {"summon_items", &one_silver<SummonType::item>},
        {"summon_ten_dull", &ten_dull},
        {"summon_odds_silver", &chances<Chest::silver>},
        {"summon_odds_gold", &chances<Chest::gold>},
        {"summon_hall", &hall<0, 0>},
        {"summon_hall_one", &hall<1, 1000>},
        {"summon_hall_ten_2", &hall<10, 200>},
        {"summon_hall_ten_8", &hall<10, 800>},
        {"summon_hall_ten", &hall<10, 2000>},
        {"ruler_items", &shown<window::items>},
        {"ruler_shop", &shown<window::shop, ShopTab::shop>},
        {"ruler_vip", &shown<window::shop, ShopTab::vip>},
        {"ruler_packs", &shown<window::shop, ShopTab::packs>},
        {"ruler_profile", &own_profile},
        {"ruler_other", &others_profile},
        {"ruler_avatar", &shown<window::avatar>},
        {"ruler_rename", &bad_name},
    };
}
