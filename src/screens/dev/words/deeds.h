#pragma once

#include "game/march/battle_report.h"
#include "screens/dev/words/word.h"

// What words do, where it takes more than a line.

class MapView;
struct MapTrials;

namespace dev {

// To a game that nobody has seen yet.

/// Begins a new one where the words ask for it.
void begin_game(staging::Staged& staged, const Said& said);
void settle_land(staging::Staged& staged, const Said& said);
void be_newcomer(staging::Staged& staged, const Said& said);
void do_activity(staging::Staged& staged, const Said& said);
void set_up(staging::Staged& staged, const Said& said);
void set_resources(staging::Staged& staged, const Said& said);
void set_wounded(staging::Staged& staged, const Said& said);
void set_levels(staging::Staged& staged, const Said& said);
void build(staging::Staged& staged, const Said& said);
/// For windows that hurry it.
void begin_work(staging::Staged& staged, const Said& said);

// To the client.

/// What some of the known moments are about begins only now.
void go_on(Player& player, const Said& said);
void cut_screen(Player& player, const Said& said);
void raise_building(Player& player, const Said& said);
void focus(Player& player, const Said& said);
void zoom(Player& player, const Said& said);
void go_to_task(Player& player, const Said& said);

/// As a game was staged to be looked at.
void look(Player& player, const staging::Sight& sight);
void set_zoom(MapView& map, double zoom);

/// The display shows all the frames that it can while somebody fights in the arena.
Task<> hurry_arena(Player& player);
/// Frames have fewer pixels: "800x450".
void thin_out(Player& player, const Said& said);

// On the screen that tells of a lost connection.

/// Presses its button when the kingdom keeps the player waiting for too long.
Task<> retry_while_waiting(Player& player, Said said);
Task<> show_lost_line(Player& player, Said said);

// To armies on the map.

/// One who is in the city, or none.
HeroId free_hero(const GameState& game);

/// To the most crowded target, or to one that is named.
void march_through_crowd(Player& player, const Said& said);
void play_at_edge(Player& player, const Said& said);
/// The map goes with the player's first army.
Task<> track(Player& player);
/// Against an invented ruler.
void fight_in_arena(Player& player, const Said& said);
/// Six attacks, and their reports.
Task<> play_series(Player& player);
/// The newest report becomes one of a rally, and its fight is shown.
Task<> report_rally(Player& player);
/// What its members read, with so many soldiers in all.
std::vector<RallyRow> rally_rows(int soldiers);
Task<> fight_three_times(Player& player, double seconds);

// In a real kingdom.

/// Leaves it twice, and comes back.
Task<> relogin(Player& player, Said said);
/// Attacks an army of that ruler wherever it is.
Task<> fight_in_field(Player& player, std::string enemy);
/// On a test stand: prepares the player, goes to the war and attacks a shrine. It can end after "home" or
/// "move".
Task<> fight_in_war(Player& player, Said said);
/// Plays on a test stand for some minutes.
Task<> play_rings(Player& player, double minutes);

// In the kingdom within the program.

/// The player belongs to that alliance.
void join(Player& player, Id alliance);
void ask_for_help(Player& player, const Said& said);

// Windows.

void open_window(Player& player, const Said& said);
/// What `open` knows beside buildings and objects.
std::vector<std::string_view> openers();
Task<> open_report(Player& player, Said said);
Task<> scroll_window(Player& player, Said said);

// Over the map.

/// The foot of the city's wall, and how far the armies around it stand from that.
Task<> mark_base(Player& player);
Task<> hide_map(Player& player);
Task<> trace_marches(Player& player);
/// Sideways, and back where the land ends.
Task<> pan_map(Player& player, double speed);
/// As if a finger drew them.
Task<> draw_orders(Player& player);

// On painted ground.

/// Another folder with it, or none of it at all.
void choose_ground(Player& player, const Said& said);
/// "0.7:3:0.2"; a missing second number is 1, a missing third one 0.
std::array<double, 3> three_of(const Said& said);
/// A folder of plain pictures.
void show_stand(MapTrials& trials, const Said& said);
/// From a developer's own server, or from one on this machine whose certificate nobody has signed.
void fetch_ground(Player& player, const Said& said);
/// How armies pass through gates.
Task<> show_passages(Player& player);

// What they measure and tell, a line each time.

Task<> log_frames(Player& player);
Task<> log_performance(Player& player, Said said);
Task<> trace_moves(Player& player);
/// How often the names of the lands look for places.
Task<> log_names(Player& player);
/// How much of the city's front is seen behind armies.
Task<> watch_front(Player& player, Said said);
Task<> fly_for_memory(Player& player, Said said);
Task<> fly_for_effects(Player& player);
/// How long frames take when the map appears, and while the camera moves over it.
Task<> open_map(Player& player, Said said);
Task<> pan_over_map(Player& player, Said said);
Task<> walk_behind_cover(Player& player, Said said);
Task<> log_field_fights(Player& player);
void log_forecasts(Player& player, const Said& said);
/// As JSON: what the pathfinder takes for so many ways on a kingdom of that side.
std::string measure_ways(int count, int side);
/// As JSON: what forests take to grow, and so many ways with and without them.
std::string measure_forest(int count);
std::string map_counters(const MapView& map);

/// Writes what is on the screen into a file, or tells why it cannot.
void keep_picture(Player& player, const std::string& file);
/// Writes pictures at their seconds, and ends the program.
Task<> take_pictures(Player& player, Said said);

}  // namespace dev
