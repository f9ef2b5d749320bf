#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/database.h"
#include "base/json_reader.h"

/// What one call of the kingdom server stores, together or not at all.
struct SaveCall {
    struct Player {
        std::string uid;
        json::Raw state;
        std::optional<std::string> salt;  ///< absent: stays as it was

        static constexpr Fields fields{field("uid", &Player::uid, required),
                                       field("state", &Player::state, required),
                                       field("salt", &Player::salt)};
    };
    struct Part {
        std::string key;
        json::Raw value;

        static constexpr Fields fields{field("key", &Part::key, required),
                                       field("value", &Part::value, required)};
    };
    struct Copy {
        std::string coll, key, uid;
        json::Raw value;

        static constexpr Fields fields{field("coll", &Copy::coll, required),
                                       field("key", &Copy::key, required), field("uid", &Copy::uid),
                                       field("value", &Copy::value, required)};
    };

    std::vector<Player> items;
    std::vector<Part> wparts;
    std::optional<json::Raw> world;
    std::vector<std::string> del;  ///< keys of parts
    std::vector<Copy> backup;

    static constexpr Fields fields{field("items", &SaveCall::items), field("wparts", &SaveCall::wparts),
                                   field("world", &SaveCall::world), field("del", &SaveCall::del),
                                   field("backup", &SaveCall::backup)};
};

/// The kingdom server's players and world.
class Storage {
  public:
    explicit Storage(Database& database) : database_(database) {}

    /// Everything in pages, as JSON text: from the cursor "" to the page whose own cursor is "".
    std::string load(const std::string& cursor);

    /// Answers how many records were written. They are on the disk then.
    int save(const SaveCall& call);

  private:
    Database& database_;
};
