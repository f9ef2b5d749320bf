#include "server/others_news.h"

#include "base/json_changes.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "server/add_item.h"
#include "server/fight_views.h"

namespace {

/// A computer's army on its way to a player's city.
OtherMarch raid_on(const GameState& player, const IncomingRaid& raid) {
    const AiCity* const city = data().ai_city(raid.ai);
    const AiCityState* const state = player.ai.find(raid.ai);
    return {.map = player.map_id,
            .uid = Id("ai_" + std::string(raid.ai.text())),
            .owner = player.uid,
            .ai = true,
            // Each player numbers his own.
            .id = Id(std::string(raid.id.text()) + '_' + std::string(player.uid.text())),
            .race = state ? state->race : Race::orcs,
            .name = city ? city->name : "",
            .count = rules::troops_total(raid.army),
            .target = Id("p_" + std::string(player.uid.text())),
            .from = raid.from,
            .to = raid.path.back(),
            .path = raid.path,
            .start = raid.start,
            .arrive = raid.arrive};
}

template <class List>
List list_of(const std::string& items) {
    return List(json::Raw{'[' + items + ']'});
}

}  // namespace

bool others_see(const March& march) {
    if (march.phase == MarchPhase::garrison || march.phase == MarchPhase::rally) return false;
    if (march.kind == MarchKind::rally_join && march.phase == MarchPhase::idle) return false;
    return march.kind != MarchKind::scout || rules::is_players_city(march.target);
}

OthersNews::OthersNews(Realm& realm, Clients& clients)
    : realm_(realm), clients_(clients), alliances_(realm, [&clients](Id uid) { return clients.of(uid); }) {
    for (const GameState* const player : realm.players()) {
        note(player->uid);
        // Fights at walls may still have been shown when the kingdom stopped.
        for (const Report& report : player->reports) {
            if (report.hold_until <= realm.now()) continue;
            Report whole;  // a stored one may be no more than its text
            if (!json::parse(json::text(report, Form::store), whole, {.form = Form::store}))
                add_report(*player, whole);
        }
    }
    fight_seen_ = realm.fight_seen.connect(
        [this](const GameState& player, const Report& report) { add_report(player, report); });
    follow();
}

// What there is to see.

void OthersNews::follow() {
    const std::int64_t now = realm_.now();
    for (const Id uid : changed_.take()) look_at(*realm_.player(uid));
    std::vector<SeenArmy> nobodys;
    for (const auto& service : realm_.services())
        for (const OtherMarch& march : service->armies())
            nobodys.push_back({march_key(march), json::text(march, Form::wire), march.map});
    put_armies("kingdoms"_id, std::move(nobodys));
    for (SeenFight& fight : fights_)
        if (!fight.march.empty()) play_on(fight);
    std::erase_if(fights_, [&](SeenFight& fight) {
        if (fight.until > now) return false;
        drop(fight.map, true, std::move(fight.key));
        return true;
    });
    busy_.clear();
    for (const auto& [owner, armies] : armies_)
        if (!armies.empty()) busy_.insert(owner);
    for (const SeenFight& fight : fights_) busy_.insert(fight.parties.begin(), fight.parties.end());
    alliances_.renew(version_);
    ++version_;  // whoever enters before these news are told gets them with all the rest
}

void OthersNews::look_at(GameState& player) {
    std::vector<SeenArmy> armies;
    for (March& march : player.marches) {
        if (!others_see(march)) continue;
        const OtherMarch seen = rules::seen_by_others(player, march);
        armies.push_back({.key = march_key(seen), .text = json::text(seen, Form::wire), .map = seen.map});
        // Both leaders of a battle in the field have it: it is shown once.
        if (march.phase != MarchPhase::fight || !march.fight) continue;
        const auto& in_field = march.fight->field_battle;
        if (in_field && in_field->side == SideKey::b) continue;
        SeenFight fight{.view = view_of_fight(player, march, realm_.now()),
                        .map = player.map_id,
                        .parties = {player.uid},
                        .march = march.id,
                        .until = NEVER};
        if (in_field) {
            fight.parties.push_back(in_field->uid);
            for (const FieldHelper& helper : in_field->joined) fight.parties.push_back(helper.uid);
        }
        put_fight(std::move(fight));
    }
    for (const IncomingRaid& raid : player.incoming) {
        if (raid.path.size() < 2) continue;
        const OtherMarch seen = raid_on(player, raid);
        armies.push_back({march_key(seen), json::text(seen, Form::wire), seen.map, true});
    }
    put_armies(player.uid, std::move(armies));
}

