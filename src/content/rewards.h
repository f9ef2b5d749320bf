#pragma once

#include "base/json_reader.h"
#include "content/ids.h"
#include "content/kinds.h"

/// What a reward can hold. The resources stand first, in their own order.
enum class RewardKind : std::uint8_t {
    food,
    wood,
    stone,
    gold,
    mana,
    speedup_5,
    speedup_15,
    speedup_60,
    medal,
    gems,
    exp_coins,
    key_silver,
    key_gold,
    token_epic,
    token_legendary,
    skill_scroll,
    skill_book,
    second_queue,
    hero_any,
    hero,
    artifact,
    skill_card,
    frame,
    skin,
    troops,
};
template <>
inline constexpr auto names_of<RewardKind> =
    std::array{"food",         "wood",       "stone",        "gold",       "mana",
               "speedup_5",    "speedup_15", "speedup_60",   "medal",      "gems",
               "exp_coins",    "key_silver", "key_gold",     "token_epic", "token_legendary",
               "skill_scroll", "skill_book", "second_queue", "hero_any",   "hero",
               "artifact",     "skill_card", "frame",        "skin",       "troops"};

constexpr std::optional<Resource> resource_of(RewardKind kind) {
    if (kind > RewardKind::mana) return std::nullopt;
    return static_cast<Resource>(kind);
}
constexpr std::optional<Speedup> speedup_of(RewardKind kind) {
    if (kind < RewardKind::speedup_5 || kind > RewardKind::speedup_60) return std::nullopt;
    return static_cast<Speedup>(static_cast<int>(kind) - static_cast<int>(RewardKind::speedup_5));
}

/// One part of a reward: an amount, a thing with an id, or troops.
struct RewardPart {
    RewardPart(RewardKind kind, double amount) : kind(kind), amount(amount) {}
    RewardPart(RewardKind kind, Id id) : kind(kind), id(id) {}
    RewardPart(Army troops) : kind(RewardKind::troops), troops(std::move(troops)) {}

    RewardKind kind;
    double amount = 0;  ///< for a hero without an id: the place in the list of the player's race, from 0
    Id id;
    Army troops;

    friend bool operator==(const RewardPart&, const RewardPart&) = default;
};

/// What a player gets, in the order in which it is given and shown.
class Reward {
  public:
    Reward() = default;
    Reward(std::initializer_list<RewardPart> parts) : parts_(parts) {}

    auto begin() const { return parts_.begin(); }
    auto end() const { return parts_.end(); }
    bool empty() const { return parts_.empty(); }
    std::size_t size() const { return parts_.size(); }

    /// The part of that kind, or null.
    const RewardPart* find(RewardKind kind) const;
    /// More of a kind that is there already joins it.
    void add(RewardKind kind, double amount);
    void add(RewardPart part) { parts_.push_back(std::move(part)); }

    bool read_json(json::Reader& in);
    bool read_part(json::Reader& in, std::string_view key);
    void write_json(json::Writer& out) const;

    friend bool operator==(const Reward&, const Reward&) = default;

  private:
    std::vector<RewardPart> parts_;
};
