#include "server/services/meetings.h"

#include "game/city/troops.h"
#include "game/march/battle_report.h"
#include "game/march/marches.h"
#include "server/season/live_events.h"
#include "server/services/alliances.h"
#include "server/services/city_visits.h"
#include "server/services/field_battles.h"
#include "server/services/market.h"
#include "server/services/moving_cities.h"
#include "server/services/rallies.h"
#include "server/services/reinforcements.h"
#include "server/services/sites.h"
#include "server/services/strongholds.h"
#include "server/services/vanished_marches.h"
#include "server/social/social.h"
#include "server/war/war.h"

namespace {

/// Hands what players' rules ask of others to whoever knows.
class Meetings : public Service, public World {
  public:
    explicit Meetings(Realm& realm)
        : realm_(realm),
          field_(realm.add_service<FieldBattles>()),
          strongholds_(realm.add_service<Strongholds>()),
          sites_(realm.add_service<Sites>()),
          camps_(realm.add_service<Camps>()),
          shrines_(realm, camps_),
          rallies_(realm.add_service<Rallies>(strongholds_, sites_, camps_, shrines_)),
          reinforcements_(realm.add_service<Reinforcements>()),
          cities_(realm.add_service<MovingCities>(reinforcements_)),
          market_(realm.add_service<Market>()),
          events_(realm.add_service<LiveEvents>()) {
        realm.add_service<Alliances>(rallies_, sites_);
    }

    std::optional<FieldMarch> field_obj(const GameState& viewer, const MarchTarget& march) const override {
        return field_.view(viewer, march);
    }
    GoneWhy gone_why(const MarchTarget& target, std::optional<MarchPhase> last) const override {
        const GameState* const owner = realm_.player(target.uid);
        const March* const march = owner ? rules::march_by_id(*owner, target.march) : nullptr;
        if (march && march->phase == MarchPhase::garrison) return GoneWhy::ally;
        if (march && rules::troops_total(march->troops) < 1) return GoneWhy::dead;
        if (vanished_.has(target, realm_.now())) return GoneWhy::home;
        const bool fought = last == MarchPhase::fight || last == MarchPhase::fight_join;
        return fought ? GoneWhy::dead : GoneWhy::tele;
    }
    void march_gone(GameState& player, Id march) override {
        vanished_.add(MarchTarget(player.uid, march), realm_.now());
    }

    int reinforce_room(Id uid) const override { return reinforcements_.room(uid); }
    std::vector<Reinforcer> reinforcers(Id uid, std::int64_t /*t*/) override {
        return reinforcements_.those_in(uid);
    }

    void arrive_player(GameState& player, Id march, Id city, std::int64_t t) override {
        visit_city({realm_, reinforcements_, rallies_, market_}, player, march, city, t);
    }
    void arrive_flag(GameState& player, Id march, Id flag, std::int64_t t) override {
        strongholds_.arrive(player, march, flag, t);
    }
    void arrive_field(GameState& player, Id march, std::int64_t t) override {
        field_.arrive(player, march, t);
    }
    void arrive_rally(GameState& player, Id march, std::int64_t t) override {
        rallies_.arrive(player, march, t);
    }

    bool field_retreat(GameState& player, Id march) override { return field_.retreat(player, march); }
    bool rally_retreat(GameState& player, Id march) override { return rallies_.retreat(player, march); }
    void relocate_city(GameState& player, std::int64_t t) override { cities_.move(player, t); }
    bool season_claim(GameState& player, int level) override { return events_.claim(player, level); }

    void begin_war() { realm_.add_service<War>(camps_, shrines_, rallies_, cities_); }
    const Market& market() const { return market_; }

    bool shrine_holds_out(const GameState& /*player*/, Id shrine, const BattleResult& result) const override {
        return shrines_.holds_out(shrine, result);
    }
    void shrine_fight(GameState& player, Id shrine, const BattleResult& result, std::int64_t t) override {
        shrines_.end_attack({.leader = player, .result = result, .players = {player.uid}}, shrine, t);
    }

  private:
    Realm& realm_;
    VanishedMarches vanished_;
    FieldBattles& field_;
    Strongholds& strongholds_;
    Sites& sites_;
    Camps& camps_;
    Shrines shrines_;
    Rallies& rallies_;
    Reinforcements& reinforcements_;
    MovingCities& cities_;
    Market& market_;
    LiveEvents& events_;
};

/// How many battles of some kind there were since the server started. Each has one report that counts.
class BattleCount : public Service {
  public:
    BattleCount(Realm& /*realm*/, std::string_view key, bool (*counts)(const Report&))
        : key_(key), counts_(counts) {}

    void reported(GameState& /*player*/, const Report& report) override {
        count_ += report.side == ReportSide::attack && report.battle && counts_(report);
    }
    std::string_view status_key() const override { return key_; }
    json::Raw status() const override { return {json::text(count_)}; }

  private:
    std::string_view key_;
    bool (*counts_)(const Report&);
    int count_ = 0;
};

bool is_of_rally(const Report& report) {
    return !report.battle->rally_table.empty() && report.battle->rally_me == 0;
}
bool is_between_players(const Report& report) {
    if (report.kind == ReportKind::field) return report.battle->role == FieldRole::att;
    return report.kind == ReportKind::player || (is_of_rally(report) && report.kind != ReportKind::boss);
}

}  // namespace

void let_players_meet(Realm& realm) {
    Meetings& meetings = realm.add_service<Meetings>();
    realm.meetings = &meetings;
    meetings.begin_war();
    realm.add_service<Social>(meetings.market());
    realm.add_service<BattleCount>("pvp_battles", is_between_players);
    realm.add_service<BattleCount>("rally_battles", is_of_rally);
}