void OthersNews::put_armies(Id owner, std::vector<SeenArmy> armies) {
    std::vector<SeenArmy>* const before = armies_.find(owner);
    if (!before && armies.empty()) return;
    for (SeenArmy& army : armies) {
        const SeenArmy* old = nullptr;
        if (before)
            for (const SeenArmy& each : *before)
                if (each.key == army.key && each.map == army.map) old = &each;
        const bool is_same = old && old->text == army.text;
        if (is_same) {
            army = *old;
            continue;
        }
        army.since = last_change_ = version_;
        if (!old) continue;
        army.before = old->since;
        army.changes = json::changes(old->text, army.text);
    }
    if (before)
        for (const SeenArmy& old : *before)
            if (std::ranges::none_of(
                    armies, [&](const SeenArmy& army) { return army.key == old.key && army.map == old.map; }))
                drop(old.map, false, old.key);
    armies_[owner] = std::move(armies);
}

/// Takes a fight as it is now, known or not.
void OthersNews::put_fight(SeenFight fight) {
    fight.key = fight_key(fight.view);
    const auto known = std::ranges::find_if(
        fights_, [&](const SeenFight& each) { return each.key == fight.key && each.map == fight.map; });
    if (known != fights_.end()) {
        known->march = fight.march;
        known->until = fight.until;
        return show(*known, std::move(fight.view));
    }
    const MapObject* const target = realm_.object(fight.view.target.object);
    if (target && target->kind == ObjectKind::player && !fight.view.wall)
        fight.parties.push_back(target->uid);
    SeenFight& added = fights_.emplace_back(std::move(fight));
    show(added, std::move(added.view));
}

void OthersNews::show(SeenFight& fight, FightView view) {
    fight.view = std::move(view);
    const SeenFight::Mark now{version_, fight.view.frames.size(), fight.view.events.size(),
                              fight.view.marches.size() + fight.view.army_marches.size(), fight.view.live};
    if (!fight.marks.empty()) {
        const SeenFight::Mark& last = fight.marks.back();
        if (now.tells_as_much_as(last)) return;
        // Whoever joins brings soldiers, heroes and a place of his own: then it is told like a new one.
        if (now.armies != last.armies)
            fight.marks.clear();
        else if (last.version == version_)
            fight.marks.pop_back();
    }
    fight.marks.push_back(now);
    fight.text.clear();
    last_change_ = version_;
}

void OthersNews::play_on(SeenFight& fight) {
    GameState& player = *realm_.player(fight.view.uid);
    March* const march = rules::march_by_id(player, fight.march);
    const bool goes_on = march && march->phase == MarchPhase::fight && march->fight &&
                         march->fight->start == static_cast<std::int64_t>(fight.view.start);
    if (goes_on)
        show(fight, view_of_fight(player, *march, realm_.now()));
    else
        fight.until = 0;
}

void OthersNews::add_report(const GameState& player, const Report& report) {
    constexpr std::int64_t AFTER = 5;  ///< seconds for which it stays
    if (!report.battle || report.battle->replay.empty() || !report.pos) return;
    const std::int64_t now = realm_.now();
    const auto length = static_cast<std::int64_t>(report.battle->replay.frames.size());
    const bool at_wall = report.hold_until != 0;
    std::int64_t start = report.battle->live ? now : now - (length - 1);
    if (at_wall) start = report.time;
    if (at_wall && start + length < now) return;

    // Of the fight of several players each has a report.
    const std::vector<std::string>& army = report.battle->army_marches;
    const auto known = std::ranges::find_if(
        fights_, [&](const SeenFight& each) { return !army.empty() && each.view.army_marches == army; });
    if (known != fights_.end()) {
        known->parties.push_back(player.uid);
        return;
    }
    SeenFight fight{
        .view = view_of_report(player, report, start), .map = player.map_id, .until = start + length + AFTER};
    if (!at_wall) fight.parties = {player.uid};
    put_fight(std::move(fight));
}

void OthersNews::drop(MapName map, bool is_fight, std::string key) {
    constexpr std::size_t MOST = 5000;
    gone_.push_back({version_, map, is_fight, std::move(key)});
    last_change_ = version_;
    if (gone_.size() <= MOST) return;
    forgotten_ = gone_.front().version;
    gone_.pop_front();
}

// What clients are told of it.

void OthersNews::greet(Client& client) {
    client.others = 0;
    client.alliance = {};
    send(client, version_ - 1);
}

