#include "base/format.h"
#include "content/game.h"
#include "content/quests.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "engine/scroll_area.h"
#include "engine/text_field.h"
#include "game/city/actions.h"
#include "game/city/buildings.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "screens/dev/allies.h"
#include "screens/dev/kingdom_news.h"
#include "screens/dev/player.h"
#include "screens/dev/stand_in.h"
#include "screens/dev/words/deeds.h"
#include "screens/windows/list.h"
#include "staging/states/parts.h"

// `open=…`: windows, and situations that one would have to bring about first.

namespace {

using dev::Player;
using dev::Said;

template <class... Params, class... Args>
void open(Player& player, const WindowKind<Params...>& kind, const Args&... args) {
    player.game().touch();
    player.windows().open(kind, args...);
}

template <const auto& KIND, auto... ARGUMENTS>
void shown(Player& player, const Said&) {
    open(player, KIND, ARGUMENTS...);
}

/// The one within the program, which says whatever is asked of it, or null.
StandIn* kingdom_within(Player& player) { return dynamic_cast<StandIn*>(&player.screen.parts().net); }

void press(Player& player, std::string_view text) {
    if (Button* const button = player.button(text)) button->press();
}

Task<> later(double seconds, Callback<void()> then) {
    co_await frames::after(seconds);
    then();
}

// The player, and what he has got.

void heroes(Player& player, const Said& said) {
    open(player, window::heroes, staging::hero(player.game(), 0));
    if (said.text() == "talents") press(player, "Таланты");
}

void celebrate_hero(Player& player, const Said& said) {
    const QuestChapter& first = data().quests.chapters.front();
    player.screen.parts().guide.celebrate_chapter(first.reward, first.title, said.all.has("owned"));
}

void receive_chest(Player& player, const Said&) {
    player.screen.parts().guide.show_received(data().game.activity.chests.front().reward, "Сундук 20 очков",
                                              "chest_silver");
}

void daily(Player& player, const Said& said) {
    open(player, window::daily);
    if (!said.all.has("actpeek")) return;
    if (Button* const chest = player.seen<Button>("chest_" + said.all.text("actpeek"))) chest->press();
}

// Work that can be finished sooner.

/// The first that is built.
BuildingId site(const DevWords& words) {
    const std::vector<std::string> built = words.list("build");
    return (built.empty() ? std::nullopt : BuildingId::known(built.front())).value_or("farm");
}

void speed_up(Player& player, const Said& said) {
    const BuildingId key = site(said.all);
    if (!rules::building_queue_entry(player.game(), key))
        throw std::runtime_error(text::filled("open=%s: %s is not built", said.text(), key.text()));
    open(player, window::speedup, QueueKind::build, key);
}

void begin_queues(GameState& game) {
    action::start_train(game, TroopType::infantry, 1, 200);
    action::start_heal(game);
}

void speed_up_training(Player& player, const Said&) {
    begin_queues(player.game());
    player.started.add(
        later(1, [&player] { open(player, window::speedup, QueueKind::train, BuildingId("barracks")); }));
}

void speed_up_healing(Player& player, const Said&) {
    action::start_heal(player.game());
    player.started.add(later(1, [&player] { open(player, window::speedup, QueueKind::heal, BuildingId()); }));
}

// Armies.

void march_to(Player& player, const MapObject& target, MarchKind kind) {
    open(player, window::march, MarchTarget(target.id), kind, Vec2());
}

/// "infantry:2:500,archer:1:300".
Army army_of(const Said& said) {
    Army army;
    for (const std::string& entry : said.list()) {
        const std::size_t sign = entry.rfind(':');
        if (sign == std::string::npos) continue;
        if (const auto troop = Troop::parse(entry.substr(0, sign)))
            army[*troop] = std::trunc(said.number(entry.substr(sign + 1)));
    }
    return army;
}

void gather_guarded_mana(Player& player, const Said& said) {
    GameState& game = player.game();
    const MapObject& spring = staging::find(game, ObjectKind::mana, "spring of mana");
    game.kingdom->objects.change(spring.id, [](MapObject& guarded) { guarded.guard = true; });
    rules::reveal(game, spring.at(), 4);
    const double soldiers = said.real("inf", 40);
    game.troops =
        said.all.has("army") ? army_of(Said{said.all, "army"}) : Army{{staging::FOOT, std::trunc(soldiers)}};
    march_to(player, spring, MarchKind::gather);
}

void look_at_camp(Player& player, const Said&) {
    const MapObject& camp = staging::live_camp(player.game());
    rules::reveal(player.game(), camp.at(), 4);
    const auto selected = player.screen.map_view().selection();
    open(player, window::object, camp.id, std::vector<Id>(selected.begin(), selected.end()));
}

bool gathers(const March& march) { return march.phase == MarchPhase::work && march.gather.has_value(); }

Task<> press_next_frame(Player& player, std::string text) {
    co_await frames::next();
    press(player, text);
}

/// An army that gathers could attack a camp.
void ask_gatherers(Player& player, const Said&) {
    GameState& game = player.game();
    const auto last = std::find_if(game.marches.rbegin(), game.marches.rend(), gathers);
    if (last == game.marches.rend()) return;
    const Id army = last->id;
    const MapObject& camp = staging::live_camp(game);
    rules::reveal(game, camp.at(), 4);
    dev::look(player, {.cell = camp.at(), .level = {}, .selected = {army}});
    open(player, window::object, camp.id, std::vector<Id>{army});
    player.started.add(press_next_frame(player, "Атаковать выбранным"));
}

void look_at_gatherers(Player& player, const Said& said) {
    constexpr double DONE = 0.4;
    GameState& game = player.game();
    const auto march = std::ranges::find_if(game.marches, gathers);
    if (march == game.marches.end()) return;
    const std::int64_t length = march->work_end - march->work_start;
    march->work_start -= static_cast<std::int64_t>(DONE * static_cast<double>(length));
    march->work_end = march->work_start + length;
    dev::look(player, {.cell = rules::march_pos(game, *march), .level = {}, .selected = {march->id}});
    if (said.text() == "gathernode") open(player, window::object, march->target.object, std::vector<Id>());
}

void march_card(Player& player, const Said&) {
    const GameState& game = player.game();
    const auto selected = player.screen.map_view().selection();
    if (!game.marches.empty())
        open(player, window::march_card, selected.empty() ? game.marches.front().id : selected.front());
}

void newest_report(Player& player, const Said&) {
    if (!player.game().reports.empty()) open(player, window::report, player.game().reports.front().id);
}

// Talk.

void chat(Player& player, const Said& said) {
    if (auto* const kingdom = kingdom_within(player)) {
        if (player.game().alliance.empty()) dev::join(player, "dev");
        dev::talk(*kingdom);
    }
    if (said.all.has("kb")) player.change(device().keyboard_height, said.real("kb", 0));
    player.screen.parts().chat.open(said.all.text("room") == "alliance" ? ChatRoom::alliance
                                                                        : ChatRoom::world);
    if (!said.all.has("type")) return;
    if (TextField* const field = player.seen<TextField>("chat_text")) {
        std::string text = said.all.text("type");
        std::ranges::replace(text, '_', ' ');
        field->set_text(text);
        field->on_change();
    }
}

// The kingdom.

void rankings(Player& player, const Said& said) {
    if (auto* const kingdom = kingdom_within(player)) dev::serve_all_boards(*kingdom, player.game());
    const auto board = kind_named<Ranking>(said.all.text("board"));
    open(player, window::ranks, std::optional(board.value_or(Ranking::power)));
}

/// Where the kingdom tells of no season, one is made up.
void season_pass(Player& player, const Said&) {
    constexpr int POINTS = 1250, CLAIMED = 5;
    auto* const kingdom = kingdom_within(player);
    if (kingdom && !kingdom->seen.live.season) {
        kingdom->seen.live.season = dev::news::pass(player.game().now(), POINTS, CLAIMED);
        kingdom->live_changed();
    }
    open(player, window::events, EventsTab::pass);
}

constexpr struct {
    std::string_view name;
    void (*open)(Player&, const Said&);
} OPENERS[] = {
    {"army", &shown<window::army>},
    {"heroes", &heroes},
    {"profile", [](Player& player, const Said&) { open(player, window::profile, std::nullopt); }},
    {"ranks", &rankings},
    {"pass", &season_pass},
    {"war", &shown<window::events, EventsTab::war>},
    {"event",
     [](Player& player, const Said&) {
         player.started.add(later(5, [&player] { open(player, window::events, EventsTab::event); }));
     }},
    {"herosplash", &celebrate_hero},
    {"chest", &receive_chest},
    {"avatar", &shown<window::avatar>},
    {"march_mana", &gather_guarded_mana},
    {"rename", &shown<window::rename>},
    {"talents", &heroes},
    {"quests", &shown<window::quests>},
    {"daily", &daily},
    {"speedup", &speed_up},
    {"reports", &shown<window::reports>},
    {"report", &newest_report},
    {"rally",
     [](Player& player, const Said&) {
         march_to(player, staging::boss(player.game(), "troll"), MarchKind::attack);
     }},
    {"march_ai",
     [](Player& player, const Said&) {
         march_to(player, staging::find(player.game(), ObjectKind::ai, "city of a computer"),
                  MarchKind::attack);
     }},
    {"events", &shown<window::events, EventsTab::last>},
    {"rookie", &shown<window::rookie, 0>},
    {"expedition", &shown<window::events, EventsTab::expedition>},
    {"summon", [](Player& player, const Said&) { open(player, window::summon, std::nullopt); }},
    {"shop", &shown<window::shop, ShopTab::shop>},
    {"items", &shown<window::items>},
    {"settings", &shown<window::settings>},
    {"chat", &chat},
    {"target", &look_at_camp},
    {"gatherask", &ask_gatherers},
    {"gatherview", &look_at_gatherers},
    {"gathernode", &look_at_gatherers},
    {"info", &march_card},
    {"sp_train", &speed_up_training},
    {"sp_heal", &speed_up_healing},
    {"city_q", [](Player& player, const Said&) { begin_queues(player.game()); }},
    {"sp_noal", &speed_up},
    {"sp_al",
     [](Player& player, const Said& said) {
         dev::join(player, "dev");
         speed_up(player, said);
     }},
};

void open_building(Player& player, const std::string& name) {
    const auto key = BuildingId::known(name);
    if (!key || !player.game().buildings.contains(*key))
        throw std::runtime_error(text::filled("open=%s: nobody knows that", name));
    open(player, window::building, *key);
}

}  // namespace

