#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/database.h"
#include "base/json_writer.h"
#include "base/signal.h"

/// A group as clients see it.
struct Group {
    std::string id, name;
    std::string metadata;  ///< the JSON text of `GroupTag`
    int edge_count = 0, max_count = 0;

    static constexpr Fields fields{
        field("id", &Group::id), field("name", &Group::name), field("metadata", &Group::metadata),
        field("edge_count", &Group::edge_count), field("max_count", &Group::max_count)};
};

struct GroupTag {
    std::string tag;
    static constexpr Fields fields{field("tag", &GroupTag::tag)};
};

/// What one is in a group.
enum class Rank { founder, officer, member };

struct Membership {
    Group group;
    int state = 0;  ///< the rank

    static constexpr Fields fields{field("group", &Membership::group), field("state", &Membership::state)};
};

/// The players' alliances. Everybody belongs to one at most. Whatever is refused throws a `Refusal`.
class Groups {
  public:
    explicit Groups(Database& database) : database_(database) {}

    Group found(const std::string& uid, const std::string& name, const std::string& tag);
    void join(const std::string& uid, const std::string& id);
    void leave(const std::string& uid, const std::string& id);

    /// Those with room first, the larger before the smaller. A `name` ending in "%" stands for all that begin
    /// so.
    std::vector<Group> list(const std::string& name, int limit);
    std::optional<Membership> of(const std::string& uid);
    bool has(const std::string& id, const std::string& uid);

    Signal<const std::string& /*uid*/, const std::string& /*group*/> left;

  private:
    Database& database_;
};