void OthersNews::tell() {
    // Bytes that wait: on a slow line the player's own state comes first.
    constexpr std::size_t MUCH = 100'000;
    texts_.clear();
    for (Client& client : clients_.all)
        if (client.number % PARTS == part_ && client.player && !client.is_lost &&
            client.socket.unsent() < MUCH)
            send(client, version_);
    ++version_;
    part_ = (part_ + 1) % PARTS;
}

OthersNews::Reader OthersNews::reader(const Client& client) const {
    const Id uid = client.player->uid;
    const bool can_follow = client.takes_parts && client.others > forgotten_;
    return {.map = client.player->map_id,
            .is_old = client.protocol < 3,
            .takes_changes = client.takes_changes,
            .known = can_follow ? client.others : 0,
            .uid = busy_.contains(uid) ? uid : Id()};
}

/// Afterwards the client knows all up to these news.
void OthersNews::send(Client& client, Version version) {
    Client::Alliance known = client.alliance;
    auto alliance = alliances_.news(*client.player, known, client.takes_changes ? client.others : 0);
    const bool has_news = client.others < last_change_ || client.others == 0;
    if (client.takes_parts) {
        if (has_news && !clients_.send_text(client, text_for(reader(client)))) return;
        if (alliance &&
            !clients_.send(
                client, OthersMessage{.is_part = true, .alliance = std::move(alliance), .now = realm_.now()}))
            return;
    } else if (has_news || alliance) {
        // Clients of this kind always want all.
        known = {};
        OthersMessage all = message(reader(client));
        all.alliance = alliances_.news(*client.player, known);
        if (!clients_.send(client, all)) return;
    }
    client.alliance = std::move(known);
    client.others = version;
}

SharedText OthersNews::text_for(const Reader& reader) {
    const auto written = std::ranges::find(texts_, reader, &std::pair<Reader, SharedText>::first);
    if (written != texts_.end()) return written->second;
    auto text = std::make_shared<const std::string>(message_text(message(reader)));
    if (reader.uid.empty()) texts_.push_back({reader, text});
    return text;
}

/// What a reader doesn't know yet, or all of it.
OthersMessage OthersNews::message(const Reader& reader) {
    OthersMessage message{.is_part = reader.known > 0, .now = realm_.now()};
    std::string marches, changes, fights, news;
    for (const auto& [owner, armies] : armies_) {
        if (owner == reader.uid) continue;
        for (const SeenArmy& army : armies) {
            if (army.since <= reader.known || army.map != reader.map || (army.is_raid && reader.is_old))
                continue;
            if (reader.takes_changes && army.before > 0 && army.before <= reader.known)
                add_item(changes, json::text(army.key) + ':' + army.changes);
            else
                add_item(marches, army.text);
        }
    }
    for (SeenFight& fight : fights_) {
        const bool takes_part = std::ranges::count(fight.parties, reader.uid) > 0 && !reader.uid.empty();
        if (fight.map != reader.map || takes_part || (fight.view.wall && reader.is_old)) continue;
        if (fight.marks.front().version > reader.known) {
            if (fight.text.empty()) fight.text = json::text(fight.view, Form::wire);
            add_item(fights, fight.text);
        } else if (fight.marks.back().version > reader.known) {
            add_item(news, json::text(news_of(fight, reader.known), Form::wire));
        }
    }
    message.marches = list_of<Written<std::vector<OtherMarch>>>(marches);
    message.fights = list_of<Written<std::vector<FightView>>>(fights);
    if (!message.is_part) return message;
    if (!changes.empty()) message.changed_marches = RecordChanges(json::Raw{'{' + changes + '}'});
    message.fight_news = list_of<Written<std::vector<FightNews>>>(news);
    for (const Gone& gone : gone_)
        if (gone.version > reader.known && gone.map == reader.map)
            (gone.is_fight ? message.gone_fights : message.gone_marches).push_back(gone.key);
    return message;
}

FightNews OthersNews::news_of(const SeenFight& fight, Version known) {
    const auto later =
        std::ranges::find_if(fight.marks, [=](const auto& mark) { return mark.version > known; });
    const SeenFight::Mark& before = *std::prev(later);
    const auto since = [](const auto& list, std::size_t count) {
        return std::remove_cvref_t<decltype(list)>(list.begin() + static_cast<std::ptrdiff_t>(count),
                                                   list.end());
    };
    const FightView& view = fight.view;
    return {.fight = fight.key,
            .frames = since(view.frames, before.frames),
            .events = since(view.events, before.events),
            .over = !view.live};
}
