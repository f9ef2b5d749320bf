#include "screens/dev/allies.h"
#include "screens/dev/scenes.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/ranks/list.h"

namespace {

using dev::Player;
using dev::Stage;

/// Somebody who looks at a list of a kingdom that answers in this manner.
Player& look(Stage& stage, Ranking ranking, const StandIn::Manner& manner = {}) {
    // The boards are filled with the longest name, which shows whether the rows have room for it.
    Player& player = stage.settle();
    dev::serve_all_boards(stage.kingdom, player.game(), dev::news::LONGEST_NAME);
    // Set before the window opens, as opening it is what asks for the list. With `after` at 60 the
    // single second below ends long before the answer, and the list is caught while loading.
    stage.kingdom.orders = manner;
    player.windows().open(window::ranks, std::optional(ranking));
    player.wait(1);
    return player;
}

template <Ranking RANKING>
void board(Stage& stage) {
    // The ranking is a template argument so that each board is a plain function for the table.
    look(stage, RANKING);
}

/// A kingdom that doesn't keep such lists.
void old_kingdom(Stage& stage, Ranking ranking) {
    Player& player = stage.settle();
    // The ranks are refused but the arena is answered, so the same kingdom gives two different
    // pictures: one for a ranking it doesn't know, one for the arena list.
    stage.kingdom.answer(request::rank, {.ok = false, .err = "нельзя"});
    stage.kingdom.answer(request::arena, {.rating = 1200,
                                          .wins = 1,
                                          .top = {{"u1"_id, dev::news::LONGEST_NAME, 1500},
                                                  {"u2"_id, "Мира", 1340},
                                                  {"me"_id, "Ульфрик", 1200, true}}});
    player.windows().open(window::ranks, std::optional(ranking));
    player.wait(1);
}

/// Somebody from the list, of whom the kingdom tells the rest in this manner.
void ruler(Stage& stage, const StandIn::Manner& manner) {
    // The list loads in the usual manner first. The caller's manner is set only after that, so a
    // delay or a refusal meets the profile and not the list behind it.
    Player& player = look(stage, Ranking::power);
    stage.kingdom.answer(request::profile, {.profile = PublicProfile{.uid = "u0"_id,
                                                                     .name = dev::news::LONGEST_NAME,
                                                                     .race = Race::orcs,
                                                                     .tag = "ВОЛК",
                                                                     .power = 90'037,
                                                                     .town_hall = 14,
                                                                     .vip = 3,
                                                                     .avatar = "h:gnash",
                                                                     .frame = "bronze",
                                                                     .kill_points = 43'210,
                                                                     .killed = 9120,
                                                                     .dead = 5200,
                                                                     .pvp_wins = 17,
                                                                     .best = "gnash",
                                                                     .best_level = 21}});
    stage.kingdom.orders = manner;
    // Asks for the profile, so the answer and the manner have to be in place by now.
    player.press("place_1");
    player.wait(1);
}

}  // namespace

dev::Scenes dev::rank_scenes() {
    // Scenes with their own steps are lambdas without captures, which fit beside the plain
    // functions.
    return {
        {"ranks_power", &board<Ranking::power>},
        {"ranks_kills", &board<Ranking::kp>},
        {"ranks_alliances", &board<Ranking::apower>},
        {"ranks_arena", &board<Ranking::arena>},
        {"ranks_loading", [](Stage& stage) { look(stage, Ranking::power, {.after = 60}); }},
        {"ranks_refused",
         [](Stage& stage) { look(stage, Ranking::power, {.refusal = "Сервер не ответил"}); }},
        {"ranks_none",
         [](Stage& stage) {
             // The power list opens full, then the answer for the "event" board is replaced by one
             // without rows before its tab is pressed.
             Player& player = look(stage, Ranking::power);
             stage.kingdom.answer(request::rank, {.board = "event"_id}, "event");
             player.press("rank_event");
             player.wait(1);
         }},
        {"ranks_old_kingdom", [](Stage& stage) { old_kingdom(stage, Ranking::power); }},
        {"ranks_old_arena", [](Stage& stage) { old_kingdom(stage, Ranking::arena); }},
        {"ranked_alliance",
         [](Stage& stage) {
             // look() has waited for the list already, so its first place is there to be pressed.
             look(stage, Ranking::apower).press("place_1");
             stage.player().wait(1);
         }},
        {"ranked_ruler", [](Stage& stage) { ruler(stage, {}); }},
        {"ranked_ruler_loading", [](Stage& stage) { ruler(stage, {.after = 60}); }},
        {"ranked_ruler_refused", [](Stage& stage) { ruler(stage, {.refusal = "Сервер не ответил"}); }},
    };
}
