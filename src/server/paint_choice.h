#pragma once

#include "kingdom/kingdom.h"
#include "protocol/messages.h"

struct PaintRules {
    std::string url;     ///< where clients find the painted lands; empty: nowhere
    std::string folder;  ///< the same on this machine, to see what there is; may be empty
};

/// Finds the painted land that fits a kingdom, each in a folder named after its geography.
class PaintChoice {
  public:
    explicit PaintChoice(PaintRules rules) : rules_(std::move(rules)) {}

    /// Where clients find it; nothing when there is none.
    std::optional<WorldMessage::Paint> of(const Kingdom& land, std::int64_t now);

  private:
    std::string pick(const Kingdom& land) const;

    PaintRules rules_;
    std::optional<WorldMessage::Paint> chosen_;
    std::int64_t again_at_ = 0;  ///< when to look again for what was missing
};
