#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/march/report.h"
#include "game/state.h"

/// The size of a stored player in bytes. Who exceeds it loses the replays of his older fights.
inline constexpr std::size_t RECORD_LIMIT = 200'000;

/// A player as he is stored, at one moment. His reports are most of it, and change seldom: their texts are
/// shared with him, not copied.
struct PlayerRecord {
    using Reports = std::vector<std::shared_ptr<const Report::Text>>;

    Id uid;
    std::string state;  ///< without reports
    Reports reports;    ///< the newest first
    std::string salt;

    /// From now on the player keeps all of his reports as text.
    static PlayerRecord of(GameState& player, const std::string& salt);

    std::size_t size() const;

    /// The player as one entry of a call that stores players.
    std::string item() const;
    /// The same as a part of the world, where the reports that `stored` already has are only named.
    std::string part(const Reports& stored) const;

    /// Leaves out replays, and even old reports, until the record is small enough to be stored.
    void slim();
};

/// What a player's record tells without being read as a whole.
struct RecordGlimpse {
    std::int64_t last_seen = -1;  ///< when it was written, in seconds of the kingdom; -1: there is none
    std::vector<json::Raw> reports;

    static constexpr Fields fields{field("last_seen", &RecordGlimpse::last_seen),
                                   field("reports", &RecordGlimpse::reports)};
};
RecordGlimpse glimpse_of(std::string_view record);

/// A player among the parts of the world.
struct PlayerPart {
    json::Raw state;  ///< without reports
    /// The ids of those that stand in his own record; others packed, as size and Base64. Older parts have
    /// whole ones.
    std::vector<json::Raw> reports;
    std::string salt;

    static constexpr Fields fields{field("state", &PlayerPart::state, required),
                                   field("reports", &PlayerPart::reports), field("salt", &PlayerPart::salt)};

    /// The state with all reports.
    std::string whole(const RecordGlimpse& own) const;
};
