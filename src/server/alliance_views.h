#pragma once

#include <functional>

#include "server/realm.h"

/// What players are told of their alliances. What all members get alike is found out once for each alliance.
class AllianceViews {
  public:
    AllianceViews(const Realm& realm, std::function<bool(Id uid)> is_online)
        : realm_(realm), is_online_(std::move(is_online)) {}

    /// From now on everything is looked up again.
    void renew() { common_.clear(); }

    /// The player's view, when it differs from one with that signature, which is then its own.
    std::optional<Written<AllianceView>> news(const GameState& player, std::string& signature);

  private:
    /// The view without what only one member sees.
    struct Common {
        AllianceView view;
        std::string digest;
    };
    const Common& common(Id alliance);
    AllianceView all_see(Id alliance) const;
    AllianceView::Member member(const GameState& player) const;
    void add_land(AllianceView& view) const;
    void add_own(AllianceView& view, const GameState& player) const;

    const Realm& realm_;
    std::function<bool(Id uid)> is_online_;
    std::unordered_map<Id, Common> common_;
};
