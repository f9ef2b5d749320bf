#pragma once

#include "content/table.h"
#include "game/state.h"

/// Where goods come from.
enum class Origin : std::uint8_t { production, armies, friends, tasks, events, pass, chests, shop, other };
template <>
inline constexpr auto names_of<Origin> =
    std::array{"производство", "походы",          "друзья",          "задания", "события и призы",
               "пропуск",      "сундуки альянса", "магазин альянса", "прочее"};

/// Keeps account of what the members of alliances get, and from where.
class GoodsBook {
  public:
    /// To be called after every change of the player.
    void follow(const GameState& player, Origin origin);
    /// "производство 60%, походы 25%, …"
    std::string shares() const;

  private:
    OrderedMap<Id, double> stocks_;
    ByKind<Origin, double> got_;
};
