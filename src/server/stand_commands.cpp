#include "server/stand_commands.h"

#include "base/format.h"
#include "content/heroes.h"
#include "game/city/sight.h"
#include "game/defence/raids.h"
#include "game/defence/wall.h"
#include "game/heroes/heroes.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/sending.h"
#include "kingdom/gates.h"
#include "protocol/reply.h"
#include "server/gate.h"
#include "server/services/alliances.h"
#include "staging/town.h"

namespace {

using stand::Kingdom;

/// A command that has nothing to say answers `Done`; the player's state follows by itself.
struct Done {};

struct Count {
    bool ok = true;
    std::size_t n = 0;
    static constexpr Fields fields{field("ok", &Count::ok), field("n", &Count::n)};
};

// The player.

/// Old battles, as long as wished, so that a player has as much as after weeks.
Count reports(Kingdom&, GameState& player, int count, int size) {
    for (int i = 1; i <= count; ++i) {
        Report report{.kind = ReportKind::camp,
                      .side = ReportSide::defense,
                      .title = text::filled("Пробный бой %d", i),
                      .time = player.now() - 3600,
                      .win = true};
        BattleReport battle;
        battle.replay.frames.resize(1);
        std::string padding = "Ы";
        for (int written = 0; written < size; written += 4) padding += "Ыж";
        battle.replay.events = {{.text = padding}};
        report.battle = std::move(battle);
        rules::add_report(player, std::move(report));
    }
    return {.n = player.reports.size()};
}

template <auto MEMBER, class Key, class Value>
Done add(Kingdom&, GameState& player, const OrderedMap<Key, Value>& amounts) {
    for (const auto& [key, amount] : amounts) (player.*MEMBER)[key] += amount;
    return {};
}

Done wound(Kingdom&, GameState& player, const Army& army) {
    for (const auto& [troop, count] : army) player.wounded[troop] += count;
    player.wounded.erase_if([](const auto& each) { return each.second < 1; });
    return {};
}

Done count_up(Kingdom&, GameState& player, const OrderedMap<Counter, double>& amounts) {
    for (const auto& [counter, amount] : amounts) player.stats[counter] += amount;
    return {};
}

Done give_keys(Kingdom&, GameState& player, const OrderedMap<Chest, int>& keys) {
    for (const auto& [chest, count] : keys) player.daily.summon.keys(chest) += count;
    return {};
}

Done gems(Kingdom&, GameState& player, int count) {
    player.gems = count;
    return {};
}

Done slow(Kingdom&, GameState& player, double seconds) {
    for (BuildEntry& entry : player.build_queue) entry.end += math::to_int<std::int64_t>(seconds);
    return {};
}

Done build(Kingdom&, GameState& player, BuildingId key, int level) {
    if (data().building(key)) staging::set_level(player, key, level);
    return {};
}
Done town_hall(Kingdom& kingdom, GameState& player, int level) {
    return build(kingdom, player, "town_hall", level);
}

Done open_hero(Kingdom&, GameState& player, HeroId id) {
    if (data().hero(id)) rules::unlock_hero(player, id);
    return {};
}

Done hero_levels(Kingdom&, GameState& player, int level) {
    for (auto& [id, hero] : player.heroes) hero.level = std::max(1, level);
    return {};
}

Done hero_stars(Kingdom&, GameState& player, int stars) {
    for (auto& [id, hero] : player.heroes) hero.stars = math::clamp(stars, 1, rules::hero_star_max(id));
    return {};
}

/// Whoever keeps the alliances is not asked.
Done enter_alliance(Kingdom& kingdom, GameState& player, Id alliance, const std::string& tag) {
    for (const auto& service : kingdom.realm.services())
        if (auto* const alliances = dynamic_cast<Alliances*>(service.get()))
            alliances->enter(player, alliance, tag);
    return {};
}

Done own_look(Kingdom&, GameState& player, Id look) {
    player.daily.cosmetics.push_back(look);
    return {};
}

Done shield_off(Kingdom&, GameState& player) {
    player.shield_until = 0;
    return {};
}
Done shield_on(Kingdom&, GameState& player) {
    player.shield_until = player.now() + 3600;
    return {};
}

struct FogAnswer {
    bool ok = true;
    int version = 0, size = 0, chunk = 0;
    std::string packed;
    static constexpr Fields fields{field("ok", &FogAnswer::ok), field("v", &FogAnswer::version),
                                   field("n", &FogAnswer::size), field("c", &FogAnswer::chunk),
                                   field("b", &FogAnswer::packed)};
};
FogAnswer fog(Kingdom&, GameState& player, double x, double y, double radius) {
    if (radius > 0 && player.fog.reveal({x, y}, radius)) ++player.fog_v;
    return {.version = player.fog_v,
            .size = player.fog.size(),
            .chunk = player.fog.chunk(),
            .packed = player.fog.pack()};
}

// His armies, and those of others.

Reply why(Kingdom&, GameState& player, const MarchTarget& target, const Army& army, OrNone<HeroId> hero,
          MarchKind kind) {
    return Reply::done(rules::march_block(player, target, army, hero, kind, {}));
}

struct MarchAnswer {
    bool ok = false;
    std::optional<March> march;
    static constexpr Fields fields{field("ok", &MarchAnswer::ok), field("march", &MarchAnswer::march)};
};
MarchAnswer march(Kingdom&, GameState& player, Id id) {
    if (player.marches.empty()) return {};
    const March* const found = id.empty() ? &player.marches.back() : rules::march_by_id(player, id);
    return found ? MarchAnswer{true, *found} : MarchAnswer{};
}

struct RaidAnswer {
    bool ok = true;
    std::string text;
    std::optional<IncomingRaid> raid;
    static constexpr Fields fields{field("ok", &RaidAnswer::ok), field("text", &RaidAnswer::text, omit_empty),
                                   field("inc", &RaidAnswer::raid)};
};
RaidAnswer raid(Kingdom&, GameState& player, std::string city) {
    if (city.empty()) city = "raider";
    const AiCityId id(city);
    if (!player.ai.contains(id)) return {.ok = false, .text = "нет ИИ-города " + city};
    rules::launch_ai_attack(player, id, player.now(), "Набег");
    if (player.incoming.empty()) return {.ok = false};
    return {.raid = player.incoming.back()};
}

struct WallAnswer {
    bool ok = true;
    WallState wall;
    double durability = 0, max = 0;
    std::int64_t now = 0;
    static constexpr Fields fields{field("ok", &WallAnswer::ok), field("ws", &WallAnswer::wall),
                                   field("d", &WallAnswer::durability), field("max", &WallAnswer::max),
                                   field("now", &WallAnswer::now)};
};
WallAnswer wall(Kingdom&, GameState& player, int durability, std::int64_t burns_s) {
    const std::int64_t now = player.now();
    if (durability > 0) player.wall_s = {.durability = durability, .at = now, .burns_until = now + burns_s};
    return {.wall = player.wall_s,
            .durability = rules::wall_now(player),
            .max = rules::wall_max(player),
            .now = now};
}

// The kingdom.

struct ObjectsAnswer {
    bool ok = true;
    std::int64_t seed = 0;
    json::Raw objects;
    static constexpr Fields fields{field("ok", &ObjectsAnswer::ok), field("seed", &ObjectsAnswer::seed),
                                   field("objs", &ObjectsAnswer::objects)};
};
ObjectsAnswer all_objects(Kingdom& kingdom, GameState&) {
    const ::Kingdom& land = kingdom.realm.home.kingdom;
    return {.seed = land.seed(), .objects = {json::text(land.objects, Form::wire)}};
}

/// Writes some fields of an object over those it has. False when they make no sense.
bool change(MapObjects& objects, Id id, const json::Raw& fields) {
    const MapObject* const object = objects.find(id);
    if (!object) return false;
    std::string text = json::text(*object);
    text.pop_back();
    MapObject changed;
    if (json::parse(text + ',' + fields.text.substr(1), changed) || changed.id != id) return false;
    objects.put(std::move(changed));
    return true;
}

Reply gate(Kingdom& kingdom, GameState&, Id id, const json::Raw& fields) {
    MapObjects& objects = kingdom.realm.home.kingdom.objects;
    if (!objects.find(id)) return Reply::refused("Прохода нет");
    if (fields.text.size() > 2 && fields.text != "null" && !change(objects, id, fields))
        return Reply::refused();
    return Reply::done();
}
Count all_gates(Kingdom& kingdom, GameState&, const json::Raw& fields) {
    MapObjects& objects = kingdom.realm.home.kingdom.objects;
    std::vector<Id> ids;
    for (const MapObject* const each : objects.of(ObjectKind::gate)) ids.push_back(each->id);
    Count changed;
    for (const Id id : ids) changed.n += change(objects, id, fields);
    return changed;
}
Reply set_object(Kingdom& kingdom, GameState&, Id id, const std::string& key, const json::Raw& value) {
    const json::Raw fields{'{' + json::text(key) + ':' + value.text + '}'};
    return {.ok = change(kingdom.realm.home.kingdom.objects, id, fields)};
}
Done open_gates(Kingdom& kingdom, GameState&, bool open) {
    kingdom.realm.home.kingdom.test_open = open;
    return {};
}

Count bots(Kingdom& kingdom, GameState&, int count) {
    Realm& realm = kingdom.realm;
    for (int i = 0; i < count; ++i) {
        const std::size_t n = realm.players().size();
        const Race race = RACE_KEYS[n % RACE_KEYS.size()];
        if (!realm.join(Id("bot-" + std::to_string(n)), race, text::filled("Бот %d", n))) break;
    }
    return {.n = realm.players().size()};
}

Reply least_client(Kingdom& kingdom, GameState&, int build) {
    kingdom.realm.record.min_client = std::max(0, build);
    return {};
}

struct Time {
    bool ok = true;
    std::int64_t now = 0;
    static constexpr Fields fields{field("ok", &Time::ok), field("now", &Time::now)};
};
Time pass_time(Kingdom& kingdom, GameState&, std::int64_t seconds) {
    kingdom.gate.time_wanted(seconds);
    return {.now = kingdom.realm.now() + seconds};
}
Time pass_time_to(Kingdom& kingdom, GameState& player, std::int64_t second) {
    const std::int64_t now = kingdom.realm.now();
    if (second < now) return {false, now};
    return pass_time(kingdom, player, second - now);
}

Done save(Kingdom& kingdom, GameState&) {
    for (const GameState* const player : kingdom.realm.players()) kingdom.realm.unsaved.add(player->uid);
    kingdom.gate.save_wanted();
    return {};
}
ServerStatus status(Kingdom& kingdom, GameState&) { return kingdom.gate.status(); }

Done show_world(Kingdom& kingdom, GameState& player) {
    kingdom.gate.show_world(player.uid);
    return {};
}

// How they are called.

struct Command {
    std::string_view name;
    std::size_t needed;
    json::Raw (*run)(Kingdom&, GameState&, std::span<const json::Raw> arguments);
};

template <class Rule>
struct Traits;
template <class TheAnswer, class... Args>
struct Traits<TheAnswer (*)(Kingdom&, GameState&, Args...)> {
    using Answer = TheAnswer;
    using Arguments = std::tuple<std::remove_cvref_t<Args>...>;
};

/// Reads the arguments by the types of the function. What is missing is empty or 0.
template <auto RULE>
json::Raw run(Kingdom& kingdom, GameState& player, std::span<const json::Raw> given) {
    typename Traits<decltype(RULE)>::Arguments arguments;
    std::size_t place = 0;
    bool good = true;
    const auto read = [&](auto& argument) {
        if (place < given.size())
            good = good && !json::parse(given[place].text, argument, {.form = Form::wire});
        ++place;
    };
    std::apply([&](auto&... each) { (read(each), ...); }, arguments);
    if (!good) return {json::text(Reply::refused("Не понять"))};
    const auto answer =
        std::apply([&](const auto&... each) { return RULE(kingdom, player, each...); }, arguments);
    player.commit();
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(answer)>, Done>)
        return {json::text(Reply::done())};
    else
        return {json::text(answer, Form::wire)};
}

