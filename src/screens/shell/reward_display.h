#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/ids.h"
#include "engine/containers.h"
#include "engine/texture.h"

struct GameState;
struct QuestTask;
class Reward;

/// One thing of a reward, as it is shown.
struct ShownReward {
    Texture icon;
    std::string text;    ///< a short caption
    std::string kind;    ///< what it is: "Медали героя"
    std::string amount;  ///< as a big number
};

/// In the order of the reward. What has no picture is left out. `rules::reward_text` says it in words.
std::vector<ShownReward> reward_parts(const GameState& game, const Reward& reward);
/// Shards of a hero, which come instead of a hero that the player has.
ShownReward shown_shards(HeroId hero, int count);

namespace UI {

/// A row of the parts, which wraps. What the player has taken already is faded.
std::unique_ptr<Flow> reward_icons(const GameState& game, const Reward& reward, bool faded = false,
                                   double size = 52);
Texture quest_icon(const GameState& game, const QuestTask& task);

}  // namespace UI
