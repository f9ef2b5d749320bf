#include "server/services/sites.h"

#include "base/format.h"
#include "base/log.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/march/refusals.h"
#include "game/march/reports.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "server/answers.h"

namespace {

using Kind = AllianceNews::Kind;

constexpr const char* NO_SITE = "Прохода нет";

bool is_holy(const MapObject& site) { return site.kind == ObjectKind::holy; }

/// Hours of quiet until a neutral guard is whole.
double regen_h(const MapObject& site) {
    return is_holy(site) ? holy::cfg(holy::kind_of(site)).regen_h : gates::cfg(gates::kind_of(site)).regen_h;
}
const Army& guard_of(const MapObject& site) {
    return is_holy(site) ? holy::guard_army(holy::kind_of(site)) : gates::guard_army(gates::kind_of(site));
}
Army owner_guard_of(const MapObject& site) {
    return is_holy(site) ? holy::owner_guard(holy::kind_of(site)) : gates::owner_guard(gates::kind_of(site));
}

std::string outcome_text(const MapObject& site, bool is_taken) {
    if (!is_taken) return text::filled("Гарнизон «%s» устоял", site.name);
    if (!is_holy(site)) return text::filled("«%s» взят: проход держит [%s]", site.name, site.tag);
    const bool is_sanctuary = holy::kind_of(site) == HolyKind::land;
    return text::filled("«%s» взят%s: %s альянсу [%s]", site.name, is_sanctuary ? "о" : "",
                        holy::btext(site.bonus), site.tag);
}

std::string number(std::int64_t n) { return text::fmt(static_cast<double>(n)); }

}  // namespace

/// The site of that id, for a player who lives on its map.
const MapObject* Sites::site(const GameState& player, Id id) const {
    const MapObject* const found =
        player.map_id == MapName::home ? realm_.home.kingdom.objects.find(id) : nullptr;
    return found && (found->kind == ObjectKind::gate || found->kind == ObjectKind::holy) ? found : nullptr;
}

SiteAnswer Sites::view(const GameState& player, Id id) const {
    const MapObject* const found = site(player, id);
    if (!found) return {.ok = false, .text = NO_SITE};
    if (is_holy(*found)) return {.holy = holy::view(*found, player.alliance, player.uid)};
    return {.gate = gates::view(realm_.home.kingdom, *found, player.alliance, player.uid, realm_.now())};
}

Reply Sites::reinforce(GameState& player, Id id, const Army& wanted) {
    const MapObject* const found = site(player, id);
    if (!found) return Reply::refused(NO_SITE);
    if (player.alliance.empty() || found->alliance != player.alliance)
        return Reply::refused(is_holy(*found) ? "Святыню держит не ваш альянс"
                                              : "Проход держит не ваш альянс");
    const garrisons::Chosen chosen = garrisons::choose(player, wanted);
    if (!chosen.why.empty()) return Reply::refused(chosen.why);
    if (std::string why = rules::garrison_block(*found, chosen.count, realm_.now()); !why.empty())
        return Reply::refused(std::move(why));
    const std::string name = found->name;
    garrisons::put_in(realm_, player, id, chosen.army);
    realm_.log_news(player.alliance,
                    text::filled("%s укрепил гарнизон «%s»: +%d бойцов", player.pname, name, chosen.count));
    return Reply::done(text::filled("В гарнизоне «%s» +%d бойцов", name, chosen.count));
}

Reply Sites::take_back(GameState& player, Id id) {
    const MapObject* const found = site(player, id);
    if (!found) return Reply::refused(NO_SITE);
    if (!found->donors.contains(player.uid))
        return Reply::refused(is_holy(*found) ? "Ваших войск в святыне нет" : "Ваших войск в проходе нет");
    const std::string name = found->name;
    return Reply::done(text::filled("Из гарнизона «%s» вернулись %d бойцов", name,
                                    garrisons::take_back(realm_, player, id)));
}

