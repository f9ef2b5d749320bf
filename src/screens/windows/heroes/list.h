#pragma once

#include <optional>

#include "content/ids.h"
#include "game/heroes/summon_record.h"
#include "game/progress/ruler.h"
#include "screens/shell/window_layer.h"

/// The parts of the shop.
enum class ShopTab : std::uint8_t { shop, vip, packs };

void heroes_window(Body& body, HeroId asked);
void summon_window(Body& body, std::optional<Chest> asked);
void items_window(Body& body);
void shop_window(Body& body, ShopTab asked);
void profile_window(Body& body, const std::optional<PublicProfile>& ruler);
void avatar_window(Body& body);
void rename_window(Body& body);

namespace window {

/// With one hero chosen; an empty id leaves the choice as it was.
inline constexpr WindowKind heroes{"heroes", &heroes_window};
/// Without a chest, what was shown last.
inline constexpr WindowKind summon{"summon", &summon_window};
inline constexpr WindowKind items{"items", &items_window};
inline constexpr WindowKind shop{"shop", &shop_window};

/// A ruler; nothing stands for the player himself.
inline constexpr WindowKind profile{"profile", &profile_window};
inline constexpr WindowKind avatar{"avatar", &avatar_window};
inline constexpr WindowKind rename{"rename", &rename_window};

}  // namespace window