constexpr Command COMMANDS[] = {
    {"reports", 1, run<&reports>},
    {"troops", 1, run<&add<&SaveState::troops, Troop, double>>},
    {"wounded", 1, run<&wound>},
    {"res", 1, run<&add<&SaveState::resources, Resource, double>>},
    {"speedups", 1, run<&add<&SaveState::speedups, Speedup, int>>},
    {"stat", 1, run<&count_up>},
    {"summon_keys", 1, run<&give_keys>},
    {"gems", 1, run<&gems>},
    {"slow", 1, run<&slow>},
    {"th", 1, run<&town_hall>},
    {"build", 2, run<&build>},
    {"hero_open", 1, run<&open_hero>},
    {"hero_lv", 1, run<&hero_levels>},
    {"hero_star", 1, run<&hero_stars>},
    {"cosm", 1, run<&own_look>},
    {"alliance", 2, run<&enter_alliance>},
    {"shield_off", 0, run<&shield_off>},
    {"shield_on", 0, run<&shield_on>},
    {"fog", 0, run<&fog>},
    {"why", 4, run<&why>},
    {"march", 0, run<&march>},
    {"raid", 0, run<&raid>},
    {"wall", 0, run<&wall>},
    {"objs_all", 0, run<&all_objects>},
    {"gate", 1, run<&gate>},
    {"gates_all", 1, run<&all_gates>},
    {"gates_open", 1, run<&open_gates>},
    {"objset", 3, run<&set_object>},
    {"bots", 1, run<&bots>},
    {"min_client", 1, run<&least_client>},
    {"time", 1, run<&pass_time>},
    {"time_to", 1, run<&pass_time_to>},
    {"save", 0, run<&save>},
    {"status", 0, run<&status>},
    {"resend_world", 0, run<&show_world>},
};

}  // namespace

