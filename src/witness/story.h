#pragma once

#include <string>
#include <vector>

/// Something that a player was told, or should have been.
struct Told {
    double at = 0;
    std::string text;
    bool may_miss = false;     ///< from the other's story
    bool is_foretold = false;  ///< just after an order of the player
};

/// What a client has told of one kind of news, and what its kingdom has.
struct Story {
    std::vector<Told> client, kingdom;

    /// Takes out what is old enough to be judged. Answers what only one of both has told, or the other more
    /// than `late` seconds away.
    Story take_lone(double now, double late);
};
