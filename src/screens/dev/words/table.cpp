/*
 * Ties each developer word to what it does and carries the words out. WORDS is the one list for
 * this: the type of an entry's action decides which act() takes it up, the one for SessionRules,
 * for Staged or for Player. All three walk through the whole table, so words act in the order of
 * the table and not in the order in which they were given. Said::number() looks into the same
 * table for the range of its word, and play_alone(), change_game() and need_others() read from it
 * what kind of game the words call for.
 */
#include "base/log.h"
#include "base/text.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/progress/day.h"
#include "kingdom/forest.h"
#include "kit/scale.h"
#include "nav/way_finder.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/land.h"

namespace {

using dev::Player;
using dev::Said;
using dev::Word;
using staging::Staged;
using enum Word::Needs;

// Race::none stands for a text that names no race. The name is filled in only if it is still
// empty: `name` stands above `kingdom` in the table, so one that was given is already there.
void come_as(SessionRules& rules, const Said& said) {
    rules.comes_as = kind_named<Race>(said.text()).value_or(Race::none);
    if (rules.name.empty()) rules.name = "Проверка";
}

// One function for several settings, chosen by the pointer to the member. A value of 0 or less
// leaves the setting as it was, so such a word can't switch a wait off.
template <double SessionRules::*RULE>
void wait_for(SessionRules& rules, const Said& said) {
    if (said.real() > 0) rules.*RULE = said.real();
}

// The HUD is fitted after the change, since it has to be laid out by the new density.
void set_density(Player& player, const Said& said) {
    player.change(UI::dpi_override, said.real());
    player.screen.parts().hud.fit();
}

// Takes the trial in force, sets one flag and gives it back whole. Thus `pace`, `hz60` and `cap`
// can be used together; a fresh Trial would drop what an earlier word had set.
template <bool Pacing::Trial::*HOW>
void pace(Player& player, const Said&) {
    Pacing::Trial trial = player.screen.frame_rate().tried();
    trial.*HOW = true;
    player.screen.frame_rate().try_out(trial);
}

/// It goes on beside all that follows.
template <Task<> (*TASK)(Player&)>
void start(Player& player, const Said&) {
    player.started.add(TASK(player));
}

// Hands over a task that also wants the word. As with start(), act() doesn't wait for it and comes
// to the next word at once, whereas a task that stands in the table directly is awaited to its
// end.
template <Task<> (*TASK)(Player&, Said)>
void start_with(Player& player, const Said& said) {
    player.started.add(TASK(player, said));
}

// For words with a value of on or off: unlike start(), the mere presence of the word isn't enough.
template <Task<> (*TASK)(Player&)>
void start_if_on(Player& player, const Said& said) {
    if (said.is_on()) player.started.add(TASK(player));
}

// CHANGE is a function or a lambda without captures, given as a template argument, so that each
// use becomes a plain function whose address fits into the table. It gets only the map's trials,
// not the player.
template <auto CHANGE>
void try_out(Player& player, const Said& said) {
    CHANGE(player.screen.map_view().trials(), said);
}

/// The map begins anew with it.
template <auto CHANGE>
void try_ground(Player& player, const Said& said) {
    // First the change, then the renewal: the other way round the map would begin anew with the
    // old values.
    try_out<CHANGE>(player, said);
    player.screen.map_view().renew();
}

constexpr Word::Range SECONDS{0, 3600}, PIXELS{-8192, 8192}, ZOOM{0.01, 10};
constexpr Word::Range SIDE{0, 1400}, CELLS = SIDE;  ///< more than any kingdom has

// The order matters. A word that prepares something stands above the one that uses it, as `name`
// does above `kingdom`, and `shot` is last because take_pictures() ends the program. Entries
// without an action are only values that other words read, such as `panstep` for `paintpan`.
// `setup` and `open` stand here twice with different actions; each entry is visited, but
// word_called() finds the first, so its range counts for both.
constexpr Word WORDS[] = {
    // The device.
    {"dpi", "its density: sizes as on a phone", {0, 2000}, &set_density, no_game},
    {"cutout", "x,y,w,h of a hole in the screen; a negative x counts from the right", PIXELS, &dev::cut_screen,
     no_game},
    {"edgepad", "dp between the HUD and the edges of the screen", {0, 400},
     [](Player& player, const Said& said) { player.screen.parts().hud.try_edge_pad(said.real()); }, no_game},
    {"soundlog", "1: the log tells which effects are played",
     [](Player& player, const Said& said) { player.screen.parts().sound.logs_effects = said.is_on(); },
     no_game},
    {"pace", "frames come as on a phone", &pace<&Pacing::Trial::on_desktop>, no_game},
    {"hz60", "as many as after a touch", &pace<&Pacing::Trial::always_fast>, no_game},
    {"cap", "frames in a second while nothing is touched", {0, 240},
     [](Player& player, const Said& said) {
         // Begins with the trial in force, so the flags of `pace` and `hz60`, which come earlier
         // in the table, are kept.
         Pacing::Trial trial = player.screen.frame_rate().tried();
         trial.calm = said.whole();
         player.screen.frame_rate().try_out(trial);
     },
     no_game},
    {"arenahz", "60: that many for the display while somebody fights in the arena",
     [](Player& player, const Said& said) {
         // Only the exact text 60 starts it; with another value the word does nothing.
         if (said.text() == "60") player.started.add(dev::hurry_arena(player));
     },
     no_game},
    {"perfres", "pixels of a frame, which is enlarged then: 800x450", {1, 8192}, &dev::thin_out, no_game},

    // The way to a kingdom.
    {"local", "port of a kingdom on this machine that needs no accounts", {0, 65535},
     [](SessionRules& rules, const Said& said) { rules.stand_port = said.whole(); }},
    {"name", "of the ruler there", [](SessionRules& rules, const Said& said) { rules.name = said.text(); }},
    {"kingdom", "comes to it; a new player as one of this race", &come_as},
    {"worldwait", "seconds for which it may keep the player waiting", SECONDS, &wait_for<&SessionRules::world_wait>},
    {"pingidle", "seconds of silence before it is asked whether it is there", SECONDS,
     &wait_for<&SessionRules::ping_idle>},
    {"pingbps", "bytes in a second on a slow line", &wait_for<&SessionRules::bytes_per_second>},
    {"pingwait", "seconds for its answer", SECONDS, &wait_for<&SessionRules::ping_wait>},
    {"nonetretry", "presses the button that asks a silent kingdom again",
     &start_with<&dev::retry_while_waiting>, no_game},
    {"nonetshot", "a picture of the screen that tells of a lost connection",
     &start_with<&dev::show_lost_line>, no_game},
    {"stand", "a kingdom within the program, from the account on", Word::Act(), others},

    {"relogin", "leaves it twice, and comes back", &dev::relogin, any_game},
    {"wardemo", "fights in the war on a test stand; can end after home or move", &dev::fight_in_war},
    {"movetrace", "where the city and the camera are", &start<&dev::trace_moves>, any_game},

    // The game.
    {"nointro", "1: newcomers hear no story"},
    {"offline", "1: the one that is saved on this device goes on"},
    {"seed", "of a new game's land; otherwise one by chance", {-1e15, 1e15}},
    {"fresh", "`race` begins a new game even where there is one"},
    {"race", "begins a new game with it where there is none", &dev::begin_game},
    {"kseed", "seed of `mapv`", {-1e15, 1e15}},
    {"razmer", "side of `mapv` in cells", SIDE},
    {"pole", "1 or 0: whether forest grows on `mapv`",
     [](Staged&, const Said& said) { forest::tried = said.is_on(); }},
    {"homei", "how many players came there before", {0, 10'000}},
    {"gateown", "its gates that an alliance holds: id,id:tag"},
    {"gatehit", "gates whose guard was halved"},
    {"holyown", "holy sites that the alliance holds: id,id:tag"},
    {"mapv", "a kingdom of this version around the player", {0, 2}, &dev::settle_land},
    {"rookie", "the day of his path on which a newcomer is", {1, 1000}, &dev::be_newcomer},
    {"actgot", "chests that `actpts` leaves open: 0,1", {0, 30}},
    {"actpts", "points of the day", {0, 1000}, &dev::do_activity},
    {"cosm", "the player owns a frame and a look of his city",
     [](Staged& staged, const Said&) {
         // Replaces the whole list, so cosmetics that the game had before are gone.
         staged.game.daily.cosmetics = {"bronze"_id, "autumn"_id};
     }},
    {"go", "1: the armies of `setup=surround` attack"},
    {"burnn", "cities that burn with `setup=wall_burn`", {0, 8}},
    {"setup", "a known moment of the game", &dev::set_up},
    {"reveal", "opens the fog", [](Staged& staged, const Said&) { staging::reveal_all(staged.game); }},
    {"settle", "fights that are under way are over",
     [](Staged& staged, const Said&) { staging::settle_fights(staged.game); }},
    {"resv", "food, wood, stone, gold, mana", {0, 1e12}, &dev::set_resources},
    {"healgo", "`wounded` are healed"},
    {"wounded", "how many lie in the hospital", {0, 1e9}, &dev::set_wounded},
    {"queues", "how many builders there are", {0, 10},
     [](Staged& staged, const Said& said) { staged.game.queues_max = said.whole(); }},
    {"blv", "levels of buildings: town_hall:5,farm:3", {0, 100}, &dev::set_levels},
    {"build", "buildings that are upgraded: farm,sawmill", &dev::build},
    {"open", "what a window is about, if that has to be begun first,", &dev::begin_work},

    // What is seen of it.
    {"fxlow", "1: battles burn and smoke less",
     [](Player& player, const Said& said) { player.screen.map_view().set_fx_low(said.is_on()); }, any_game},
    {"setup", "and what happens then", &dev::go_on},
    {"citycut", "layers that the city leaves out: shadows+marks",
     [](Player& player, const Said& said) { player.city().apply_cut(text::split(said.text(), "+")); },
     any_game},
    {"levelup", "a building that rises by a level, 1 being the town hall", &dev::raise_building},
    {"thup", "level for which the town hall is celebrated", {0, 100},
     [](Player& player, const Said& said) {
         // The range of the word goes to 100, but a town hall can't be celebrated beyond its
         // highest level. If that were 30, thup=50 would celebrate 30.
         const int highest = data().buildings.at(rules::TOWN_HALL).max_level;
         player.screen.hud_parts().celebrate_town_hall(std::min(said.whole(), highest));
     },
     any_game},
    {"intro", "the story that newcomers hear",
     [](Player& player, const Said&) { player.screen.hud_parts().tell_story(); }, any_game},
    {"screen", "city or map",
     [](Player& player, const Said& said) {
         // Whatever isn't exactly "map" leads to the city.
         player.screen.show_screen(said.text() == "map" ? View::map : View::city);
     },
     any_game},
    {"focus", "x,y of the cell in the middle of the map", CELLS, &dev::focus, any_game},
    {"zoom", "of the map", ZOOM, &dev::zoom, any_game},
    {"helpn", "allies who ask for help", {0, 1000}, &dev::ask_for_help, others},
    {"gateal", "1: the alliance that holds the sites of `mapv`; else another one",
     [](Player& player, const Said& said) {
         dev::join(player, said.is_on() ? "dev_gate_al" : "dev_other_al");
     },
     others},
    {"builders", "what the builders do is unfolded",
     [](Player& player, const Said&) {
         // There may be no such button on the screen just now; then nothing is tapped.
         if (Control* const button = player.seen("builder_btn")) button->on_tap({});
     },
     any_game},
    {"goto", "leads to where such a task is done: building[,close]", &dev::go_to_task},

    // Painted ground.
    {"paint", "a folder with it that is taken before all others; 0: there is none", &dev::choose_ground,
     any_game},
    {"paintunsafe", "its server on this machine, or that of `paintnet`, may show any certificate",
     &dev::fetch_ground, any_game},
    {"paintbytes", "that come from there in a frame at most; 0: as many as there is time for", {0, 1e9},
     &dev::fetch_ground, any_game},
    {"paintnet", "the address of the folder from which it comes, in place of the kingdom's",
     &dev::fetch_ground, any_game},
    {"paintram", "MiB for its pictures on the graphics chip", {0, 4096},
     &try_ground<[](MapTrials& trials, const Said& said) {
         // From MiB to bytes: 64 becomes 67,108,864. A negative number is raised to 0 first, as it
         // would turn into a huge unsigned one. The cast comes before the shift because 4096 MiB
         // no longer fits into an int of 32 bits.
         trials.paint_memory = static_cast<std::size_t>(std::max(0, said.whole())) << 20;
     }>,
     any_game},
    {"gatesground", "it shows the gates for which there are pictures of their fronts",
     &try_ground<[](MapTrials& trials, const Said&) { trials.has_gates_in_ground = true; }>, any_game},
    {"splatonly", "1: nothing but the ground of `splat` is seen"},
    {"splatnodecor", "1: and nothing stands on it"},
    {"splatcur", "a folder with tiles that show everything", &try_ground<&dev::show_stand>, any_game},
    {"splat", "a folder with the plain pictures from which ground is mixed", &try_ground<&dev::show_stand>,
     any_game},
    {"splatmid", "how strong its wide patches are; below 0 as it was painted",
     &try_ground<[](MapTrials& trials, const Said& said) { trials.ground.patches = said.real(); }>, any_game},
    {"splatrep", "cells after which its grain repeats", &try_ground<[](MapTrials& trials, const Said& said) {
         // The entry names no range, so the least value is set here: 0.1 becomes 0.25.
         trials.ground.repeat = std::max(0.25, said.real());
     }>,
     any_game},
    {"splatbias", "below 0 its grain is sharper",
     &try_ground<[](MapTrials& trials, const Said& said) { trials.ground.bias = said.real(); }>, any_game},
    {"splatfar", "its grain seen from far: weight:size:contrast",
     &try_ground<[](MapTrials& trials, const Said& said) {
         const auto [weight, factor, contrast] = dev::three_of(said);
         trials.ground.coarse = {weight, factor, contrast};
     }>,
     any_game},
    {"splatoct", "its grain seen twice: weight:size:angle",
     &try_ground<[](MapTrials& trials, const Said& said) {
         const auto [weight, factor, angle] = dev::three_of(said);
         trials.ground.wide = {weight, factor, angle};
     }>,
     any_game},
    {"navwin", "0: ways are looked for cell by cell, over the whole map",
     [](Player& player, const Said& said) {
         // The sense is turned round: `navwin=0` switches the search over the whole map on, and
         // another value switches it off.
         player.change(WayFinder::looks_everywhere, said.text() == "0");
     },
     any_game},
    {"occ", "0: its trees cover nobody",
     &try_out<[](MapTrials& trials, const Said& said) { trials.has_tree_cover = said.text() != "0"; }>,
     any_game},
    {"occdbg", "1: those that cover somebody are red", &try_out<[](MapTrials& trials, const Said& said) {
         // Red stays at full strength while the other two channels fall to about a third. Without
         // an "on" the cover keeps the tint it has.
         if (said.is_on()) trials.tree_cover = {1, 0.35F, 0.35F};
     }>,
     any_game},

    // What stands on the map.
    {"bosspose", "of all behemoths; from 1 on they fight", {0, 100},
     &try_out<[](MapTrials& trials, const Said& said) { trials.boss_pose = said.whole(); }>, any_game},
    {"homek", "how small armies are in the city's gate", {0, 10},
     &try_out<[](MapTrials& trials, const Said& said) { trials.least_at_home = said.real(); }>, any_game},
    {"facaderect", "1: for `facade` an army is a rectangle"},
    {"facade", "1: how much of the city's front armies leave free", &start_with<&dev::watch_front>, any_game},
    {"gatedbg", "1: how armies pass through gates", &start_if_on<&dev::show_passages>, any_game},
    {"namelog", "1: how often the names of the lands look for places", &start_if_on<&dev::log_names>,
     any_game},

    // Windows.
    {"board", "of `open=ranks`: power, arena"},
    {"owned", "the hero of `open=herosplash` is known already"},
    {"inf", "foot soldiers for `open=march_mana`", {0, 1e9}},
    {"army", "or these: infantry:2:500,archer:1:300", {0, 1e9}},
    {"actpeek", "the chest of `open=daily` that is pressed"},
    {"room", "world or alliance, for `open=chat`"},
    {"type", "what is typed there: I_come"},
    {"kb", "height of a keyboard on the screen", {0, 5000}},
    {"open", "and the window, or b:building or gate:object", &dev::open_window},
    {"course", "`openrep` unfolds the course of the fight"},
    {"openrep", "seconds after which the newest report opens", SECONDS, &dev::open_report},
    {"scroll", "how far down the open window is scrolled", {0, 1e6}, &dev::scroll_window, any_game},

    // Lines for programs that read along.
    {"fpslog", "frames in a second", &start<&dev::log_frames>, any_game},
    {"perfskip", "the map is not drawn", &start<&dev::hide_map>, any_game},
    {"perfnoui", "nothing is drawn above city and map",
     [](Player& player, const Said&) {
         for (Control* const layer : player.app.controls.layers()) layer->item().set_visible(false);
     },
     any_game},
    {"perf", "where the time goes; 1: also how long fog takes", &start_with<&dev::log_performance>, any_game},
    {"fxlog", "1: armies that meet in the field", &start_if_on<&dev::log_field_fights>, any_game},
    {"fwsync", "forecasts of fights come at once, as they do anyway"},
    {"chunkkeep", "nothing: the map keeps no pieces beyond the screen"},
    {"paintpads", "nothing: no object has a picture that needs ground of its own"},
    {"paintfg", "nothing: nor one that needs grass before it"},
    {"fwlog", "what these forecasts take, and tell", &dev::log_forecasts, any_game},
    {"memz", "zoom of `memfly`", ZOOM},
    {"memnav", "`memfly` looks for a way first"},
    {"memidle", "seconds for which `memfly` waits", SECONDS},
    {"memfly", "memory while the camera flies over the map", &start_with<&dev::fly_for_memory>},
    {"panwait", "seconds before `paintopen` and `paintpan`", SECONDS},
    {"paintopen", "frames while the map appears", &start_with<&dev::open_map>},
    {"panreveal", "1: `paintpan` opens all of the fog"},
    {"panat", "x:y:zoom of its places, instead of the usual ones", CELLS},
    {"panz", "their zoom", ZOOM},
    {"panstep", "seconds for each of them", {0.01, 600}},
    {"panshot", "a folder for pictures of them"},
    {"panquit", "the program ends after it"},
    {"paintobjs", "it tells what stands there"},
    {"scoutx", "where `paintpath` leads", CELLS},
    {"scouty", "and how far down", CELLS},
    {"paintpath", "it tells the way there, and sends scouts"},
    {"occobjs", "x:y:x:y of a part of the map; `occwalk` tells what stands there", CELLS},
    {"occsec", "seconds for the whole way of `occwalk`", {1, 3600}},
    {"occshots", "moments of it that are told", {0, 1000}},
    {"occroute", "1: it finds its way from place to place"},
    {"occzooms", "its zooms: 1.0,0.6", ZOOM},
    {"occwalk", "instead of the camera alone, an army goes over x:y,x:y behind trees and rocks", CELLS},
    {"paintpan", "frames while the camera moves over the map", &start_with<&dev::pan_over_map>},
    {"fxfly", "the same over a fight", &start<&dev::fly_for_effects>},
    {"fx3", "three fights at once, for so many seconds", SECONDS,
     [](Player& player, const Said& said) {
         player.started.add(dev::fight_three_times(player, said.real()));
     }},
    {"fieldbench", "what forests take, and so many ways through them; then the program ends", {0, 100'000},
     [](Player& player, const Said& said) {
         // With 0, or less, 300 ways are measured.
         const int count = said.whole();
         dev::tell("FIELDBENCH %s", dev::measure_forest(count > 0 ? count : 300));
         player.end();
     },
     no_game},
    {"hsize", "side of the kingdom for `hierbench`", SIDE},
    {"hierbench", "what so many ways take; then the program ends", {0, 100'000},
     [](Player& player, const Said& said) {
         // The side comes from `hsize`, or is 1200 without it. The number of ways is passed on as
         // given: unlike `fieldbench`, 0 isn't replaced here.
         const int side = static_cast<int>(said.real("hsize", 1200));
         dev::tell("HIERBENCH %s", dev::measure_ways(said.whole(), side));
         player.end();
     },
     no_game},

    // Armies.
    {"at", "the second of `arena` from which on it is shown", SECONDS},
    {"arena", "heroes fight there", &dev::fight_in_arena},
    {"navto", "the object to which `navgo` sends one", &dev::march_through_crowd},
    {"navgo", "an army goes where most is in its way",
     [](Player& player, const Said& said) {
         // `navto` and `navgo` share one function. If both are given, the entry of `navto` has
         // already sent the army, and a second call would send another.
         if (!said.all.has("navto")) dev::march_through_crowd(player, said);
     }},
    {"edgein", "seconds after which those of `edgego` arrive", SECONDS},
    {"edgefar", "cells from the wall at which they begin", {0, 100}},
    {"edgedirs", "their directions, from 0 to 7"},
    {"edgego", "armies at the city's edge: out, back, objback, fight or redirect", &dev::play_at_edge},
    {"track", "the map goes with the first army", &start<&dev::track>, any_game},

    {"trace", "1: where each army is seen, frame by frame", &start_if_on<&dev::trace_marches>, any_game},
    {"basemark", "1: marks at the foot of the city's wall", &start_if_on<&dev::mark_base>, any_game},
    {"orderdrag", "1: an order is drawn all the time", &start_if_on<&dev::draw_orders>, any_game},
    {"panx", "cells in a second by which the map moves sideways", {-1000, 1000},
     [](Player& player, const Said& said) { player.started.add(dev::pan_map(player, said.real())); },
     any_game},

    // In a kingdom.
    {"fieldgo", "attacks an army of the ruler of that name",
     [](Player& player, const Said& said) { player.started.add(dev::fight_in_field(player, said.text())); }},
    {"ringplay", "minutes to play on a test stand", {0, 1000},
     [](Player& player, const Said& said) { player.started.add(dev::play_rings(player, said.real())); }},

    // The end.
    {"wait", "seconds before `shot`", SECONDS},
    {"shots", "seconds at which `shot` is taken: 1,5", SECONDS},
    {"shotmap", "`shots` show the map"},
    {"shot", "a picture of the screen, without a display: town.png", &dev::take_pictures, any_screen},
};

// The first entry of that name, or null if there is none. The pointer leads into the constant
// table, so it may be kept.
const Word* word_called(std::string_view name) {
    const Word* const found = std::ranges::find(WORDS, name, &Word::name);
    return found == std::end(WORDS) ? nullptr : found;
}

// Carries out a word if it was given and its action is made for On. The variant is asked by type,
// so the callers can pass every entry of the table: actions for another stage, and entries without
// an action, yield null here and are passed over.
template <class On>
void act_on(const DevWords& words, const Word& word, On& on) {
    const auto* const act = std::get_if<void (*)(On&, const Said&)>(&word.act);
    if (const std::string name(word.name); act && words.has(name)) (*act)(on, {words, name});
}

/// Who comes to a kingdom is there only after a while.
bool is_on_the_way(Player& player) {
    // The connection is there before the game is: until the bar at the bottom is on the screen,
    // the player counts as still coming.
    return player.screen.parts().net.online() && !player.seen("nav_bottom");
}
/// Until then a screen may wait for his answer.
bool is_asked(Player& player) { return player.seen("start_btn") || player.seen("play"); }

}  // namespace

// Clamps to the range that the table gives for this word, so actions needn't check it themselves:
// for `zoom`, from 0.01 to 10, "50" becomes 10. A word that isn't in the table gets the default
// range.
double dev::Said::number(const std::string& text) const {
    const Word* const known = word_called(word);
    const Word::Range range = known ? known->range : Word::Range();
    return math::clamp(DevWords::number(text), range.least, range.most);
}

// Each part is clamped on its own, by the same range: for `resv`, which begins at 0, "5,-3" split
// at the comma gives 5 and 0.
std::vector<double> dev::Said::numbers(std::string_view between) const {
    std::vector<double> numbers;
    for (const std::string& each : text::split(text(), between)) numbers.push_back(number(each));
    return numbers;
}

std::span<const Word> dev::all_words() { return WORDS; }

// True if no kingdom is named and at least one word asks for more than the rules of a session.
// `name` by itself gives false, `screen=map` gives true. A word that nobody knows counts as well,
// and no words at all give false.
bool dev::play_alone(const DevWords& words) {
    return !words.has("kingdom") && !words.has("local") && std::ranges::any_of(words, [](const auto& said) {
        const Word* const word = word_called(said.first);
        return !word || !std::holds_alternative<void (*)(SessionRules&, const Said&)>(word->act);
    });
}

// Whether a word would act on the player's own game. Words that need no game, any game or others
// don't count, nor do entries whose action is one of the first two alternatives of the variant.
// That last test goes by position: if the alternatives are put in another order, it still compiles
// but answers differently.
bool dev::change_game(const DevWords& words) {
    return std::ranges::any_of(words, [](const auto& said) {
        const Word* const word = word_called(said.first);
        return word && (word->needs == own_game || word->needs == any_screen) && word->act.index() > 1;
    });
}

// Either a word says in the table that it needs others, or `open` names one of these windows.
// `open` can't say so in its entry, because it depends on the window.
bool dev::need_others(const DevWords& words) {
    constexpr std::string_view WINDOWS[] = {"sp_al", "sp_noal", "pass", "war", "event", "chat", "ranks"};
    return std::ranges::count(WINDOWS, words.text("open")) > 0 ||
           std::ranges::any_of(words, [](const auto& said) {
               const Word* const word = word_called(said.first);
               return word && word->needs == others;
           });
}

// Only the exact text 1 silences it: `nointro=0` still lets the story be told.
bool dev::tell_story(const DevWords& words) { return words.text("nointro") != "1" && !words.has("ringplay"); }

// Takes the entries that change SessionRules and leaves the others alone. Since the table is
// walked from the top, come_as() already sees the name.
void dev::act(const DevWords& words, SessionRules& rules) {
    for (const Word& word : WORDS) act_on(words, word, rules);
}

// Prepares the game before the player sees it. It works on a copy of the words, because a race may
// have to be added and staged.words shall stay as it was given.
void dev::act(Staged& staged) {
    DevWords words = staged.words;
    const bool needs_somebody = words.has("setup") || words.has("mapv");
    // `setup` and `mapv` need a ruler to act upon. Without a game and without `race`, humans are
    // put in; with a game that is already there, nothing is added.
    if (needs_somebody && !words.has("race") && !staged.game.has_game()) words.add("race=humans");
    Staged with_race{staged.game, words};
    // The question whether there is a game is asked anew for each entry. As long as there is none
    // only `race` may act; once it has begun one, the words below it in the table, such as `mapv`
    // and `resv`, find it and act too.
    for (const Word& word : WORDS)
        if (word.name == "race" || staged.game.has_game()) act_on(words, word, with_race);
    // The actions got with_race and not staged, so the sight they left there has to be carried
    // back, or the caller wouldn't get it.
    staged.sight = std::move(with_race.sight);
    staged.game.touch();
}

// Goes through the table for the running client. The task holds both arguments by reference across
// its waits, so the words and the player have to outlive it.
Task<> dev::act(const DevWords& words, Player& player) {
    Net& net = player.screen.parts().net;
    std::string new_version;
    // The listener writes into new_version by reference. `told` is declared after it and therefore
    // goes first when the task ends, so the string is still there as long as the connection is.
    const Connection told = net.old_client.connect([&](const std::string& url) { new_version = url; });
    const auto has_aged = [&net] { return net.state() == Net::State::old; };
    bool is_told = false;
    // Only a warning: a mistyped word doesn't keep the others from acting.
    for (const auto& [name, text] : words)
        if (!word_called(name)) logs::warning("nobody knows the word \"{}\"", name);
    for (const Word& word : WORDS) {
        const Said said{words, std::string(word.name)};
        if (!words.has(said.word)) continue;
        // Words that need no game act at once, even while the client is still on its way to a
        // kingdom. The others wait here, and since the table is walked one entry at a time, those
        // after them wait as well.
        if (word.needs != no_game) {
            const bool looks = word.needs == any_screen;
            // Three things end the wait: the player has arrived, the kingdom finds the client too
            // old, or, for a word that is content with any screen, a screen waits for the player's
            // answer. Without the last, `shot` could wait for ever in front of a start button that
            // nobody presses.
            while (is_on_the_way(player) && !has_aged() && !(looks && is_asked(player)))
                co_await frames::next();
            // The exchange lets this line be told once, however many words come to this point.
            if (has_aged() && !std::exchange(is_told, true))
                tell("OLD_CLIENT url=%s ver=%d", new_version, CLIENT_BUILD);
            // Without a game, or with a client that is too old, the word is passed over. Those for
            // any screen go on, so `shot` still takes its picture of what is there and ends the
            // program.
            if (!looks && (has_aged() || !player.game().has_game())) continue;
        }
        // The net is around each single word: if one throws, also in the middle of its task, that
        // is logged and the next one has its turn.
        try {
            // Two kinds of action belong to this stage: a plain function, which is done when it
            // returns, and a task. Those for SessionRules or Staged match neither and do nothing
            // here.
            if (const auto* const act = std::get_if<void (*)(Player&, const Said&)>(&word.act)) {
                (*act)(player, said);
            } else if (const auto* const begin = std::get_if<Task<> (*)(Player&, Said)>(&word.act)) {
                // Awaited to its end before the next entry is looked at, so a later word finds the
                // work done. What shall run beside the others is added to player.started instead.
                Task<> doing = (*begin)(player, said);
                co_await std::move(doing);
            }
        } catch (const std::exception& error) {
            logs::warning("{}", error.what());
        }
    }
}
