/*
 * Plays a client against a kingdom in one process, pressing its buttons as a player would and
 * watching what comes of it. A step usually acts through the player or a session, then waits until
 * the expected state shows up, because answers come later. The tests compare up to three views:
 * the game the client holds, the city states got from anna.city(), and the text and buttons on the
 * screen. Where a second player is needed, boris acts through his session alone, without a screen.
 */
#include "engine/slider.h"
#include "game/season/war.h"
#include "kingdom/kingdom.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/army/list.h"
#include "screens/windows/season/arena_replay.h"
#include "tests/together/newcomer.h"

namespace {

/// Two players of one kingdom: anna's whole client, and boris' session.
struct Neighbours {
    Newcomer anna;
    // Built on anna's shore, so anna has to be declared first and outlives him.
    Shore::Device boris{anna.shore, "boris"};

    Neighbours() {
        // Boris arrives first and is listed among the others before anna's own arrival, so he is
        // already there when her client starts.
        anna.shore.arrive(boris, "boris");
        anna.others = {&boris};
        anna.arrive();
    }
};

TEST(Client, leads_a_newcomer_into_the_kingdom_where_he_builds) {
    Newcomer anna;
    anna.arrive();
    const GameState& city = anna.city(anna.player.game());
    EXPECT_EQ(city.race, Race::elves);
    action::start_upgrade(anna.player.game(), "town_hall");
    // The upgrade was started on the client's game; the wait is on the city state, where the order
    // has to turn up.
    anna.wait_until([&] { return !city.build_queue.empty(); });
    EXPECT_EQ(city.build_queue.front().key, BuildingId("town_hall"));
}

TEST(Client, founds_an_alliance_whose_members_talk_trade_and_fight_together) {
    Neighbours both;
    auto& anna = both.anna;
    auto& boris = both.boris;
    dev::Player& player = anna.player;
    GameState &city = anna.city(player.game()), &ally = anna.city(boris.game);

    player.press("alliance");
    player.type("alliance_name", "Волки");
    player.type("alliance_tag", "VLK");
    player.press("found");
    // Both sides are awaited: the city belongs to an alliance, and the window has moved on to show
    // its members.
    anna.wait_until([&] { return !city.alliance.empty() && player.seen("tab_members"); });
    const Task<ActionResult> joining = boris.session.alliance_join(city.alliance);
    anna.wait_until([&] { return joining.done() && ally.alliance == city.alliance; });

    // Written straight into both city states, so that trade needs no building up first; touch()
    // follows each change made by hand.
    for (GameState* const each : {&city, &ally}) {
        each->buildings["market"] = 2;
        each->resources[Resource::food] = 1000;
        each->touch();
    }
    const std::string goods = "goods_" + std::string(ally.uid.text());
    // The comma runs kingdom.wait(1) at each check and then yields the last expression, so the
    // kingdom moves on while the client waits for the button.
    anna.wait_until([&] { return anna.shore.kingdom.wait(1), player.seen(goods); });
    player.press(goods);
    anna.wait_until([&] { return player.seen("send_goods"); });
    // Calls the slider's handler directly instead of dragging it; 600 is within the 1000 food
    // given above.
    player.seen<Slider>("load_food")->on_change(600);
    player.press("send_goods");
    anna.wait_until([&] { return !city.marches.empty(); });
    EXPECT_EQ(city.marches.front().kind, MarchKind::cart);

    // The fort belongs to "lions", not to the alliance just founded, which makes it a target for
    // the rally.
    MapObject fort{.id = "af900", .kind = ObjectKind::afort, .alliance = "lions", .tag = "ЛЕВ"};
    fort.put_at(city.home_pos() + Vec2{9, 0});
    fort.durability = fort.durability_max = 5000;
    anna.shore.kingdom.realm.home.kingdom.objects.put(std::move(fort));
    const OrNone<HeroId> hero = boris.game.heroes.begin()->first;
    const Army army{{{TroopType::infantry, 1}, 10}};
    // Boris calls the rally, so that anna has one to join from her alliance window.
    const Task<RallyAnswer> rally = boris.session.ask(request::rally_start, "af900"_id, hero, army, 600);
    player.press("alliance");
    anna.wait_until([&] { return anna.shore.kingdom.wait(1), player.button("Присоединиться"); });
    player.press_text("Присоединиться");
    player.press("go");
    // The cart is the first march and the joining army the second, so the cart must still be on
    // its way here.
    anna.wait_until([&] { return city.marches.size() == 2; });
    EXPECT_EQ(city.marches.back().kind, MarchKind::rally_join);

    // They wait for each other, and help each other to build.
    GameState& game = player.game();
    // Two states are compared: the wait ends once the client's last march names the same rally as
    // the city's.
    anna.wait_until(
        [&] { return !game.marches.empty() && game.marches.back().rally == city.marches.back().rally; });
    EXPECT_EQ(game.world->rally(game.marches.back().rally).value().leader, "boris");
    // A farm under construction in boris' city, ending 90'000 after his now, gives anna one thing
    // to help with.
    ally.build_queue = {{{ally.now(), ally.now() + 90'000}, "farm", 2, true}};
    ally.touch();
    anna.wait_until(
        [&] { return anna.shore.kingdom.wait(1), player.screen.parts().net.alliance().help == 1; });
    const Task<HelpAnswer> helping = player.screen.parts().net.help_all();
    // No kingdom.wait(1) in this wait, unlike the one above: the count must drop to 0 with the
    // answer to the help itself.
    anna.wait_until([&] { return helping.done(); });
    EXPECT_EQ(player.screen.parts().net.alliance().help, 0) << "before the kingdom tells it";

    // Opens the alliance window only if the chat button is not already on screen.
    if (!player.seen("alliance_chat")) player.press("alliance");
    player.press("alliance_chat");
    player.type("chat_text", "Иду к вам");
    player.press("chat_send");
    // Read from boris' session, which shows that the words reached the other player and not just
    // anna's own screen.
    anna.wait_until([&] { return !boris.session.history(ChatRoom::alliance).empty(); });
    EXPECT_EQ(boris.session.history(ChatRoom::alliance).back().text, "Иду к вам");
}

TEST(Client, gets_soldiers_back_from_an_alliance_that_he_has_left) {
    Neighbours both;
    auto& anna = both.anna;
    auto& boris = both.boris;
    dev::Player& player = anna.player;
    EXPECT_TRUE(player.reads("правителей на карте 2"));

    GameState &city = anna.city(player.game()), &ally = anna.city(boris.game);
    const Task<ActionResult> founding = boris.session.alliance_create("Волки", "VLK");
    anna.wait_until([&] { return founding.done() && !ally.alliance.empty(); });
    const Task<ActionResult> joining = anna.session.alliance_join(ally.alliance);
    anna.wait_until([&] { return joining.done() && city.alliance == ally.alliance; });
    // This fort carries the alliance both players are in, so anna may send soldiers into it.
    MapObject fort{.id = "af900", .kind = ObjectKind::afort, .alliance = ally.alliance, .tag = "VLK"};
    fort.put_at(city.home_pos() + Vec2{9, 0});
    anna.shore.kingdom.realm.home.kingdom.objects.put(std::move(fort));
    // Waits until the client knows the fort, opens its window, then waits for the button before
    // pressing it. Used for both sending and taking back, since the window has to be opened anew
    // after the alliance is left.
    const auto look = [&](const char* button) {
        const auto* const objects = &player.game().kingdom->objects;
        anna.wait_until([&] { return anna.shore.kingdom.wait(1), objects->find("af900"); });
        player.windows().open(window::object, "af900"_id, std::vector<Id>());
        anna.wait_until([&] { return anna.shore.kingdom.wait(1), player.seen(button); });
        player.press(button);
    };
    // Taken before any soldier leaves, as the measure for both waits below: fewer after sending,
    // exactly as many after the return.
    const double soldiers = army_size(city.troops);
    look("reinforce");
    player.press_text("все");
    player.press("garrison_go");
    anna.wait_until([&] { return army_size(city.troops) < soldiers; });

    const Task<ActionResult> leaving = anna.session.alliance_leave();
    anna.wait_until([&] { return leaving.done() && city.alliance.empty(); });
    // By now the city has no alliance, yet the fort must still offer him his soldiers.
    look("take_back");
    anna.wait_until([&] { return army_size(city.troops) == soldiers; });
    anna.wait_until([&] { return player.reads("Из крепости вернулись"); });
}

TEST(Client, hears_of_events_season_and_war_and_duels) {
    Neighbours both;
    auto& anna = both.anna;
    dev::Player& player = anna.player;

    player.press("events");
    const std::pair<const char*, const char*> tabs[] = {
        {"Событие", "Награды за очки"}, {"Пропуск", "уровень 0 из 30"}, {"Война", "Ваш лагерь: «Тарвелия»"}};
    for (const auto& [tab, told] : tabs) {
        player.press_text(tab);
        // The init-capture gives the lambda a plain reference of its own, as some compilers refuse
        // to capture a structured binding directly.
        anna.wait_until([&, &told = told] { return player.reads(told); });
    }
    player.press_text("Арена");
    anna.wait_until([&] { return player.seen("duel"); });
    player.press("duel");
    // The replay has to be up before its skip button can be pressed.
    anna.wait_until([&] { return arena::layer(session_app().controls); });
    player.press_text("Пропустить");
    anna.wait_until([&] { return player.button("К арене"); });
    EXPECT_EQ(player.times_read("Рейтинг"), 1) << "the card tells it, and nothing else";
    player.press_text("К арене");
    // One duel has been fought, which leaves 4 of 5.
    anna.wait_until([&] { return player.reads("Боёв сегодня: 4 из 5"); });
    EXPECT_TRUE(player.reads("Нападение на"));
}

/// The land that he looks at goes while the pictures of the next one are still to come.
TEST(Client, looks_at_the_map_while_his_city_moves_to_the_war_and_home) {
    constexpr int LARGE = 400;
    Newcomer anna(LARGE, true);
    anna.arrive();
    dev::Player& player = anna.player;
    // Exactly the lowest level the war asks for, so the move below also tests that limit.
    anna.city(player.game()).buildings["town_hall"] = war::MIN_TOWN_HALL;
    anna.shore.kingdom.wait(1);  // the season begins
    // Each move starts from the map and must end on the city view, with the game on the map asked
    // for. The map is shown again at each call because the move before it ended on the city.
    const auto move = [&](const auto& request, MapName to) {
        player.screen.show_screen(View::map);
        const auto moving = anna.session.ask(request);
        anna.wait_until([&] { return moving.done() && player.screen.parts().outlook.on_city(); });
        EXPECT_EQ(player.game().map_id, to);
    };
    move(request::war_move, MapName::war);
    move(request::war_home, MapName::home);

    // A lost connection changes nothing of what he sees.
    player.screen.show_screen(View::map);
    const MapView& map = player.screen.map_view();
    // Without this wait both textures could be empty, and their comparison at the end would prove
    // nothing.
    anna.wait_until([&] { return bool(map.land_tints()); });
    const Texture tints = map.land_tints();
    int entered = 0;
    // Connected before leaving, so that the new entry cannot be missed; the count starts at 0 and
    // tells only of entries from here on.
    const Connection heard = anna.session.entered.connect([&] { ++entered; });
    anna.session.leave();
    anna.session.enter();
    anna.wait_until([&] { return entered > 0; });
    EXPECT_TRUE(player.screen.parts().outlook.on_map());
    // The same texture as before the break, so the map was not drawn afresh on entering again.
    EXPECT_EQ(map.land_tints(), tints);
}

}  // namespace
