#include "server/services/strongholds.h"

#include "base/format.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "game/march/refusals.h"
#include "game/march/reports.h"
#include "kingdom/obstacles.h"
#include "server/answers.h"

namespace {

using Kind = AllianceNews::Kind;

const KingdomRules& cfg() { return data().game.kingdom; }

bool is_land(const MapObject& object) { return traits_of(object.kind).is_stronghold; }

std::string too_poor(const Resources& cost) { return text::filled("Нужно: %s", data().res_line(cost)); }

/// The closest that water and rock may be.
double bank_of(ObjectKind kind) { return kind == ObjectKind::flag ? 2 : 3; }

}  // namespace

const MapObject* Strongholds::fort_of(Id alliance) const {
    for (const MapObject* const fort : realm_.home.kingdom.objects.of(ObjectKind::afort))
        if (fort->alliance == alliance) return fort;
    return nullptr;
}

/// Why nothing can be built on a cell; "" when the ground is good.
std::string Strongholds::ground_block(ObjectKind kind, Vec2 cell) const {
    const Kingdom& land = realm_.home.kingdom;
    const Water& water = land.terrain().water();
    const double bank = bank_of(kind);
    if (const FieldMask* const forest = land.forest(); forest && !forest->is_field(cell))
        return "Место занято";
    if (water.river_dist(cell, bank) < bank)
        return kind == ObjectKind::flag ? "На воде и в горах флаг не встанет"
                                        : "На воде и в горах крепость не встанет";
    return water.bridge_ok(cell, obstacles::nav_r(kind)) ? "" : "Слишком близко к мосту";
}

namespace {

bool is_at_edge(const Kingdom& land, Vec2 cell) {
    const double first = 3, last = land.size() - 4;
    return cell.x < first || cell.y < first || cell.x > last || cell.y > last;
}

/// What a new flag finds around it.
struct Surroundings {
    std::string why;  ///< something refuses it
    bool is_near = false;
    int flags = 0;
};

Surroundings around_flag(const MapObjects& objects, Id alliance, Vec2 cell) {
    constexpr double FREE = 2;
    Surroundings around;
    for (const MapObject& object : objects) {
        const double distance = object.at().distance(cell);
        const bool is_own = object.alliance == alliance;
        if (object.kind == ObjectKind::flag && is_own) {
            ++around.flags;
            around.is_near |= distance <= cfg().flag_link;
            continue;
        }
        if (is_land(object) && !is_own) {
            if (distance >= 2 * object.land_radius) continue;
            around.why = "Здесь земля другого альянса";
            return around;
        }
        if (distance < FREE) {
            around.why = "Место занято";
            return around;
        }
        const bool is_home = object.kind == ObjectKind::player || object.kind == ObjectKind::afort;
        around.is_near |= is_home && is_own && distance <= cfg().flag_link + 3;
    }
    return around;
}

}  // namespace

Reply Strongholds::place_flag(GameState& player, Vec2 point) {
    if (player.alliance.empty()) return Reply::refused("Флаги ставит альянс — вступите в альянс");
    const Vec2 cell = point.rounded();
    const Kingdom& land = realm_.home.kingdom;
    if (is_at_edge(land, cell)) return Reply::refused("Слишком близко к краю");
    const Surroundings around = around_flag(land.objects, player.alliance, cell);
    if (!around.why.empty()) return Reply::refused(around.why);
    if (!around.is_near)
        return Reply::refused(
            text::filled("Флаг ставят рядом с землёй альянса (до %d клеток от замка участника или флага)",
                         math::to_int(cfg().flag_link)));
    if (around.flags >= cfg().flags_max)
        return Reply::refused(text::filled("У альянса уже %d флагов", around.flags));
    if (std::string why = ground_block(ObjectKind::flag, cell); !why.empty())
        return Reply::refused(std::move(why));
    if (!rules::can_afford(player, cfg().flag_cost)) return Reply::refused(too_poor(cfg().flag_cost));

    rules::pay(player, cfg().flag_cost);
    MapObject flag{.id = realm_.new_id("f"), .kind = ObjectKind::flag};
    flag.put_at(cell);
    flag.land_radius = cfg().flag_radius;
    flag.built_at = realm_.now() + math::to_int<std::int64_t>(cfg().flag_build_s);
    flag.durability = flag.durability_max = cfg().flag_dur;
    build(std::move(flag), player);
    player.stats[Counter::flags] += 1;
    player.touch();
    return Reply::done(text::filled("Флаг строится: готов через %s", text::fmt_time(cfg().flag_build_s)));
}

