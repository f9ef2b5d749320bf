#pragma once

#include "life/office.h"
#include "net/net.h"

/// A simulated player's phone. It knows only what the kingdom has sent it, which can be old, and all that he
/// does travels.
class Phone : public CallLink, public World, public Net {
  public:
    Phone(Office& office, GameState& player);

    /// Fetches how the player and all others stand now.
    void refresh();

    /// Thrown when an order is on its way: the player waits for what comes of it.
    struct Sent {};
    int send_call(std::string_view method, std::string arguments) override;
    void on_ack(int, Answer, std::string) override {}

    /// Does something, and tells whether an order came of it.
    template <class Deed>
    bool tap(Deed deed) {
        try {
            return deed();
        } catch (const Sent&) {
            return true;
        }
    }

    // Requests are answered at once.
    Task<json::Raw> k(std::string method, std::string arguments, double wait_s) override;
    std::span<const OtherMarch> others() const override { return others_; }
    const AllianceView& alliance() const override { return alliance_; }

    // What the map shows of others.
    std::optional<FieldMarch> field_obj(const GameState&, const MarchTarget& march) const override {
        return office.realm.field_obj(player, march);
    }
    int reinforce_room(Id uid) const override { return office.realm.reinforce_room(uid); }

    Office& office;
    GameState& player;  ///< as the kingdom has him
    GameState state;    ///< as the phone does

  private:
    std::vector<OtherMarch> others_;
    AllianceView alliance_;
};
