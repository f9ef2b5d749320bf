#include "witness/knowledge.h"

#include <fmt/format.h>

#include "base/simulation.h"
#include "game/city/sight.h"
#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "kingdom/kingdom.h"
#include "server/alliance_views.h"
#include "server/others_news.h"
#include "server/season/events_record.h"
#include "server/season/live_view.h"
#include "server/services/rallies.h"

namespace {

template <class Record>
void compare(const Record& client, const Record& kingdom, const std::string& name, Differences& found) {
    const std::string mine = json::text(client, Form::wire), theirs = json::text(kingdom, Form::wire);
    if (mine != theirs) found.merge(differences(mine, theirs, name));
}

/// The reports that he can read, in short.
std::string heads(const GameState& game) {
    std::vector<std::string> all;
    for (const Report& report : game.reports)
        if (!rules::report_held(report, game.sys_time()))
            all.push_back(fmt::format("{} {} {}", report.id.text(), report.title, report.read));
    return json::text(all);
}

/// The newest, as far as his device has all of it. Each was that once.
void compare_reports(const GameState& client, const GameState& player, Differences& found) {
    constexpr std::size_t NEWEST = 1;
    for (const Report& known : std::span(client.reports).first(std::min(NEWEST, client.reports.size()))) {
        const auto real = std::ranges::find(player.reports, known.id, &Report::id);
        if (known.head || rules::report_held(known, client.sys_time()) || real == player.reports.end())
            continue;
        const std::string text = json::text(*real, Form::store);
        if (text == json::text(known, Form::store)) continue;
        Report whole;  // the kingdom may keep no more than its text
        if (!json::parse(text, whole, {.form = Form::store}))
            compare(known, whole, fmt::format("report {}", known.title), found);
    }
}

/// What stands on the map, as far as he may know.
void compare_sights(const GameState& client, const GameState& player, Differences& found) {
    constexpr double NEAR = 40;
    if (client.map_id != player.map_id) return;
    const MapObjects &known = client.kingdom->objects, &real = player.kingdom->objects;
    const auto compare = [&](const MapObject* mine, const MapObject* theirs) {
        if (mine && theirs && *mine == *theirs) return;
        const MapObject& object = mine ? *mine : *theirs;
        found.merge(differences(mine ? json::text(*mine, Form::wire) : "null",
                                theirs ? json::text(*theirs, Form::wire) : "null",
                                fmt::format("map.{} {}", name_of(object.kind), object.id.text())));
    };
    for (const MapObject& object : known) compare(&object, real.find(object.id));
    for (const MapObject* const object : real.near(player.home_pos(), NEAR))
        if (!known.find(object->id) && object->kind != ObjectKind::plot &&
            rules::is_revealed(player, object->at()))
            compare(nullptr, object);
}

// Fights.

Replay played(Fight& fight, std::int64_t until) {
    rules::play_until(fight, until);
    const BattleState& state = fight.state;
    return replay_of(state.side(SideKey::a).groups, state.side(SideKey::b).groups, state.frames, state.log,
                     SideKey::a);
}

/// Who fights, and how it has gone until a moment ago.
void compare_fight(const Replay& client, const Replay& kingdom, const std::string& name, Differences& found) {
    constexpr std::size_t LATE = 10;
    compare(client.groups_a, kingdom.groups_a, name + " side a", found);
    compare(client.groups_b, kingdom.groups_b, name + " side b", found);
    const auto [mine, theirs] = std::ranges::mismatch(client.frames, kingdom.frames);
    if (mine != client.frames.end() && theirs != kingdom.frames.end())
        compare(*mine, *theirs, name + " frame", found);
    else if (client.frames.size() + LATE < kingdom.frames.size())
        found[name] = {"stands still", "goes on"};
}

void compare_own_fights(GameState& client, GameState& player, Differences& found) {
    for (March& march : client.marches) {
        March* const real = rules::march_by_id(player, march.id);
        if (!march.fight || !real || !real->fight || march.fight->start != real->fight->start) continue;
        compare_fight(played(*march.fight, player.now()), played(*real->fight, player.now()),
                      "own fight " + std::string(march.id.text()), found);
    }
}

bool takes_part(Id uid, const Fight& fight) {
    if (fight.target == MarchTarget(Id("p_" + std::string(uid.text())))) return true;
    const auto& field = fight.field_battle;
    return field && (field->uid == uid || std::ranges::count(field->joined, uid, &FieldHelper::uid) > 0);
}

// Others.

std::string name_of_army(Id owner, Id march) { return fmt::format("army {}:{}", owner.text(), march.text()); }

/// What others see of an army. Theirs are told as records of their own, which have the same members.
template <class Seen>
std::string course(const Seen& march, const std::string& owner, double soldiers) {
    return fmt::format("{} {} of {}: {} soldiers, out {}-{}, back {}-{}", name_of(march.kind),
                       name_of(march.phase), owner, soldiers, march.start, march.arrive, march.back_start,
                       march.back_end);
}

void compare_others(const Net& client, const Realm& realm, const GameState& player, Differences& found) {
    std::map<std::string, Replay> fights;
    for (GameState* const other : realm.players()) {
        if (other == &player || other->map_id != player.map_id) continue;
        for (March& march : other->marches) {
            if (!others_see(march)) continue;
            found[name_of_army(other->uid, march.id)].kingdom =
                course(march, other->pname, army_size(march.troops));
            const bool is_other_side =
                march.fight && march.fight->field_battle && march.fight->field_battle->side == SideKey::b;
            if (march.phase != MarchPhase::fight || !march.fight || is_other_side ||
                takes_part(player.uid, *march.fight))
                continue;
            const std::string name = "fight " + name_of_army(other->uid, march.id);
            fights[name] = played(*march.fight, realm.now());
            found[name].kingdom = fmt::format("since {}", march.fight->start);
        }
        for (const IncomingRaid& raid : other->incoming)
            if (raid.path.size() > 1)
                found[fmt::format("raid {}_{} on {}", raid.id.text(), other->uid.text(), other->pname)]
                    .kingdom = fmt::format("{}-{}", raid.start, raid.arrive);
    }
    for (const OtherMarch& march : client.others()) {
        if (march.war_ai) continue;
        const GameState* const owner = realm.player(march.ai ? march.owner : march.uid);
        if (march.ai)
            found["raid " + std::string(march.id.text()) + " on " + owner->pname].client =
                fmt::format("{}-{}", march.start, march.arrive);
        else
            found[name_of_army(march.uid, march.id)].client =
                course(march, march.name, static_cast<double>(march.count));
    }
    for (const FightView& fight : client.fights()) {
        if (!fight.live) continue;
        const std::string name = "fight " + name_of_army(fight.uid, fight.marches.front());
        found[name].client = fmt::format("since {:.0f}", fight.start);
        if (const auto real = fights.find(name); real != fights.end())
            compare_fight(fight, real->second, name, found);
    }
}

/// What a service keeps of its own, whatever it tells players.
template <class Record>
Record stored(const Realm& realm, std::string_view key) {
    Record record;
    for (const auto& service : realm.services())
        if (service->key() == key)
            static_cast<void>(json::parse(service->stored().text, record, {.form = Form::store}));
    return record;
}

void compare_alliance(const Net& client, const Realm& realm, const GameState& player, Differences& found) {
    AllianceView known = client.alliance(), real;
    Client::Alliance nothing;
    AllianceViews views(realm, [&](Id uid) {
        const auto member = std::ranges::find(known.members, uid, &AllianceView::Member::uid);
        return member != known.members.end() && member->online;
    });
    if (const auto told = views.news(player, nothing)) static_cast<void>(told->read(real));
    for (const Rally& rally : stored<std::vector<Rally>>(realm, "rallies"))
        for (AllianceView::Rally& told : real.rallies)
            if (told.id == rally.id) told.launch_at = rally.launch_at;
    compare(known, real, "alliance", found);
}

void compare_season(const Net& client, const Realm& realm, const GameState& player, Differences& found) {
    LiveView known = client.live(), real = live_view(realm, player);
    if (!known.season || !real.season) return;
    known.now = real.now;
    real.season->points = stored<EventsRecord>(realm, "events").pass.points.get(player.uid);
    compare(known, real, "season", found);
}

}  // namespace

Differences knowledge_of_himself(GameState& client, GameState& player) {
    const simulation::Turn kingdom(simulation::Side::kingdom);
    Differences found = differences(client, player);
    if (client.fog != player.fog) compare(client.fog, player.fog, "fog", found);
    found.merge(differences(heads(client), heads(player), "reports"));
    compare_reports(client, player, found);
    compare_sights(client, player, found);
    compare_own_fights(client, player, found);
    return found;
}

Differences knowledge_of_others(const Net& client, const Realm& realm, const GameState& player) {
    const simulation::Turn kingdom(simulation::Side::kingdom);
    Differences found;
    compare_others(client, realm, player, found);
    std::erase_if(found, [](const auto& each) { return each.second.client == each.second.kingdom; });
    return found;
}

Differences knowledge_of_events(const Net& client, const Realm& realm, const GameState& player) {
    const simulation::Turn kingdom(simulation::Side::kingdom);
    Differences found;
    compare_alliance(client, realm, player, found);
    compare_season(client, realm, player, found);
    return found;
}