garrisons::Outcome Sites::end_attack(const Assault& assault, Id id, std::int64_t t) {
    constexpr double REST = 5;  ///< where nobody was left standing, one in so many gathers again
    const MapObject before = *realm_.object(id);
    const auto shares = garrisons::shares(before);
    if (assault.win) {
        garrisons::fall(realm_, id, before.name);
        give_to(assault.leader, id, t);
    } else {
        Army left = assault.left;
        if (left.empty())
            for (const auto& [troop, n] : before.garrison)
                if (const double some = math::round_down(n / REST); some >= 1) left[troop] = some;
        garrisons::hold(realm_, id, before.garrison, left);
    }
    realm_.home.kingdom.objects.change(id, [t](MapObject& site) { site.hit_at = t; });
    const MapObject now = *realm_.object(id);
    log_attack(assault, before, now);
    report_garrison(assault, now, shares, t);
    return {outcome_text(now, assault.win), garrisons::dead_of(now)};
}

void Sites::give_to(const GameState& leader, Id id, std::int64_t t) {
    realm_.home.kingdom.objects.change(id, [&](MapObject& site) {
        site.alliance = leader.alliance;
        site.tag = leader.alliance_tag;
        site.since = t;
        site.garrison = owner_guard_of(site);
    });
    share_all();
}

void Sites::log_attack(const Assault& assault, const MapObject& before, const MapObject& now) {
    const std::string who = garrisons::name_with_tag(assault.leader);
    const std::string how = text::filled("сбором (%s)", garrisons::squads_text(assault.squads));
    const bool was_held = !before.alliance.empty();
    if (!assault.win) {
        realm_.log_news(before.alliance, text::filled("Гарнизон «%s» отбил %s (%s)", now.name, who, how),
                        Kind::held);
        realm_.log_news(assault.leader.alliance,
                        text::filled("%s не взял «%s» (%s): проход держит %s", who, now.name, how,
                                     was_held ? text::filled("[%s]", before.tag) : "стража"),
                        Kind::fail);
        return;
    }
    const std::string from = was_held       ? text::filled(" у [%s]", before.tag)
                             : is_holy(now) ? ", святыня была под стражей"
                                            : ", проход был под стражей";
    const std::string gain =
        is_holy(now) ? "альянсу — " + holy::btext(now.bonus) : "союзники проходят в кольцо";
    realm_.log_news(assault.leader.alliance,
                    text::filled("%s взял «%s» %s%s: %s", who, now.name, how, from, gain), Kind::win);
    realm_.log_news(before.alliance,
                    text::filled("«%s» пал: его взял %s %s, гарнизон разбит", now.name, who, how),
                    Kind::lost);
    logs::info("dalvorn: {} взял {} ({})", who, now.id.text(), how);
}

/// Tells everybody whose soldiers stood there how they fared.
void Sites::report_garrison(const Assault& assault, const MapObject& site,
                            const OrderedMap<Id, std::int64_t>& shares, std::int64_t t) {
    const std::string who = garrisons::name_with_tag(assault.leader);
    const bool held = !assault.win, holy = is_holy(site);
    for (const auto& [uid, before] : shares) {
        GameState* const donor = realm_.player(uid);
        if (!donor) continue;
        const DonorLoss* const loss = site.donor_losses.find(uid);
        const std::string rest =
            held ? text::filled(", осталось %s", number(rules::troops_total(site.donors.get(uid))))
                 : " — гарнизон разбит";
        Report report{.kind = ReportKind::garrison,
                      .side = ReportSide::defense,
                      .title = held ? text::filled("Оборона «%s»: штурм %s отбит", site.name, who)
                               : holy ? text::filled("Святыня «%s» потеряна: её взял %s", site.name, who)
                                      : text::filled("Проход «%s» потерян: его взял %s", site.name, who),
                      .time = t,
                      .win = held,
                      .hold_until = assault.over_at,
                      .target = who,
                      .target_id = site.id,
                      .sub = Id(name_of(site.kind)),
                      .pos = site.at(),
                      .extra = {text::filled("Ваших войск в гарнизоне: %s%s", number(before), rest),
                                text::filled("Штурм: сбор %s (%s), у врага убито и ранено %s", who,
                                             garrisons::squads_text(assault.squads), number(assault.fallen)),
                                held ? text::filled("Гарнизон %s: %s бойцов", holy ? "святыни" : "прохода",
                                                    number(rules::troops_total(site.garrison)))
                                     : text::filled("%s держит [%s]", holy ? "Святыню" : "Проход", site.tag),
                                garrisons::toll_text(loss, holy ? "в святыне" : "в проходе")}};
        garrisons::note_loss(report, loss);
        rules::add_report(*donor, std::move(report));
    }
}

