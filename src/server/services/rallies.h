#pragma once

#include "protocol/reply.h"
#include "server/realm.h"
#include "server/services/sites.h"
#include "server/services/strongholds.h"
#include "server/war/shrines.h"

/// An army of several members of an alliance: it gathers in its leader's city, leaves at a fixed second, and
/// fights as one.
struct Rally {
    enum class State : std::uint8_t { wait, go, done };
    struct Member {
        Id uid, march;

        static constexpr Fields fields{field("uid", &Member::uid), field("march", &Member::march)};
    };

    Id id;
    Id alliance;
    Id target;
    Id leader;
    std::int64_t launch_at = 0;
    State state = State::wait;
    std::vector<Member> members;  ///< the leader first
    std::int64_t done_at = 0;
    std::int64_t over_at = 0;  ///< its fight, which was decided when it began
    std::vector<Alert> words;  ///< that are told then: they would give away how it ends

    bool has(Id uid) const { return std::ranges::find(members, uid, &Member::uid) != members.end(); }

    static constexpr Fields fields{field("id", &Rally::id, required),
                                   field("aid", &Rally::alliance),
                                   field("boss", &Rally::target),
                                   field("leader", &Rally::leader),
                                   field("launch_at", &Rally::launch_at),
                                   field("state", &Rally::state),
                                   field("members", &Rally::members),
                                   field("done_at", &Rally::done_at, omit_empty),
                                   field("over_at", &Rally::over_at, omit_empty),
                                   field("words", &Rally::words, omit_empty)};
};
template <>
inline constexpr auto names_of<Rally::State> = std::array{"wait", "go", "done"};

/// The rallies of all alliances. While an army is on its way, its leader's march has all squads; those of the
/// others travel with it in the phase "rally" and keep their soldiers.
class Rallies : public Service {
  public:
    Rallies(Realm& realm, Strongholds& strongholds, Sites& sites, Camps& camps, Shrines& shrines)
        : realm_(realm), strongholds_(strongholds), sites_(sites), camps_(camps), shrines_(shrines) {}

    Reply start(GameState& player, Id target, HeroId hero, const Army& army, double wait_s);
    Reply join(GameState& player, Id rally, HeroId hero, const Army& army);

    /// A member's march has reached its leader's city, where it waits.
    void arrive_member(GameState& player, Id march, std::int64_t t);
    /// The army has reached its target.
    void arrive(GameState& leader, Id army, std::int64_t t);
    /// The leader calls his army home. False when that march is none.
    bool retreat(GameState& leader, Id army);
    /// The player is about to leave his alliance, and with it all its rallies.
    void leave(GameState& player, std::int64_t t);
    /// Cancels all rallies whose leaders live on a map.
    void cancel_on(MapName map, std::int64_t t, const std::string& why);

    std::span<const Rally> all() const { return rallies_; }

    std::string_view key() const override { return "rallies"; }
    json::Raw stored() const override { return {json::text(rallies_)}; }
    std::optional<json::Fault> take(std::string_view stored) override {
        return json::parse(stored, rallies_);
    }
    void second(std::int64_t t) override;
    std::string_view step() const override { return "rallies_regen"; }
    void break_off(const std::string& why) override;
    void offer(Answers& answers) override;
    void show(const GameState& player, AllianceView& view) const override;
    bool needs(Id object) const override;
    std::string_view status_key() const override { return "rallies"; }
    json::Raw status() const override { return {json::text(rallies_.size())}; }

  private:
    Rally* find(Id id);
    std::string join_block(GameState& player, const Rally* rally, HeroId hero, const Army& army) const;
    void cancel_given_up(GameState& leader);
    void announce(const GameState& leader, const MapObject& target, std::int64_t launch_at);
    void tell(std::vector<Alert> words);
    void launch(Rally& rally, std::int64_t t);
    std::vector<Squad> gather(Rally& rally, std::int64_t t);
    void cancel(Rally& rally, std::int64_t t, const std::string& why);
    /// Sends the squads of an army home from a point, from the second `t` on.
    void split(GameState& leader, Id army, Vec2 at, std::int64_t t);
    void call_off(GameState& leader, Id army, std::int64_t t, const std::string& why);
    void tell(std::span<const Squad> squads, const std::string& text, std::int64_t until = 0);

    Realm& realm_;
    Strongholds& strongholds_;
    Sites& sites_;
    Camps& camps_;
    Shrines& shrines_;
    std::vector<Rally> rallies_;
};
