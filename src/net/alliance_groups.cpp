#include "net/alliance_groups.h"

namespace {

struct NewGroup {
    std::string name, tag;
    static constexpr Fields fields{field("name", &NewGroup::name), field("tag", &NewGroup::tag)};
};
struct GroupTag {
    std::string tag;
    static constexpr Fields fields{field("tag", &GroupTag::tag)};
};
struct BackendGroup {
    std::string id, name, metadata;
    int count = 1, max = 50;
    static constexpr Fields fields{field("id", &BackendGroup::id), field("name", &BackendGroup::name),
                                   field("metadata", &BackendGroup::metadata),
                                   field("edge_count", &BackendGroup::count),
                                   field("max_count", &BackendGroup::max)};

    std::string tag() const {
        GroupTag read;
        return json::parse(metadata, read) ? "" : read.tag;
    }
};
struct GroupList {
    std::vector<BackendGroup> groups;
    static constexpr Fields fields{field("groups", &GroupList::groups)};
};
struct Membership {
    BackendGroup group;
    int state = 3;  ///< from 3 on he has only asked to join
    static constexpr Fields fields{field("group", &Membership::group), field("state", &Membership::state)};
};
struct Memberships {
    std::vector<Membership> list;
    static constexpr Fields fields{field("user_groups", &Memberships::list)};
};

}  // namespace

Task<std::optional<std::vector<AllianceRow>>> AllianceGroups::list(std::string name) {
    std::string path = "/v2/group?limit=30";
    if (!name.empty()) path += "&name=" + http::encode(name + "%");
    auto asked = account_.ask("GET", std::move(path));
    const BackendAnswer answer = co_await std::move(asked);
    if (!answer.ok()) co_return std::nullopt;
    std::vector<AllianceRow> rows;
    for (const BackendGroup& group : answer.read<GroupList>().groups)
        rows.push_back({Id(group.id), group.name, group.tag(), group.count, group.max});
    co_return rows;
}

Task<std::string> AllianceGroups::found(std::string name, std::string tag) {
    const NewGroup call{std::move(name), std::move(tag)};
    // The backend's own functions take their arguments as a text within the text.
    return change("/v2/rpc/alliance_create", json::text(json::text(call, Form::wire), Form::wire));
}

Task<std::string> AllianceGroups::join(std::string id) {
    return change("/v2/group/" + http::encode(id) + "/join", "{}");
}

Task<std::string> AllianceGroups::leave() {
    return change("/v2/group/" + http::encode(own_.id) + "/leave", "{}");
}

Task<std::string> AllianceGroups::change(std::string path, std::string body) {
    auto asked = account_.ask("POST", std::move(path), std::move(body));
    const BackendAnswer answer = co_await std::move(asked);
    co_return answer.ok() ? "" : backend_client::clean_error(answer.error);
}

Task<bool> AllianceGroups::look_up() {
    const int look = ++looks_;
    auto asked = account_.ask("GET", "/v2/user/" + std::string(account_.uid().text()) + "/group?limit=5");
    const BackendAnswer answer = co_await std::move(asked);
    if (!answer.ok() || look != looks_) co_return false;
    own_ = {};
    for (const Membership& membership : answer.read<Memberships>().list)
        if (membership.state < 3)
            own_ = {membership.group.id, membership.group.name, membership.group.tag(),
                    membership.group.count};
    co_return true;
}

void AllianceGroups::forget() {
    own_ = {};
    ++looks_;
}
