#pragma once

#include <functional>

#include "server/clients.h"
#include "server/realm.h"

/// What players are told of their alliances. What all members get alike is found out once for each alliance.
class AllianceViews {
  public:
    AllianceViews(const Realm& realm, std::function<bool(Id uid)> is_online)
        : realm_(realm), is_online_(std::move(is_online)) {}

    using Version = std::uint64_t;

    /// Looks everything up again. What has changed by then is of this version.
    void renew(Version version) {
        version_ = version;
        for (auto& [_, common] : common_) common.is_current = false;
    }

    /// The player's view, unless his client knows it already; `known` then becomes it. Of what all members
    /// get alike, a client that wants parts gets only what is newer than the version `told`.
    std::optional<Written<AllianceView>> news(const GameState& player, Client::Alliance& known,
                                              Version told = 0);

  private:
    /// The view without what only one member sees.
    struct Common {
        bool is_current = false;
        AllianceView view;
        std::string digest;

        // In which news something changed.
        Version list = 0, log = 0;
        std::vector<Version> members;  ///< each in its place

        void take(AllianceView now, Version version);
        AllianceView since(Version told) const;
    };
    const Common& common(Id alliance);
    AllianceView all_see(Id alliance) const;
    AllianceView::Member member(const GameState& player) const;
    void add_land(AllianceView& view) const;
    void add_own(AllianceView& view, const GameState& player) const;

    const Realm& realm_;
    std::function<bool(Id uid)> is_online_;
    Version version_ = 1;
    std::unordered_map<Id, Common> common_;
};