void Strongholds::build(MapObject object, const GameState& player) {
    object.alliance = player.alliance;
    object.tag = player.alliance_tag;
    object.built_by = player.uid;
    realm_.home.kingdom.objects.put(std::move(object));
}

Reply Strongholds::place_fort(GameState& player, Vec2 point) {
    constexpr double FREE = 3;
    if (player.alliance.empty()) return Reply::refused("Крепость строит альянс — вступите в альянс");
    if (fort_of(player.alliance)) return Reply::refused("У альянса уже есть крепость");
    const Vec2 cell = point.rounded();
    const Kingdom& land = realm_.home.kingdom;
    if (is_at_edge(land, cell)) return Reply::refused("Слишком близко к краю");
    bool is_own_land = false;
    for (const MapObject& object : land.objects) {
        const double distance = object.at().distance(cell);
        const bool is_own = object.alliance == player.alliance;
        if (object.kind == ObjectKind::flag && is_own)
            is_own_land |= object.built_at <= realm_.now() && distance <= object.land_radius;
        else if (is_land(object) && !is_own && distance < object.land_radius + cfg().fort_radius)
            return Reply::refused("Слишком близко к земле другого альянса");
        else if (object.kind != ObjectKind::flag && distance < FREE)
            return Reply::refused("Место занято");
    }
    if (!is_own_land)
        return Reply::refused("Крепость ставят на своей земле — внутри круга готового флага альянса");
    if (std::string why = ground_block(ObjectKind::afort, cell); !why.empty())
        return Reply::refused(std::move(why));
    if (!rules::can_afford(player, cfg().fort_cost)) return Reply::refused(too_poor(cfg().fort_cost));

    rules::pay(player, cfg().fort_cost);
    MapObject fort{.id = realm_.new_id("af"), .kind = ObjectKind::afort};
    fort.put_at(cell);
    fort.land_radius = cfg().fort_radius;
    fort.built_at = realm_.now() + math::to_int<std::int64_t>(cfg().fort_build_s);
    fort.durability = fort.durability_max = cfg().fort_dur;
    build(std::move(fort), player);
    player.touch();
    realm_.log_news(player.alliance, text::filled("%s заложил крепость альянса (%d, %d)", player.pname,
                                                  math::to_int(cell.x), math::to_int(cell.y)));
    return Reply::done(
        text::filled("Крепость строится: готова через %s", text::fmt_time(cfg().fort_build_s)));
}

Reply Strongholds::reinforce(GameState& player, Id id, const Army& wanted) {
    const MapObject* const fort = realm_.home.kingdom.objects.find(id);
    if (!fort || fort->kind != ObjectKind::afort || player.alliance.empty() ||
        fort->alliance != player.alliance)
        return Reply::refused("Это не крепость вашего альянса");
    if (std::string why = rules::garrison_block(*fort, 0, realm_.now()); !why.empty())
        return Reply::refused(std::move(why));
    const garrisons::Chosen chosen = garrisons::choose(player, wanted);
    if (!chosen.why.empty()) return Reply::refused(chosen.why);
    garrisons::put_in(realm_, player, id, chosen.army);
    realm_.log_news(player.alliance,
                    text::filled("%s укрепил гарнизон крепости: +%d бойцов", player.pname, chosen.count));
    return Reply::done(text::filled("В гарнизоне крепости +%d бойцов", chosen.count));
}

Reply Strongholds::take_back(GameState& player, Id id) {
    const MapObject* const fort = realm_.home.kingdom.objects.find(id);
    if (!fort || fort->kind != ObjectKind::afort || !fort->donors.contains(player.uid))
        return Reply::refused("Ваших войск в крепости нет");
    return Reply::done(
        text::filled("Из крепости вернулись %d бойцов", garrisons::take_back(realm_, player, id)));
}

