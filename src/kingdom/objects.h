#pragma once

#include <array>
#include <map>
#include <memory>
#include <unordered_map>

#include "base/json_reader.h"
#include "kingdom/map_object.h"
#include "kingdom/point_grid.h"

/// All objects of one map, in the order in which they came.
///
/// A pointer to an object holds until that object is removed; loops and lists only until any comes or goes.
/// Whoever keeps something that depends on objects never looks through all of them again: it remembers its
/// place in the list of changes and asks what has changed since.
class MapObjects {
    struct Entry : MapObject {
        std::uint64_t order = 0;  ///< grows along the list
    };
    using List = std::vector<std::unique_ptr<Entry>>;

  public:
    MapObjects() = default;
    MapObjects(const MapObjects&) = delete;
    MapObjects& operator=(const MapObjects&) = delete;

    class Iterator {
      public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = MapObject;
        using difference_type = std::ptrdiff_t;
        using pointer = const MapObject*;
        using reference = const MapObject&;

        Iterator() = default;
        explicit Iterator(List::const_iterator at) : at_(at) {}
        const MapObject& operator*() const { return **at_; }
        const MapObject* operator->() const { return at_->get(); }
        Iterator& operator++() { return ++at_, *this; }
        Iterator operator++(int) { return Iterator(at_++); }
        bool operator==(const Iterator&) const = default;

      private:
        List::const_iterator at_;
    };
    Iterator begin() const { return Iterator(list_.begin()); }
    Iterator end() const { return Iterator(list_.end()); }
    std::size_t size() const { return list_.size(); }
    bool empty() const { return list_.empty(); }

    /// The object of that id, or null.
    const MapObject* find(Id id) const;

    /// Those of the ids that stand on the map, each once, in the order of the list.
    std::vector<const MapObject*> those(std::span<const Id> ids) const;

    /// All of one kind.
    const std::vector<const MapObject*>& of(ObjectKind kind) const;
    /// Calls `look(object)` for all whose cell lies in the area, its edges included, in no fixed order. A
    /// `look` that answers true ends the visit, which then answers true as well.
    template <class Look>
    bool visit(const Rect& area, Look look) const {
        return places_.visit(area, [&](const Entry* entry) { return look(as_object(*entry)); });
    }
    /// The same for all whose cell is at most `reach` away from the line a-b.
    template <class Look>
    bool visit(Vec2 a, Vec2 b, double reach, Look look) const {
        return places_.visit(a, b, reach, [&](const Entry* entry) { return look(as_object(*entry)); });
    }

    /// All whose cell lies in the area, its edges included, in the order of the list.
    std::vector<const MapObject*> in(const Rect& area) const;
    /// All whose cell is at most that far away.
    std::vector<const MapObject*> near(Vec2 point, double distance) const;

    /// Adds an object, or gives the one with its id a new state.
    void put(MapObject object);
    bool remove(Id id);
    void clear();

    /// Calls `edit(object)`, which may change all but `id` and `kind`, and leaves the list alone. False when
    /// there is no such object.
    template <class Edit>
    bool change(Id id, Edit edit) {
        Entry* const entry = entry_of(id);
        if (!entry) return false;
        const Standing before = standing_of(*entry);
        edit(static_cast<MapObject&>(*entry));
        finish_change(*entry, before);
        return true;
    }

    struct Changes {
        bool all = false;     ///< the list does not reach back so far: look at every object
        std::vector<Id> ids;  ///< otherwise those that came, changed or went, each once
    };
    /// What has happened since `place`, which moves on to now. Readers begin at 0.
    Changes changes_since(std::uint64_t& place) const;

    /// Grows whenever an object newly blocks or frees some ground.
    std::uint64_t obstacles_version() const { return obstacles_version_; }

    /// The first second after `now` at which time alone changes an object (see `MapObject::due_at`), or
    /// `NEVER`.
    std::int64_t next_due(std::int64_t now) const;
    /// The objects that time changes after `from`, up to and including `to`. Each is told once: who has to
    /// leave one as it is, such as an old camp that a march still heads for, remembers it.
    std::vector<Id> due(std::int64_t from, std::int64_t to) const;

    void write_json(json::Writer& out) const;
    bool read_json(json::Reader& in);

  private:
    /// What the indexes know of an object.
    struct Standing {
        Vec2 at;
        std::int64_t due = 0, blocks_from = 0;
    };
    static Standing standing_of(const MapObject& object);
    static const MapObject& as_object(const Entry& entry) { return entry; }

    Entry* entry_of(Id id) const;
    static std::vector<const MapObject*> in_order(std::vector<const Entry*> found);
    void add(MapObject object);
    void finish_change(Entry& entry, const Standing& before);
    void note(Id id);

    List list_;
    std::unordered_map<Id, Entry*> by_id_;
    std::array<std::vector<const MapObject*>, names_of<ObjectKind>.size()> by_kind_;
    PointGrid<const Entry*> places_;
    std::map<std::pair<std::int64_t, std::uint64_t>, Id> due_;  ///< by second and order in the list

    std::vector<Id> changes_;
    std::uint64_t first_change_ = 1;  ///< place of the first entry of `changes_`
    std::uint64_t next_order_ = 0;
    std::uint64_t obstacles_version_ = 0;
};
