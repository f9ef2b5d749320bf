#include "backend/groups.h"

#include <algorithm>

#include "backend/refusal.h"
#include "backend/unique_id.h"
#include "base/json_writer.h"
#include "base/text.h"

namespace {

constexpr int MAX_MEMBERS = 50;

bool is_letter_or_digit(char32_t c) { return (c >= U'0' && c <= U'9') || text::lower(c) != text::upper(c); }

void check_name(const std::string& name) {
    const std::u32string letters = text::decode(name);
    const bool fits = std::all_of(letters.begin(), letters.end(),
                                  [](char32_t c) { return is_letter_or_digit(c) || c == U' ' || c == U'-'; });
    if (!fits || letters.size() < 3 || letters.size() > 24 || name != text::trim(name))
        throw Refusal(400, "Название альянса: 3–24 знака — буквы, цифры, пробел и «-»");
}

void check_tag(const std::string& tag) {
    const std::u32string letters = text::decode(tag);
    if (letters.size() < 2 || letters.size() > 4 ||
        !std::all_of(letters.begin(), letters.end(), is_letter_or_digit))
        throw Refusal(400, "Тег альянса: от 2 до 4 букв или цифр");
}

/// From columns id, name, tag, members.
Group group_of(const Rows& row) {
    return {row.text(0), row.text(1), json::text(GroupTag{row.text(2)}), static_cast<int>(row.whole(3)),
            MAX_MEMBERS};
}

/// The end of all texts that begin with this one.
std::string end_of(const std::string& beginning) { return beginning + "\xF4\x8F\xBF\xBF"; }

}  // namespace

Group Groups::found(const std::string& uid, const std::string& name, const std::string& tag) {
    check_name(name);
    check_tag(tag);
    if (of(uid)) throw Refusal(400, "Вы уже в альянсе");
    const std::string search = text::lower(name), tag_search = text::lower(tag);
    if (database_.ask("SELECT 1 FROM groups WHERE search = ? OR tag_search = ?", search, tag_search).next())
        throw Refusal(409, "Альянс с таким названием или тегом уже есть");

    const std::string id = unique_id();
    Transaction change(database_);
    database_.change(
        "INSERT INTO groups(id, name, search, tag, tag_search, members) VALUES(?, ?, ?, ?, ?, 1)", id, name,
        search, tag, tag_search);
    database_.change(R"(INSERT INTO members(account, "group", state) VALUES(?, ?, ?))", uid, id,
                     static_cast<int>(Rank::founder));
    change.commit();
    return of(uid)->group;
}

void Groups::join(const std::string& uid, const std::string& id) {
    if (has(id, uid)) return;
    if (of(uid)) throw Refusal(400, "Сначала выйдите из своего альянса");
    Transaction change(database_);
    if (!database_.change("UPDATE groups SET members = members + 1 WHERE id = ? AND members < ?", id,
                          MAX_MEMBERS)) {
        const bool exists = database_.ask("SELECT 1 FROM groups WHERE id = ?", id).next();
        throw exists ? Refusal(400, "В альянсе нет мест") : Refusal(404, "Такого альянса нет");
    }
    database_.change(R"(INSERT INTO members(account, "group", state) VALUES(?, ?, ?))", uid, id,
                     static_cast<int>(Rank::member));
    change.commit();
}

void Groups::leave(const std::string& uid, const std::string& id) {
    if (!has(id, uid)) throw Refusal(400, "Вы не в этом альянсе");
    Transaction change(database_);
    database_.change("DELETE FROM members WHERE account = ?", uid);
    database_.change("UPDATE groups SET members = members - 1 WHERE id = ?", id);
    database_.change("DELETE FROM groups WHERE id = ? AND members = 0", id);
    // Whoever has been in it longest leads it when its founder goes.
    database_.change(
        R"(UPDATE members SET state = 0 WHERE number = (SELECT min(number) FROM members WHERE "group" = ?1)
           AND NOT EXISTS (SELECT 1 FROM members WHERE "group" = ?1 AND state = 0))",
        id);
    change.commit();
    left(uid, id);
}

std::vector<Group> Groups::list(const std::string& name, int limit) {
    std::string from = text::lower(name), to = from;
    if (from.ends_with('%')) {
        from.pop_back();
        to = end_of(from);
    } else if (name.empty()) {
        to = end_of("");
    }
    std::vector<Group> groups;
    Rows found = database_.ask(
        "SELECT id, name, tag, members FROM groups WHERE search BETWEEN ? AND ? "
        "ORDER BY members >= ?, members DESC, search LIMIT ?",
        from, to, MAX_MEMBERS, limit);
    while (found.next()) groups.push_back(group_of(found));
    return groups;
}

std::optional<Membership> Groups::of(const std::string& uid) {
    Rows found = database_.ask(
        R"(SELECT id, name, tag, groups.members, state FROM members JOIN groups ON id = "group"
           WHERE account = ?)",
        uid);
    if (!found.next()) return {};
    return Membership{group_of(found), static_cast<int>(found.whole(4))};
}

bool Groups::has(const std::string& id, const std::string& uid) {
    return database_.ask(R"(SELECT 1 FROM members WHERE account = ? AND "group" = ?)", uid, id).next();
}
