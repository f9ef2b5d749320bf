#pragma once

#include "game/state.h"

// The player's face and name, as he and others see them.

/// His picture and its frame; "" for no frame.
struct RulerLook {
    Id avatar, frame;

    static constexpr Fields fields{field("av", &RulerLook::avatar), field("fr", &RulerLook::frame)};
};

/// What anybody may know of a player.
struct PublicProfile {
    Id uid;
    std::string name;
    Race race = Race::none;
    std::string tag;
    Id alliance;
    int power = 0, town_hall = 0, vip = 0;
    Id avatar, frame;
    double kill_points = 0;
    OrderedMap<Id, double> kills;  ///< by tier
    double killed = 0, dead = 0;   ///< others' soldiers and his own
    int pvp_wins = 0;
    HeroId best;  ///< his highest hero
    int best_level = 0;
    MapName map = MapName::home;

    /// Who tells it. His city on the map shows only a part of it, and a list what that is about: the rest is
    /// empty there, and nobody knows.
    enum class Source : std::uint8_t { kingdom, city, list };
    Source source = Source::kingdom;

    static constexpr auto keyless = std::tuple{&PublicProfile::source};
    static constexpr Fields fields{field("uid", &PublicProfile::uid, omit_empty),
                                   field("name", &PublicProfile::name),
                                   field("race", &PublicProfile::race),
                                   field("tag", &PublicProfile::tag, omit_empty),
                                   field("al", &PublicProfile::alliance, omit_empty),
                                   field("power", &PublicProfile::power),
                                   field("th", &PublicProfile::town_hall),
                                   field("vip", &PublicProfile::vip),
                                   field("av", &PublicProfile::avatar),
                                   field("fr", &PublicProfile::frame),
                                   field("kp", &PublicProfile::kill_points),
                                   field("kill", &PublicProfile::kills, omit_empty),
                                   field("killed", &PublicProfile::killed),
                                   field("dead", &PublicProfile::dead),
                                   field("pvp", &PublicProfile::pvp_wins),
                                   field("best", &PublicProfile::best),
                                   field("best_lv", &PublicProfile::best_level),
                                   field("map", &PublicProfile::map)};
};

namespace rules {

/// As he is shown now: what he no longer owns gives way to what every ruler of his people has.
RulerLook ruler_prof(const GameState& state);
std::vector<Id> avatars_open(const GameState& state);
std::vector<Id> frames_open(const GameState& state);

bool can_set_avatar(const GameState& state, Id avatar, Id frame);
bool set_avatar(GameState& state, Id avatar, Id frame);

/// Gives the ruler of an offline game a name. Answers why not; "" when done.
std::string rename(GameState& state, std::string_view name);

PublicProfile public_profile(const GameState& state);
/// What a player's city on the map tells of him.
PublicProfile seen_profile(const MapObject& city);

}  // namespace rules
