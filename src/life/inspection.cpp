#include "life/inspection.h"

#include "base/format.h"
#include "content/game.h"
#include "game/city/troops.h"
#include "game/defence/assault.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/season/events.h"
#include "game/season/war.h"
#include "kingdom/city_zone.h"

namespace {

class Inspection {
  public:
    explicit Inspection(const Realm& realm) : realm_(realm) {}

    std::vector<Breach> run() {
        for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::gate, ObjectKind::holy})
            for (const MapObject* const object : realm_.home.kingdom.objects.of(kind)) look_at(*object);
        look_at_war();
        look_at_event();
        for (const GameState* const player : realm_.players()) {
            look_at_helpers(*player);
            look_at_heroes(*player);
            look_at_city(*player);
            for (const March& march : player->marches) look_at(*player, march);
        }
        return std::move(found_);
    }

  private:
    void note(const GameState& player, std::string what) { found_.push_back({player.uid, std::move(what)}); }

    /// A garrison has all that its donors have there.
    void look_at(const MapObject& object) {
        Army donated;
        for (const auto& [uid, share] : object.donors) rules::add_to(donated, share);
        const bool is_fort = object.kind == ObjectKind::afort;
        for (const Army* const army : {&std::as_const(donated), &object.garrison})
            for (const auto& [troop, n] : *army) {
                const double there = object.garrison.get(troop), shares = donated.get(troop);
                if (there < shares || (is_fort && there != shares))
                    found_.push_back({{}, std::string(object.id.text()) + ": гарнизон не сходится с долями"});
            }
    }

    /// Its cities and armies go home with its end.
    void look_at_war() {
        if (!realm_.war) return;
        for (const MapObject* const shrine : realm_.war->kingdom.objects.of(ObjectKind::shrine))
            look_at(*shrine);
        if (war::season_at(realm_.now()).phase == WarPhase::war) return;
        for (const GameState* const player : realm_.players())
            if (player->map_id == MapName::war) note(*player, "город остался на войне, которая не идёт");
        for (const auto& service : realm_.services())
            if (!service->armies().empty()) found_.push_back({{}, "поход пережил войну"});
    }

    /// Its camps stand on open ground, and go with it.
    void look_at_event() {
        const bool is_now = !live::row_of(live::event_at(realm_.now()).kind).camps.empty();
        for (const Land* const land : std::initializer_list<const Land*>{&realm_.home, realm_.war.get()}) {
            if (!land) continue;
            const FieldMask* const forest = land->kingdom.forest();
            for (const MapObject* const camp : land->kingdom.objects.of(ObjectKind::camp)) {
                if (!camp->event) continue;
                const std::string name(camp->id.text());
                if (!is_now) found_.push_back({{}, name + ": лагерь пережил своё событие"});
                if (forest && !(forest->is_field(camp->at()) && forest->in_reach(camp->at())))
                    found_.push_back({{}, name + ": лагерь стоит в лесу"});
            }
        }
    }

    void look_at_helpers(const GameState& host) {
        const MapObject* const city = realm_.city(host.uid);
        std::size_t count = 0;
        std::int64_t soldiers = 0;
        for (const GameState* const ally : realm_.players())
            for (const March& march : ally->marches) {
                if (march.phase != MarchPhase::garrison || march.target.object != city->id) continue;
                ++count;
                soldiers += rules::troops_total(march.troops);
                const auto known = std::ranges::find_if(host.reinf_in, [&](const Reinforcement& each) {
                    return each.uid == ally->uid && each.mid == march.id && each.troops == march.troops;
                });
                if (known == host.reinf_in.end()) note(host, "не знает о подкреплении");
            }
        if (count != host.reinf_in.size() || static_cast<int>(count) != city->reinforcements)
            note(host, "подкрепления сосчитаны неверно");
        if (soldiers > rules::embassy_cap(host)) note(host, "посольство переполнено");
    }

    void look_at_heroes(const GameState& player) {
        std::vector<HeroId> busy;
        for (const March& march : player.marches)
            for (const HeroId hero : {march.hero, march.hero2}) {
                if (hero.empty()) continue;
                if (std::ranges::count(busy, hero) > 0)
                    note(player, std::string(hero.text()) + " сразу в двух отрядах");
                busy.push_back(hero);
            }
    }

    void look_at_city(const GameState& player) {
        const bool is_at_war = player.map_id == MapName::war && realm_.war;
        const MapObjects& map = (is_at_war ? *realm_.war : realm_.home).kingdom.objects;
        const MapObject* const own = realm_.city(player.uid);
        if (!own || own != map.find(own->id) || own->at() != player.home_pos())
            return note(player, "город стоит не там");
        if (is_at_war ? realm_.home.kingdom.objects.find(own->id) != nullptr
                      : realm_.war && realm_.war->kingdom.objects.find(own->id))
            note(player, "город стоит на двух картах");
        constexpr double FAR = 20;
        const Rect ground = city_zone::city_rect(own->at());
        for (const MapObject* const other : map.near(own->at(), FAR))
            if (other != own && other->kind == ObjectKind::player &&
                city_zone::rect_gap(ground, city_zone::city_rect(other->at())) <= 0)
                note(player, "город стоит на чужом");
    }

    void look_at(const GameState& player, const March& march) {
        const std::int64_t now = realm_.now();
        const std::string name(march.id.text());
        const bool travels = march.phase == MarchPhase::out || march.phase == MarchPhase::rally;
        const bool is_late = (travels && march.arrive < now) ||
                             (march.phase == MarchPhase::back && march.back_end < now) ||
                             (march.phase == MarchPhase::work && march.work_end < now) ||
                             (march.phase == MarchPhase::fight && march.fight->end < now);
        if (march.phase == MarchPhase::srv || is_late) note(player, name + " ждёт того, что уже было");
        const bool waits = rules::in_rally_army(march) && march.phase == MarchPhase::idle;
        if (waits && now - march.idle_since > data().game.kingdom.rally_wait_s.back())
            note(player, name + " ждёт сбора, который не выйдет");
        if (march.phase == MarchPhase::rally) look_at_squad(player, march);
        if (march.phase == MarchPhase::fight_join && !march.field_join.empty()) return;
        if (march.phase == MarchPhase::fight && march.fight->field_battle) {
            const FieldBattle& battle = *march.fight->field_battle;
            const GameState* const other = realm_.player(battle.uid);
            const March* const foe = other ? rules::march_by_id(*other, battle.march) : nullptr;
            if (!foe || foe->phase != MarchPhase::fight) note(player, name + " бьётся ни с кем");
        }
    }

    /// A march in a rally's army is one of its squads.
    void look_at_squad(const GameState& player, const March& march) {
        const GameState* const leader = march.army ? realm_.player(march.army->uid) : nullptr;
        const March* const army = leader ? rules::march_by_id(*leader, march.army->march) : nullptr;
        std::size_t found = 0;
        if (army)
            for (const Squad& squad : army->squads)
                found += squad.owner == player.uid && squad.march == march.id && squad.troops == march.troops;
        if (found != 1) note(player, std::string(march.id.text()) + " потерян сбором");
    }

    const Realm& realm_;
    std::vector<Breach> found_;
};

}  // namespace

std::vector<Breach> inspect(const Realm& realm) { return Inspection(realm).run(); }