std::vector<std::string_view> dev::openers() {
    std::vector<std::string_view> names;
    for (const auto& opener : OPENERS) names.push_back(opener.name);
    return names;
}

/// Whether or not the town can afford it.
void dev::begin_work(staging::Staged& staged, const Said& said) {
    constexpr std::string_view WINDOWS[] = {"speedup", "sp_al", "sp_noal"};
    GameState& game = staged.game;
    const BuildingId key = site(said.all);
    const std::int64_t now = game.now(), lasts = rules::build_time(game, key);
    if (std::ranges::count(WINDOWS, said.text()) == 0 || rules::building_queue_entry(game, key) || lasts == 0)
        return;
    game.build_queue.push_back({{now, now + lasts}, key, rules::building_level(game, key) + 1});
}

void dev::open_window(Player& player, const Said& said) {
    const std::string what = said.text();
    if (what.starts_with("gate:")) {
        const auto gate = Id::known(what.substr(5));
        if (!gate || !player.game().kingdom->objects.find(*gate))
            throw std::runtime_error(text::filled("open=%s: there is no such object", what));
        return open(player, window::object, *gate, std::vector<Id>());
    }
    if (what.starts_with("b:")) return open_building(player, what.substr(2));
    const auto* const opener = std::ranges::find(OPENERS, what, [](const auto& one) { return one.name; });
    if (opener == std::end(OPENERS)) return open_building(player, what);
    opener->open(player, said);
}

Task<> dev::open_report(Player& player, Said said) {
    co_await frames::after(said.real());
    newest_report(player, said);
    if (!said.all.has("course")) co_return;
    co_await frames::next();
    press(player, "Ход боя");
}

Task<> dev::scroll_window(Player& player, Said said) {
    for (int i = 0; i < 3; ++i) co_await frames::next();
    if (!player.windows().is_open()) co_return;
    for (ScrollArea* const area : player.windows().window()->all<ScrollArea>()) area->set_offset(said.real());
}
