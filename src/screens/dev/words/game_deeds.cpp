#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "content/game.h"
#include "game/city/actions.h"
#include "game/city/buildings.h"
#include "game/new_game.h"
#include "game/progress/day.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/land.h"
#include "staging/town.h"

using staging::Staged;

namespace {

/// "id,id:tag": what an alliance of developers holds.
struct Held {
    std::vector<std::string> ids;
    std::string tag = "ЛИС";

    explicit Held(const std::string& text) {
        const std::size_t sign = text.find(':');
        if (sign != std::string::npos) tag = text.substr(sign + 1);
        if (sign != 0 && !text.empty()) ids = text::split(text.substr(0, sign), ",");
    }
    bool has(Id id) const { return std::ranges::count(ids, id.text()) > 0; }
};

std::vector<Id> ids_of(const Kingdom& kingdom, ObjectKind kind) {
    std::vector<Id> ids;
    for (const MapObject* const site : kingdom.objects.of(kind)) ids.push_back(site->id);
    return ids;
}

void take(MapObject& site, const Held& held, std::int64_t since, Army guard) {
    site.alliance = "dev_gate_al";
    site.tag = held.tag;
    site.since = since;
    site.garrison = std::move(guard);
}

void take_sites(GameState& game, const DevWords& words) {
    constexpr int HOUR = 3600, HIT_AGO = 1800;
    const Held gates_held(words.text("gateown")), gates_hit(words.text("gatehit")),
        holy_held(words.text("holyown"));
    MapObjects& objects = game.kingdom->objects;
    for (const Id id : ids_of(*game.kingdom, ObjectKind::gate))
        objects.change(id, [&](MapObject& gate) {
            if (gates_held.has(id)) {
                const Troop guards{TroopType::infantry, 2};
                take(gate, gates_held, game.now() - 5 * HOUR, gates::owner_guard(gates::kind_of(gate)));
                gate.garrison[guards] = 2400;
                gate.donors["dev"] = {{guards, 2400}};
            }
            if (!gates_hit.has(id)) return;
            for (auto& [troop, count] : gate.garrison) count = std::floor(count / 2);
            gate.hit_at = game.now() - HIT_AGO;
        });
    for (const Id id : ids_of(*game.kingdom, ObjectKind::holy))
        if (holy_held.has(id))
            objects.change(id, [&](MapObject& site) {
                take(site, holy_held, game.now() - 3 * HOUR, holy::owner_guard(holy::kind_of(site)));
            });
}

void tell_sites(const Kingdom& kingdom) {
    std::vector<std::string> sites;
    for (const MapObject* const site : kingdom.objects.of(ObjectKind::holy))
        sites.push_back(text::filled("%s %s", site->id.text(), dev::cell(site->at())));
    dev::tell("dev: святыни %s", text::join(sites, ", "));
}

}  // namespace

void dev::begin_game(Staged& staged, const Said& said) {
    const auto race = kind_named<Race>(said.text());
    if (!race || *race == Race::none) return;
    if (staged.game.has_game() && !said.all.has("fresh")) return;
    const bool is_known = said.all.has("seed");
    new_game(staged.game, *race,
             is_known ? std::optional(static_cast<std::int64_t>(said.real("seed", 0))) : std::nullopt);
}

void dev::settle_land(Staged& staged, const Said& said) {
    GameState& game = staged.game;
    const auto seed =
        static_cast<std::int64_t>(said.real("kseed", static_cast<double>(data().game.kingdom.seed)));
    const int placed = Said{said.all, "homei"}.whole(), side = Said{said.all, "razmer"}.whole();
    if (!staging::found_land(game, said.whole(), side, seed, placed)) return;
    take_sites(game, said.all);
    tell_sites(*game.kingdom);
    tell("mapv=%d: кольцевая карта, зерно %d, замок %s, целей %d", said.whole(), seed, cell(*game.home_cell),
         game.kingdom->objects.size());
}

void dev::be_newcomer(Staged& staged, const Said& said) {
    constexpr std::int64_t INTO_THE_DAY = 3 * 3600;
    GameState& game = staged.game;
    game.created_at = game.now() - (said.whole() - 1) * DAY_S - INTO_THE_DAY;
    game.buildings[rules::TOWN_HALL] = std::max(game.buildings[rules::TOWN_HALL], 3);
    game.buildings[rules::HOSPITAL] = 2;
    game.stats[Counter::trained] = 200;
    game.stats[Counter::camps_1] = 2;
    game.stats[Counter::collect] = 5;
}

void dev::do_activity(Staged& staged, const Said& said) {
    std::vector<int> opened;
    const Said chests{said.all, "actgot"};
    for (const std::string& chest : chests.list())
        if (!chest.empty()) opened.push_back(static_cast<int>(chests.number(chest)));
    staged.game.daily.activity.reset();
    staging::do_activity(staged.game, said.whole(), opened);
}

void dev::set_up(Staged& staged, const Said& said) {
    if (!staged.game.is_offline()) return;
    const std::string name = said.text();
    if (!name.starts_with("rally") && std::ranges::count(dev::moments(), name) == 0)
        logs::warning("setup={}: nobody knows that; it is a grown town", name);
    try {
        staging::set_up(staged, name);
    } catch (const std::runtime_error& error) {
        logs::warning("{}", error.what());
    }
}

void dev::set_resources(Staged& staged, const Said& said) {
    const std::vector<double> amounts = said.numbers();
    for (std::size_t i = 0; i < amounts.size() && i < RES_KEYS.size(); ++i)
        staged.game.resources[RES_KEYS[i]] = amounts[i];
}

void dev::set_wounded(Staged& staged, const Said& said) {
    GameState& game = staged.game;
    game.buildings[rules::HOSPITAL] = std::max(game.buildings[rules::HOSPITAL], 1);
    game.wounded[{TroopType::infantry, 1}] = said.whole();
    if (said.all.has("healgo")) action::start_heal(game);
}

void dev::set_levels(Staged& staged, const Said& said) {
    for (const std::string& pair : said.list()) {
        const auto parts = text::split(pair, ":");
        const auto key = parts.size() == 2 ? BuildingId::known(parts[0]) : std::nullopt;
        if (key && staged.game.buildings.contains(*key))
            staging::set_level(staged.game, *key, static_cast<int>(said.number(parts[1])));
    }
}

void dev::build(Staged& staged, const Said& said) {
    for (const std::string& name : said.list()) {
        const auto key = BuildingId::known(name);
        if (!key) continue;
        if (const std::string refusal = rules::upgrade_block(staged.game, *key); !refusal.empty())
            tell("build=%s: %s", name, refusal);
        action::start_upgrade(staged.game, *key);
    }
}
