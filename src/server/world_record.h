#pragma once

#include "server/realm.h"

/// What is stored of a kingdom beside its parts. It says which parts count.
struct WorldCore : RealmRecord {
    int format = 2;
    std::int64_t next_id = 1;
    std::int64_t generation = 0;
    std::vector<std::string> parts;
    std::int64_t now = 0;  ///< the second that was played last

    static constexpr Fields fields{field("fmt", &WorldCore::format),
                                   field("seed", &WorldCore::seed),
                                   field("next_id", &WorldCore::next_id),
                                   field("gen", &WorldCore::generation),
                                   field("parts", &WorldCore::parts),
                                   field("min_client", &WorldCore::min_client),
                                   field("map_v", &WorldCore::map_v),
                                   field("created", &WorldCore::created, omit_empty),
                                   field("migrated_at", &WorldCore::migrated_at, omit_empty),
                                   field("size", &WorldCore::size, omit_empty),
                                   field("now", &WorldCore::now, omit_empty)};
};

/// The objects of a map as they are stored. Few of them change between two saves: the others' texts are kept.
class StoredObjects {
  public:
    json::Raw text(const MapObjects& objects);

  private:
    std::uint64_t place_ = 0;  ///< in the list of the map's changes
    std::unordered_map<Id, std::string> texts_;
};

/// The rest of a kingdom but for its players, as texts by their keys.
OrderedMap<std::string, json::Raw> world_texts(const Realm& realm, StoredObjects& objects);
OrderedMap<std::string, json::Raw> world_texts(const Realm& realm);
/// Gives a kingdom what was stored of it. Answers the fault when it can't be read.
std::optional<json::Fault> read_world(Realm& realm, std::string_view text);
