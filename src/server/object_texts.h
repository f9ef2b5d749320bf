#pragma once

#include <unordered_map>

#include "game/fog.h"
#include "kingdom/kingdom.h"
#include "wire/web_socket.h"

/// The objects of a map as clients get them: each is written once for all who see it.
///
/// Everybody sees cities, gates and the like. What else stands in a chunk of the fog is seen by those who
/// have explored it. On the old map, and on that of the war, everybody sees all.
class ObjectTexts {
  public:
    explicit ObjectTexts(const Kingdom& land);

    /// What has changed on the map.
    struct News {
        /// An object, and the chunk in which it is seen.
        struct Update {
            int chunk = 0;
            std::string text;
        };
        bool all = false;  ///< nobody knows: everybody needs the whole map again
        std::string for_all;
        std::vector<Update> explored;
        std::vector<Id> removed;
        // The same as `for_all`, for those who have all news until now.
        std::string added, changed;

        bool empty() const { return !all && for_all.empty() && explored.empty() && removed.empty(); }
    };
    /// Since this was asked last.
    News news();

    /// What a player sees, as the items of a list without its brackets.
    SharedTexts seen(const Fog& fog);
    /// What stands in some chunks, beside what everybody sees.
    SharedTexts in_chunks(std::span<const int> chunks);

  private:
    void follow();
    bool is_for_all(const MapObject& object) const;
    int block_of(Vec2 at) const;
    void add_block(SharedTexts& pieces, int block);
    void add_chunk(SharedTexts& pieces, int chunk);
    void tell_all(News& news, const MapObject& object);
    template <class Belongs>
    SharedText write(const Rect& area, int place, Belongs belongs);
    static void add(SharedTexts& pieces, const SharedText& piece);

    const Kingdom& land_;
    const Fog grid_;  ///< the chunks
    const bool is_hidden_;
    // Places in the list of the map's changes.
    std::uint64_t told_at_ = 0;                 ///< up to which `news` has told
    std::uint64_t written_at_ = 0;              ///< up to which the texts hold
    std::unordered_map<Id, std::string> told_;  ///< what everybody sees, as the news told it last

    // Those of what everybody sees are cut into blocks: when one city changes, the others' texts stay.
    std::unordered_map<int, SharedText> blocks_, chunks_;
    std::unordered_map<Id, int> written_in_;  ///< the block or chunk whose text has an object
};
