#pragma once

#include "life/office.h"

/// A simulated player's phone. It knows only what the kingdom has sent it, which can be old, and all that he
/// does travels.
class Phone : public CallLink, public World {
  public:
    Phone(Office& office, GameState& player);

    /// Fetches how the player stands now.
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

    template <class Answer, class... Args>
    Answer ask(const Request<Answer(Args...)>& request, std::type_identity_t<Args>... args) {
        return office.ask(player, request, std::move(args)...);
    }

    // What the map shows of others.
    std::optional<FieldMarch> field_obj(const GameState&, const MarchTarget& march) const override {
        return office.realm.field_obj(player, march);
    }
    int reinforce_room(Id uid) const override { return office.realm.reinforce_room(uid); }

    Office& office;
    GameState& player;  ///< as the kingdom has him
    GameState state;    ///< as the phone does
};
