#pragma once

#include "content/ids.h"
#include "content/kinds.h"

/// What happened, told to the player.
struct Report {
    Id id;  ///< "r" and a number
    Id kind;
    Id side;
    std::string title;
    std::int64_t t = 0;
    bool read = false;
    bool win = false;
    std::int64_t hold_until = 0;  ///< the player does not see it before

    // What became of the player's losses.
    std::optional<LossKind> loss_kind;
    Army light;      ///< back in the ranks at once
    Army dead_rule;  ///< died by the rule for this kind of fight

    static constexpr Fields fields{field("id", &Report::id, required),
                                   field("kind", &Report::kind),
                                   field("side", &Report::side),
                                   field("title", &Report::title),
                                   field("t", &Report::t),
                                   field("read", &Report::read),
                                   field("win", &Report::win),
                                   field("hold_until", &Report::hold_until, omit_empty),
                                   field("loss_kind", &Report::loss_kind),
                                   field("light", &Report::light, omit_empty),
                                   field("dead_rule", &Report::dead_rule, omit_empty)};
};
