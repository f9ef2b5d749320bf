#pragma once

#include "protocol/requests.h"
#include "server/realm.h"
#include "server/services/garrisons.h"

/// Gates and holy sites. An alliance takes one with a rally; its members then strengthen the garrison, pass
/// the gate, and share the site's bonus.
class Sites : public Service {
  public:
    explicit Sites(Realm& realm) : realm_(realm) {}

    SiteAnswer view(const GameState& player, Id site) const;
    Reply reinforce(GameState& player, Id site, const Army& wanted);
    Reply take_back(GameState& player, Id site);

    /// How a rally's attack went.
    struct Assault {
        const GameState& leader;
        bool win = false;
        Army left;                ///< defenders who still stand
        std::int64_t fallen = 0;  ///< attackers who don't
        std::size_t squads = 0;
        std::int64_t over_at = 0;  ///< whoever stood there reads then how it ended
    };
    garrisons::Outcome end_attack(const Assault& assault, Id site, std::int64_t t);
    /// An alliance has no members any more. What it held is neutral again.
    void release(Id alliance, std::int64_t t);

    void begin() override { share_all(); }
    void second(std::int64_t t) override;
    std::string_view step() const override { return "rallies_regen"; }
    void changed(GameState& player, std::int64_t t) override;
    void offer(Answers& answers) override;

  private:
    const MapObject* site(const GameState& player, Id id) const;
    void give_to(const GameState& leader, Id site, std::int64_t t);
    void log_attack(const Assault& assault, const MapObject& before, const MapObject& now);
    void report_garrison(const Assault& assault, const MapObject& site,
                         const OrderedMap<Id, std::int64_t>& shares, std::int64_t t);
    void share_all();

    Realm& realm_;
    std::unordered_map<Id, Bonuses> bonuses_;  ///< of the holy sites that each alliance holds
};
