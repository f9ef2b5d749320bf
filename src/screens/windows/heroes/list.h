#pragma once

#include <optional>

#include "content/ids.h"
#include "game/heroes/summon_record.h"
#include "game/progress/ruler.h"
#include "screens/shell/window_layer.h"

/// The parts of the shop.
enum class ShopTab : std::uint8_t { shop, vip, packs };

namespace window {

/// With one hero chosen; an empty id leaves the choice as it was.
inline constexpr WindowKind<HeroId> heroes{"heroes"};
/// Without a chest, what was shown last.
inline constexpr WindowKind<std::optional<Chest>> summon{"summon"};
inline constexpr WindowKind<> items{"items"};
inline constexpr WindowKind<ShopTab> shop{"shop"};

/// A ruler; nothing stands for the player himself.
inline constexpr WindowKind<std::optional<PublicProfile>> profile{"profile"};
inline constexpr WindowKind<> avatar{"avatar"};
inline constexpr WindowKind<> rename{"rename"};

}  // namespace window
