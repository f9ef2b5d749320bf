#pragma once

#include "base/random.h"
#include "server/realm.h"

/// Carries gold and soldiers between players and a mine in each second, and notes them in several places. So
/// whatever is stored can be checked: nothing is lost or doubled, and all of it is of one moment.
class Carrier : public Service {
  public:
    explicit Carrier(Realm& realm) : realm_(realm) {}

    static constexpr double GOLD = 1e6, SOLDIERS = 1000;

    std::string_view key() const override { return "carrier"; }
    json::Raw stored() const override { return {json::text(second_)}; }
    std::optional<json::Fault> take(std::string_view stored) override { return json::parse(stored, second_); }

    /// Gives a newcomer what is counted from then on.
    static void equip(GameState& player) {
        player.resources[Resource::gold] = GOLD;
        player.troops = {{FOOT, SOLDIERS}};
        player.gems = static_cast<int>(player.now() % 1'000'000);
        player.touch();
    }

    void second(std::int64_t t) override {
        second_ = t;
        const auto players = realm_.players();
        if (players.empty()) return;
        Random chance(t);
        const auto anybody = [&] { return players[chance.bits() % players.size()]; };
        GameState& from = *anybody();
        GameState& to = *anybody();
        from.troops[FOOT] -= 1;
        to.troops[FOOT] += 1;
        from.resources[Resource::gold] -= 10;
        realm_.home.kingdom.objects.change(mine(), [](MapObject& object) { object.power += 10; });
        from.gems = to.gems = static_cast<int>(t % 1'000'000);
        from.touch();
        to.touch();
    }

    /// Before the kingdom moves to another map, the mine is emptied.
    void break_off(const std::string& /*why*/) override {
        realm_.home.kingdom.objects.change(mine(), [this](MapObject& object) {
            realm_.players().front()->resources[Resource::gold] += std::exchange(object.power, 0);
        });
    }

    /// What is wrong with a kingdom that has just been loaded; empty when all is there.
    std::string fault() const {
        double gold = realm_.home.kingdom.objects.find(mine())->power, soldiers = 0;
        int latest = 0;
        for (const GameState* const player : realm_.players()) {
            gold += player->resources.get(Resource::gold);
            soldiers += player->troops.get(FOOT);
            latest = std::max(latest, player->gems);
            const MapObject* const city = realm_.city(player->uid);
            if (!city || city->at() != player->home_pos()) return "no city for " + player->pname;
        }
        const auto count = static_cast<double>(realm_.players().size());
        if (realm_.home.kingdom.objects.of(ObjectKind::player).size() != realm_.players().size())
            return "a city without a player";
        if (gold != count * GOLD) return "gold: " + std::to_string(gold - count * GOLD);
        if (soldiers != count * SOLDIERS) return "soldiers: " + std::to_string(soldiers - count * SOLDIERS);
        if (second_ != 0 && (second_ != realm_.now() || latest != second_ % 1'000'000))
            return "not of one moment";
        return "";
    }

  private:
    static constexpr Troop FOOT{TroopType::infantry, 1};
    static Id mine() { return "k1"; }

    Realm& realm_;
    std::int64_t second_ = 0;
};
