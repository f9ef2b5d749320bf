/*
 * Puts alliance windows on show in states that are hard to meet by playing. A scene settles a
 * player with or without an alliance, writes what the kingdom knows and how it answers into
 * `stage.kingdom`, or objects into the player's land, and only then opens the window and waits for
 * it to appear. That order matters: a scene is over once its last wait is, so what it should show
 * has to be there before. The table at the end gives each state its name.
 */
#include "base/format.h"
#include "engine/slider.h"
#include "game/march/routes.h"
#include "kingdom/kingdom.h"
#include "screens/dev/allies.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/army/list.h"

namespace {

using dev::Player;
using dev::Stage;

// Seconds of the player's time after opening, pressing or tapping, so that the next step finds its
// controls and the scene ends on a finished window.
constexpr double APPEARS = 1;

// Whatever the window should show is put into the kingdom before this call. Its wait lets callers
// press or type right afterwards.
void open(Player& player) {
    player.windows().open(window::alliance);
    player.wait(APPEARS);
}

// For a player who has no alliance: unlike member(), this joins none. The last two numbers of the
// rows are equal in the first, far apart in the second and differ by one in the third, so the list
// shows a full, a roomy and a nearly full case.
void ways_in(Stage& stage, const StandIn::Manner& manner = {}) {
    Player& player = stage.settle();
    stage.kingdom.seen.alliances = {{"a1"_id, "Стражи Севера", "СЕВ", 50, 50},
                                    {"a2"_id, "Вольные", "ВОЛЯ", 12, 50},
                                    {"a3"_id, "Щит и меч королевства Т", "ЩИТ", 49, 50}};
    // Set after settle(), so that settling isn't delayed or refused, and before open(), so that
    // the window's own questions are. With `.after = 60` the one second that open() waits ends
    // long before the answer is due.
    stage.kingdom.orders = manner;
    open(player);
}

/// A member, with as many allies as there can be.
Player& member(Stage& stage, Race race = Race::humans) {
    Player& player = stage.settle(race);
    // Scenes that want another alliance change `seen.alliance` after this call, on top of what
    // full_alliance() gives.
    dev::join(stage, dev::full_alliance());
    return player;
}

// `page` is the name of a tab, not its text. press() throws when it sees no such control, so the
// window has to have appeared first, and the page then gets a wait of its own.
void open_page(Player& player, const char* page) {
    open(player);
    player.press(page);
    player.wait(APPEARS);
}

/// The kingdom tells of all that an alliance does, in this manner.
void life(Stage& stage, const char* page, const StandIn::Manner& manner = {}) {
    Player& player = member(stage);
    // The answer is made from the player's own clock, so it can only be prepared once he has
    // settled.
    stage.kingdom.answer(request::alliance_life, dev::alliance_life(player.game().now()));
    stage.kingdom.seen.alliance.gifts = 9;
    stage.kingdom.orders = manner;
    open_page(player, page);
}

void at_war(Stage& stage) {
    Player& player = member(stage);
    const std::int64_t now = player.game().now();
    AllianceView& alliance = stage.kingdom.seen.alliance;
    // `built_at` lies 754 after now, so the fort is still being built. The donors add up to the
    // garrison, 9000 + 3500 = 12'500; whoever changes one of these numbers should change the
    // others.
    alliance.fort = {.id = "fort"_id,
                     .x = 40,
                     .y = 61,
                     .durability = 7400,
                     .durability_max = 20'000,
                     .built_at = now + 754,
                     .garrison = 12'500,
                     .guard = 4000,
                     .donors = {{"Мира", 9000}, {"Рагнар", 3500}},
                     .mine = 900};
    alliance.flags_hit = {{.x = 44, .y = 70, .durability = 900, .durability_max = 5000}};
    const std::pair<const char*, AllianceNews::Kind> NEWS[] = {
        {"На крепость альянса объявлен сбор: ведёт [ВОЛК] Рагнар", AllianceNews::Kind::attacked},
        {"Сбор на Каменного тролля победил", AllianceNews::Kind::win},
        {"Флаг (44, 70) устоял: нападал [ВОЛК] Рагнар", AllianceNews::Kind::held},
        {"Сбор на логово дракона разбит", AllianceNews::Kind::fail},
        {"Мира объявила сбор на логово дракона", AllianceNews::Kind::info},
        {"Флаг (40, 66) сгорел", AllianceNews::Kind::lost}};
    // Newest first, each entry 700 older than the one before: the first is at now - 40, the last
    // at now - 20'340. `i % 6` goes through the six kinds five times, which makes the log long
    // enough to show each of them again and again.
    for (int i = 0; i < 30; ++i)
        alliance.war_log.push_back({now - 40 - 700 * i, NEWS[i % 6].first, NEWS[i % 6].second});
    open_page(player, "tab_war");
}

void cart(Stage& stage, int market) {
    Player& player = member(stage);
    AllianceSocialView view = dev::alliance_life(player.game().now());
    view.market.level = market;
    stage.kingdom.answer(request::alliance_life, view);
    stage.kingdom.city()->resources = {
        {Resource::food, 45'500}, {Resource::wood, 8000}, {Resource::gold, 640}};
    // Both scenes that set the city's resources directly call touch() after it. The wait comes
    // before the window opens, not after.
    stage.kingdom.city()->touch();
    player.wait(APPEARS);
    player.windows().open(window::send_goods, "ally_0"_id, dev::news::LONGEST_NAME);
    player.wait(APPEARS);
    if (market > 0) {
        // Without a market this slider isn't looked for: seen() would give null where there is
        // none. The value is set from code, so `on_change` is called by hand to tell the window of
        // the 5000, well within the 45'500 in store.
        Slider& food = *player.seen<Slider>("load_food");
        food.set_value(5000);
        food.on_change(5000);
    }
    player.wait(APPEARS);
}

void rallies(Stage& stage) {
    Player& player = member(stage);
    // The second rally starts 1500 later, at now + 1790. The two differ in the rest as well: a
    // name of the greatest length against a short one, not joined against joined.
    const auto launch = static_cast<std::int64_t>(player.game().now()) + 290;
    stage.kingdom.seen.alliance.rallies = {{.id = "r1"_id,
                                            .boss = "boss"_id,
                                            .boss_name = "Логово дракона",
                                            .leader_name = dev::news::LONGEST_NAME,
                                            .launch_at = launch,
                                            .members = 3},
                                           {.id = "r2"_id,
                                            .boss = "boss"_id,
                                            .boss_name = "Каменный тролль",
                                            .leader_name = "Рагнар",
                                            .launch_at = launch + 1500,
                                            .members = 1,
                                            .joined = true}};
    open(player);
}

/// Something that alliances fight for, beside the player's city, with soldiers of his.
Id site(Player& player, ObjectKind kind, Id holder) {
    // Goes straight into the player's land, six cells to the right of his city, under a fixed id,
    // so a scene has one site at most. The 900 soldiers of the garrison are the same 900 that
    // `donors` lists under his uid: all of them are his.
    GameState& game = player.game();
    const Vec2 place = game.home_pos() + Vec2{6, 0};
    game.kingdom->objects.put({.id = "site"_id,
                               .kind = kind,
                               .x = place.x,
                               .y = place.y,
                               .alliance = holder,
                               .tag = "СЕВ",
                               .durability = 9000,
                               .durability_max = 10000,
                               .garrison = {{{TroopType::infantry, 1}, 900}},
                               .donors = {{game.uid, {{{TroopType::infantry, 1}, 900}}}}});
    return "site"_id;
}

void fort(Stage& stage, Id holder) {
    Player& player = member(stage);
    // site() has put the object on the land before open() is entered. The empty list says that no
    // armies are selected.
    player.windows().open(window::object, site(player, ObjectKind::afort, holder), std::vector<Id>());
    player.wait(APPEARS);
}

/// A place for a flag or a fort, of which the player can pay neither.
void land(Stage& stage) {
    Player& player = member(stage);
    stage.kingdom.city()->resources = {
        {Resource::food, 45'500}, {Resource::wood, 8000}, {Resource::stone, 6400}};
    stage.kingdom.city()->touch();
    // Cleared so that the tap meets bare ground and not some object. The cell starts four to the
    // left and three down from the city and moves left past forest: if x - 4 is wooded, x - 5 is
    // tried next. to_canvas() then turns the cell into the point to touch.
    player.game().kingdom->objects.clear();
    const MapView& map = dev::look_out(player);
    Vec2 cell = (player.game().home_pos() + Vec2{-4, 3}).rounded();
    while (rules::forest_cell(player.game(), cell)) --cell.x;
    player.tap(map.to_canvas(cell));
    player.wait(APPEARS);
}

}  // namespace

// Functions that take more than a Stage are wrapped in lambdas, since default arguments are lost
// in a function pointer; the others are given by address.
dev::Scenes dev::alliance_scenes() {
    return {
        {"alliance_none", [](Stage& stage) { ways_in(stage); }},
        {"alliance_founding",
         [](Stage& stage) {
             ways_in(stage);
             stage.player().type("alliance_name", "Стражи");
             show_keyboard(stage.player());
         }},
        {"alliance_loading", [](Stage& stage) { ways_in(stage, {.after = 60}); }},
        {"alliance_not_loaded", [](Stage& stage) { ways_in(stage, {.lost = true}); }},
        {"alliance_members", [](Stage& stage) { open(member(stage)); }},
        {"alliance_leaving",
         [](Stage& stage) {
             Player& player = member(stage);
             // Leaves one member, the first, before the window opens, so leaving is asked of
             // somebody who is alone.
             stage.kingdom.seen.alliance.members.resize(1);
             open(player);
             player.press("leave");
             player.wait(APPEARS);
         }},
        {"alliance_rallies", &rallies},
        {"alliance_war", &at_war},
        {"alliance_war_quiet", [](Stage& stage) { open_page(member(stage), "tab_war"); }},
        {"alliance_technologies", [](Stage& stage) { life(stage, "tab_technologies"); }},
        {"alliance_shop", [](Stage& stage) { life(stage, "tab_shop"); }},
        {"alliance_gifts", [](Stage& stage) { life(stage, "tab_gifts"); }},
        {"alliance_gifts_none",
         [](Stage& stage) {
             Player& player = member(stage);
             // Everything but `gift_next` keeps its default, so the page has no gifts to list.
             stage.kingdom.answer(request::alliance_life, {.gift_next = 100});
             open_page(player, "tab_gifts");
         }},
        {"alliance_life_loading", [](Stage& stage) { life(stage, "tab_shop", {.after = 60}); }},
        {"alliance_life_refused",
         [](Stage& stage) { life(stage, "tab_shop", {.refusal = "Сервер не ответил"}); }},
        {"alliance_cart", [](Stage& stage) { cart(stage, 4); }},
        {"alliance_cart_no_market", [](Stage& stage) { cart(stage, 0); }},
        {"alliance_rally_call",
         [](Stage& stage) {
             Player& player = member(stage);
             player.windows().open(window::rally, site(player, ObjectKind::afort, "a2"_id));
             player.wait(APPEARS);
         }},
        {"alliance_fort", [](Stage& stage) { fort(stage, "a1"_id); }},
        {"alliance_fort_of_others", [](Stage& stage) { fort(stage, "a2"_id); }},
        {"alliance_land", &land},
        {"alliance_garrison",
         [](Stage& stage) {
             Player& player = member(stage, Race::orcs);
             player.windows().open(window::garrison, site(player, ObjectKind::afort, "a1"_id));
             player.wait(APPEARS);
         }},
    };
}