json::Raw stand::command(Kingdom kingdom, GameState& player, std::string_view text) {
    const auto refused = [](std::string why = {}) {
        return json::Raw{json::text(Reply::refused(std::move(why)))};
    };
    std::vector<json::Raw> given;
    if (json::parse(text, given, {.form = Form::wire}) || given.empty()) return refused();
    const auto word = [&](std::size_t place) {
        std::string value;
        if (place < given.size() && json::parse(given[place].text, value)) value.clear();
        return value;
    };
    std::span<const json::Raw> arguments(given);
    GameState* whose = &player;
    std::string name = word(0);
    if (name == "for") {
        const auto players = kingdom.realm.players();
        const auto found = std::ranges::find(players, word(1), &GameState::pname);
        if (found == players.end() || given.size() < 3) return refused();
        whose = *found;
        name = word(2);
        arguments = arguments.subspan(2);
    }
    arguments = arguments.subspan(1);
    const auto command = std::ranges::find(COMMANDS, name, &Command::name);
    if (command == std::end(COMMANDS)) return refused("debug " + name + ": нет такой команды");
    if (arguments.size() < command->needed)
        return refused(text::filled("debug %s: нужно аргументов %d, пришло %d", name, command->needed,
                                    arguments.size()));
    return command->run(kingdom, *whose, arguments);
}
