#pragma once

#include <string>
#include <vector>

#include "backend/groups.h"
#include "base/json_reader.h"

// What requests carry.

struct Credentials {
    std::string email, password;
    static constexpr Fields fields{field("email", &Credentials::email, required),
                                   field("password", &Credentials::password, required)};
};
struct RefreshToken {
    std::string token;
    static constexpr Fields fields{field("token", &RefreshToken::token, required)};
};
struct DisplayName {
    std::string display_name;
    static constexpr Fields fields{field("display_name", &DisplayName::display_name, required)};
};
struct PasswordChange {
    std::string before, after;
    static constexpr Fields fields{field("old", &PasswordChange::before, required),
                                   field("new", &PasswordChange::after, required)};
};
struct NewGroup {
    std::string name, tag;
    static constexpr Fields fields{field("name", &NewGroup::name, required),
                                   field("tag", &NewGroup::tag, required)};
};
struct LoadCall {
    std::string cursor;
    static constexpr Fields fields{field("cursor", &LoadCall::cursor)};
};
struct NotifyCall {
    std::string uid, subject;
    json::Raw content;
    int code = 0;
    static constexpr Fields fields{field("uid", &NotifyCall::uid, required),
                                   field("subject", &NotifyCall::subject, required),
                                   field("content", &NotifyCall::content), field("code", &NotifyCall::code)};
};
struct MemberCall {
    std::string uid, gid;
    static constexpr Fields fields{field("uid", &MemberCall::uid, required),
                                   field("gid", &MemberCall::gid, required)};
};
struct RenameCall {
    std::string uid, name;
    static constexpr Fields fields{field("uid", &RenameCall::uid, required),
                                   field("name", &RenameCall::name, required)};
};

// What answers carry.

struct Message {
    std::string message;
    static constexpr Fields fields{field("message", &Message::message)};
};
struct GroupList {
    std::vector<Group> groups;
    static constexpr Fields fields{field("groups", &GroupList::groups)};
};
struct UserGroupList {
    std::vector<Membership> user_groups;
    static constexpr Fields fields{field("user_groups", &UserGroupList::user_groups)};
};
struct MessageList {
    std::vector<json::Raw> messages;
    static constexpr Fields fields{field("messages", &MessageList::messages)};
};
/// The storage's answer, where more than "ok" is to be said.
struct Done {
    bool ok = true;
    std::string err;
    std::size_t bytes = 0;  ///< of the refused request
    int n = 0;              ///< records written
    std::string tag, name;
    static constexpr Fields fields{field("ok", &Done::ok),
                                   field("err", &Done::err, omit_empty),
                                   field("bytes", &Done::bytes, omit_empty),
                                   field("n", &Done::n, omit_empty),
                                   field("tag", &Done::tag, omit_empty),
                                   field("name", &Done::name, omit_empty)};
};
