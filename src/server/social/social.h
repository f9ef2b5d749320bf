/*
 * Joins the arena and the alliances over one shared state, which is saved and read as a whole.
 */
#pragma once

#include "server/social/arena.h"

/// The arena, and what alliances do besides fighting. Both are stored as one.
class Social : public Service {
  public:
    Social(Realm& realm, const Market& market)
        : alliances_(realm, market, state_), arena_(realm, alliances_, state_) {}

    std::string_view key() const override { return "social"; }
    json::Raw stored() const override { return {json::text(state_, Form::store)}; }
    // An answer with a value is the fault found while parsing.
    std::optional<json::Fault> take(std::string_view stored) override {
        return json::parse(stored, state_, {.form = Form::store});
    }

    void begin() override;
    void second(std::int64_t t) override;
    std::string_view step() const override { return "social"; }
    void changed(GameState& player, std::int64_t t) override;
    void offer(Answers& answers) override;
    void show(const GameState& player, AllianceView& view) const override;

  private:
    // Keep this order: members are built from top to bottom and destroyed in reverse, and the
    // later ones hold references to the earlier ones.
    SocialState state_;
    AllianceLife alliances_;
    Arena arena_;
};