void Sites::release(Id alliance, std::int64_t t) {
    if (alliance.empty() || !realm_.members(alliance).empty()) return;
    std::vector<Id> held;
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy})
        for (const MapObject* const site : realm_.home.kingdom.objects.of(kind))
            if (site->alliance == alliance) held.push_back(site->id);
    for (const Id id : held) {
        const MapObject before = *realm_.object(id);
        for (const auto& [uid, share] : before.donors) {
            GameState* const donor = realm_.player(uid);
            if (!donor) continue;
            const std::int64_t back = garrisons::take_back(realm_, *donor, id);
            realm_.alert(uid, text::filled("Альянс распущен — из гарнизона «%s» вернулись %d бойцов",
                                           before.name, back));
        }
        realm_.home.kingdom.objects.change(id, [t](MapObject& site) {
            site.donors.clear();
            site.alliance = {};
            site.tag.clear();
            site.garrison = guard_of(site);
            site.hit_at = t;
        });
        logs::info("dalvorn: альянс {} распущен — {} снова под нейтральной стражей", alliance.text(),
                   id.text());
    }
    if (!held.empty()) share_all();
}

/// Guards whom nobody attacks for some hours are whole again.
void Sites::second(std::int64_t t) {
    constexpr std::int64_t MINUTE = 60;
    constexpr double HOUR = 3600;
    if (t % MINUTE != 0) return;
    std::vector<Id> weak;
    for (const ObjectKind kind : {ObjectKind::gate, ObjectKind::holy})
        for (const MapObject* const site : realm_.home.kingdom.objects.of(kind))
            if (site->alliance.empty() && static_cast<double>(t - site->hit_at) >= regen_h(*site) * HOUR &&
                rules::troops_total(site->garrison) < rules::troops_total(guard_of(*site)))
                weak.push_back(site->id);
    for (const Id id : weak)
        realm_.home.kingdom.objects.change(id, [](MapObject& site) { site.garrison = guard_of(site); });
}

void Sites::share_all() {
    bonuses_.clear();
    for (const MapObject* const site : realm_.home.kingdom.objects.of(ObjectKind::holy))
        if (!site->alliance.empty() && !bonuses_.contains(site->alliance))
            bonuses_[site->alliance] = holy::buffs_for(realm_.home.kingdom, site->alliance);
    for (GameState* const player : realm_.players()) changed(*player, realm_.now());
}

void Sites::changed(GameState& player, std::int64_t /*t*/) {
    static const Bonuses NONE;
    const auto found = player.map_id == MapName::home ? bonuses_.find(player.alliance) : bonuses_.end();
    const Bonuses& bonuses = found == bonuses_.end() ? NONE : found->second;
    if (player.holy_buffs == bonuses) return;
    player.holy_buffs = bonuses;
    player.touch();
}

void Sites::offer(Answers& answers) {
    answers.offer(request::gate_view, [this](GameState& player, Id site) { return view(player, site); });
    answers.offer(request::gate_reinforce, [this](GameState& player, Id site, const Army& army) {
        return reinforce(player, site, army);
    });
    answers.offer(request::gate_back, [this](GameState& player, Id site) { return take_back(player, site); });
}