void Strongholds::arrive(GameState& player, Id march, Id flag, std::int64_t t) {
    const bool win = rules::battle_now(player, march, flag, t);
    const March* const army = rules::march_by_id(player, march);
    end_flag_attack(player, flag, win, army ? army_size(army->troops) : 0, t);
}

void Strongholds::end_flag_attack(const GameState& attacker, Id id, bool win, double left, std::int64_t t) {
    constexpr double LEAST = 500;
    MapObjects& objects = realm_.home.kingdom.objects;
    if (!objects.find(id)) return;
    objects.change(id, [&](MapObject& flag) {
        if (flag.durability_max <= 0) flag.durability = flag.durability_max = cfg().flag_dur;  // an old one
        flag.hit_at = t;
        if (win) flag.durability = std::max(0.0, flag.durability - std::max(LEAST, left));
    });
    const MapObject flag = *objects.find(id);
    const std::string who = garrisons::name_with_tag(attacker);
    const int x = math::to_int(flag.x), y = math::to_int(flag.y);
    const int now = math::to_int(flag.durability), full = math::to_int(flag.durability_max);
    if (!win) {
        realm_.log_news(flag.alliance, text::filled("Охрана флага (%d, %d) отбила %s", x, y, who),
                        Kind::held);
        realm_.log_news(attacker.alliance,
                        text::filled("%s не сжёг флаг [%s]: охрана отбилась", who, flag.tag), Kind::fail);
    } else if (flag.durability <= 0) {
        objects.remove(id);
        realm_.log_news(flag.alliance, text::filled("Флаг (%d, %d) сожжён: %s", x, y, who), Kind::lost);
        realm_.log_news(attacker.alliance, text::filled("%s сжёг флаг [%s] (%d, %d)", who, flag.tag, x, y),
                        Kind::win);
    } else {
        realm_.log_news(flag.alliance,
                        text::filled("Флаг (%d, %d) атакован: %s, прочность %d из %d", x, y, who, now, full),
                        Kind::attacked);
        realm_.log_news(attacker.alliance,
                        text::filled("%s бьёт флаг [%s]: прочность %d из %d", who, flag.tag, now, full),
                        Kind::win);
    }
}

garrisons::Outcome Strongholds::end_fort_attack(const Assault& assault, Id id, std::int64_t t) {
    constexpr double LEAST = 1000;
    MapObjects& objects = realm_.home.kingdom.objects;
    const auto shares = garrisons::shares(*objects.find(id));
    const std::string who = garrisons::name_with_tag(assault.leader);
    const std::string how = "сбор: " + garrisons::squads_text(assault.squads);
    const Id attackers = assault.leader.alliance;
    if (assault.win)
        garrisons::fall(realm_, id, text::filled("крепость [%s]", objects.find(id)->tag));
    else
        garrisons::hold(realm_, id, assault.before, assault.left);
    objects.change(id, [&](MapObject& fort) {
        fort.hit_at = t;
        if (assault.win)
            fort.durability = std::max(0.0, fort.durability - std::max(LEAST, assault.attackers));
    });
    const MapObject fort = *objects.find(id);
    const std::int64_t dead = garrisons::dead_of(fort);
    report_garrison(fort, assault, shares, t);
    if (!assault.win) {
        realm_.log_news(fort.alliance, text::filled("Крепость устояла: %s (%s) отбит", who, how), Kind::held);
        realm_.log_news(attackers, text::filled("Сбор %s на крепость [%s] отбит", who, fort.tag), Kind::fail);
        return {"Крепость устояла", dead};
    }
    if (fort.durability <= 0) {
        objects.remove(id);
        realm_.log_news(fort.alliance, text::filled("Крепость альянса разрушена: %s (%s)", who, how),
                        Kind::lost);
        realm_.log_news(attackers, text::filled("%s разрушил крепость [%s]", who, fort.tag), Kind::win);
        return {text::filled("Крепость [%s] разрушена", fort.tag), dead};
    }
    const int now = math::to_int(fort.durability), full = math::to_int(fort.durability_max);
    realm_.log_news(
        fort.alliance,
        text::filled("Крепость атакована: %s (%s), гарнизон разбит, прочность %d из %d", who, how, now, full),
        Kind::attacked);
    realm_.log_news(attackers,
                    text::filled("%s пробил крепость [%s]: прочность %d из %d", who, fort.tag, now, full),
                    Kind::win);
    return {text::filled("Гарнизон крепости разбит, прочность %d из %d", now, full), dead};
}

