#include "net/alliance_groups.h"

#include "base/text.h"
#include "protocol/alliance.h"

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

    // Its founder's client need not be ours.
    std::string shown_name() const { return text::one_line(name, LONGEST_ALLIANCE_NAME); }
    std::string tag() const {
        GroupTag read;
        return json::parse(metadata, read) ? "" : text::one_line(read.tag, LONGEST_ALLIANCE_TAG);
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
        rows.push_back({Id(group.id), group.shown_name(), group.tag(), group.count, group.max});
    co_return rows;
}

Task<ActionResult> AllianceGroups::found(std::string name, std::string tag) {
    const NewGroup call{name, tag};
    // The backend's own functions take their arguments as a text within the text.
    return make({"/v2/rpc/alliance_create", json::text(json::text(call, Form::wire), Form::wire),
                 "Альянс создан",
                 [name, tag](const AllianceGroup& own) { return own.name == name && own.tag == tag; }});
}

Task<ActionResult> AllianceGroups::join(std::string id) {
    return make({"/v2/group/" + http::encode(id) + "/join", "{}", "Вы в альянсе",
                 [id](const AllianceGroup& own) { return own.id == id; }});
}

Task<ActionResult> AllianceGroups::leave() {
    if (own_.empty()) co_return ActionResult::refused();
    auto leaving = make({"/v2/group/" + http::encode(own_.id) + "/leave", "{}", "Вы вышли из альянса",
                         [](const AllianceGroup& own) { return own.empty(); }});
    co_return co_await std::move(leaving);
}

Task<ActionResult> AllianceGroups::make(Change change) {
    auto asked = account_.ask("POST", std::move(change.path), std::move(change.body));
    const BackendAnswer answer = co_await std::move(asked);
    // An answer may be lost, and a refusal may come from a change whose answer was: where the player belongs
    // now tells what has happened.
    auto looking = look_up();
    const bool is_known = co_await std::move(looking);
    bool is_told = false;
    if (is_known) {
        auto telling = tell_();
        is_told = co_await std::move(telling);
    }
    if (!is_told) follow();
    if (answer.ok() || (is_known && change.is_done(own_)))
        co_return ActionResult{true, std::move(change.done), {}};
    co_return ActionResult::refused(answer.error);
}

void AllianceGroups::follow() {
    if (account_.has_backend()) following_ = keep_looking();
}

Task<> AllianceGroups::keep_looking() {
    for (std::size_t tries = 0; account_.has_session(); ++tries) {
        auto looking = look_up();
        if (co_await std::move(looking)) {
            auto telling = tell_();
            if (co_await std::move(telling)) co_return;
        }
        auto pause = wire_.pause(retry_pause(tries));
        co_await std::move(pause);
    }
}

/// False when nobody answers.
Task<bool> AllianceGroups::look_up() {
    const int look = ++looks_;
    auto asked = account_.ask("GET", "/v2/user/" + std::string(account_.uid().text()) + "/group?limit=5");
    const BackendAnswer answer = co_await std::move(asked);
    if (!answer.ok()) co_return false;
    if (look < seen_) co_return true;  // a later look has told more
    seen_ = look;
    own_ = {};
    for (const Membership& membership : answer.read<Memberships>().list)
        if (membership.state < 3)
            own_ = {membership.group.id, membership.group.shown_name(), membership.group.tag(),
                    membership.group.count};
    co_return true;
}

void AllianceGroups::forget() {
    following_.end();
    own_ = {};
    seen_ = ++looks_;
}