/// Tells everybody whose soldiers stood in a fort how they fared.
void Strongholds::report_garrison(const MapObject& fort, const Assault& assault,
                                  const OrderedMap<Id, std::int64_t>& shares, std::int64_t t) {
    const std::string who = garrisons::name_with_tag(assault.leader);
    const bool held = !assault.win;
    for (const auto& [uid, before] : shares) {
        GameState* const donor = realm_.player(uid);
        if (!donor) continue;
        const DonorLoss* const loss = fort.donor_losses.find(uid);
        const std::int64_t now = held ? rules::troops_total(fort.donors.get(uid)) : before;
        Report report{
            .kind = ReportKind::garrison,
            .side = ReportSide::defense,
            .title = held ? text::filled("Крепость [%s] устояла: %s", fort.tag, who)
                          : text::filled("Крепость [%s]: гарнизон разбит, %s", fort.tag, who),
            .time = t,
            .win = held,
            .hold_until = assault.over_at,
            .target = who,
            .extra = {text::filled("Ваших войск в гарнизоне: %s", text::fmt(static_cast<double>(now))),
                      held ? text::filled("Прочность крепости: %d из %d", math::to_int(fort.durability),
                                          math::to_int(fort.durability_max))
                           : "Гарнизон разбит",
                      garrisons::toll_text(loss, "в постройке альянса")}};
        garrisons::note_loss(report, loss);
        rules::add_report(*donor, std::move(report));
    }
}

/// What was built when the rules made it weaker becomes as strong as all others.
void Strongholds::begin() {
    MapObjects& objects = realm_.home.kingdom.objects;
    for (const auto& [kind, full] :
         {std::pair{ObjectKind::flag, cfg().flag_dur}, {ObjectKind::afort, cfg().fort_dur}}) {
        std::vector<Id> weaker;
        for (const MapObject* const object : objects.of(kind))
            if (object->durability_max < full) weaker.push_back(object->id);
        for (const Id id : weaker)
            objects.change(id, [full = full](MapObject& object) {
                object.durability += full - std::exchange(object.durability_max, full);
            });
    }
}

/// Every quiet minute brings back a part of what attacks have worn down.
void Strongholds::second(std::int64_t t) {
    constexpr std::int64_t MINUTE = 60;
    if (t % MINUTE != 0) return;
    const auto rest = math::to_int<std::int64_t>(cfg().dur_regen_after_s);
    std::vector<Id> worn;
    for (const ObjectKind kind : kinds_with<&ObjectTraits::is_stronghold>)
        for (const MapObject* const object : realm_.home.kingdom.objects.of(kind))
            if (object->durability < object->durability_max && t - object->hit_at >= rest + MINUTE)
                worn.push_back(object->id);
    for (const Id id : worn)
        realm_.home.kingdom.objects.change(id, [](MapObject& object) {
            object.durability = std::min(object.durability_max,
                                         object.durability + object.durability_max * cfg().dur_regen_share);
        });
}

void Strongholds::offer(Answers& answers) {
    answers.offer(request::place_flag, [this](GameState& player, double x, double y) {
        return place_flag(player, {x, y});
    });
    answers.offer(request::place_fort, [this](GameState& player, double x, double y) {
        return place_fort(player, {x, y});
    });
    answers.offer(request::fort_reinforce, [this](GameState& player, Id fort, const Army& army) {
        return reinforce(player, fort, army);
    });
    answers.offer(request::fort_back, [this](GameState& player, Id fort) { return take_back(player, fort); });
}
