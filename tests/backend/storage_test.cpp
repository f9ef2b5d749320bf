#include "backend/storage.h"

#include <gtest/gtest.h>

#include "stand.h"

namespace {

struct Player {
    std::string uid;
    json::Raw state;
    std::string salt;
    static constexpr Fields fields{field("uid", &Player::uid), field("state", &Player::state),
                                   field("salt", &Player::salt)};
};

struct Page {
    std::vector<Player> items;
    json::Raw world;
    OrderedMap<std::string, json::Raw> wparts;
    std::string cursor;
    static constexpr Fields fields{field("items", &Page::items), field("world", &Page::world, keep),
                                   field("wparts", &Page::wparts), field("cursor", &Page::cursor)};
};

/// Everything that is kept, from all pages.
Page load(Stand& stand, int& pages) {
    Page all;
    pages = 0;
    do {
        const HttpResult answer = stand.rpc("ks_load", R"({"cursor":")" + all.cursor + R"("})");
        EXPECT_EQ(answer.status, 200);
        auto page = parsed<Page>(answer.body);
        for (Player& player : page.items) all.items.push_back(std::move(player));
        for (const auto& [key, part] : page.wparts) all.wparts[key] = part;
        if (page.world.text != "null") all.world = page.world;
        all.cursor = page.cursor;
        ++pages;
    } while (!all.cursor.empty() && pages < 100);
    return all;
}

bool saves(Stand& stand, const std::string& call) {
    const HttpResult answer = stand.rpc("ks_save", call);
    return answer.status == 200 && answer.body.starts_with(R"({"ok":true)");
}

}  // namespace

TEST(Storage, gives_back_what_it_was_given) {
    Stand stand;
    EXPECT_TRUE(saves(stand, R"({"items":[{"uid":"b","state":{"n":1.50,"s":"я\n"},"salt":"s1"},)"
                             R"({"uid":"a","state":{}}]})"));
    EXPECT_TRUE(saves(stand, R"({"items":[{"uid":"b","state":{"n":2}}]})"));
    EXPECT_TRUE(saves(stand, R"({"wparts":[{"key":"world_a0","value":[1]}]})"));
    EXPECT_TRUE(saves(stand, R"({"wparts":[{"key":"world_b0","value":[2]}]})"));
    EXPECT_TRUE(saves(stand, R"({"world":{"gen":2},"del":["world_a0","never was"]})"));

    int pages = 0;
    const Page all = load(stand, pages);
    ASSERT_EQ(all.items.size(), 2u);
    EXPECT_EQ(json::text(all.items[0]), R"({"uid":"b","state":{"n":2},"salt":"s1"})")
        << "a salt that isn't sent stays";
    EXPECT_EQ(json::text(all.items[1]), R"({"uid":"a","state":{},"salt":""})");
    EXPECT_EQ(all.world.text, R"({"gen":2})");
    ASSERT_EQ(all.wparts.size(), 1u);
    EXPECT_EQ(all.wparts.begin()->first, "world_b0");

    const HttpResult copied = stand.rpc(
        "ks_save",
        R"({"backup":[{"coll":"bk","key":"k","value":1},{"coll":"bk","key":"k","uid":"a","value":2}]})");
    EXPECT_EQ(copied.body, R"({"ok":true,"n":2})");
}

TEST(Storage, loads_much_in_pages) {
    Stand stand;
    const std::string long_text(150'000, 'x');
    for (int i = 0; i < 40; ++i) {
        const std::string name = std::to_string(i);
        ASSERT_TRUE(saves(stand, R"({"items":[{"uid":")" + name + R"(","state":")" + long_text + R"("}]})"));
        ASSERT_TRUE(
            saves(stand, R"({"wparts":[{"key":"w)" + name + R"(","value":")" + long_text + R"("}]})"));
    }
    ASSERT_TRUE(saves(stand, R"({"world":{}})"));
    int pages = 0;
    const Page all = load(stand, pages);
    EXPECT_GT(pages, 4);
    ASSERT_EQ(all.items.size(), 40u);
    for (int i = 0; i < 40; ++i) EXPECT_EQ(all.items[static_cast<std::size_t>(i)].uid, std::to_string(i));
    EXPECT_EQ(all.wparts.size(), 40u);
    EXPECT_EQ(all.world.text, "{}");
}

TEST(Storage, refuses_a_call_as_a_whole) {
    Stand stand;
    for (const char* const call : {R"({"items":[{"uid":"a","state":{}},{"uid":"b"}]})",
                                   R"({"items":[{"uid":"a","state":{}}],"wparts":[{"key":"","value":1}]})",
                                   R"({"items":[{"uid":"a","state":{})"}) {
        const HttpResult answer = stand.rpc("ks_save", call);
        EXPECT_EQ(answer.status, 200);
        EXPECT_TRUE(answer.body.starts_with(R"({"ok":false,"err":")")) << answer.body;
        EXPECT_NE(answer.body.find(R"("bytes":)" + std::to_string(std::string(call).size())),
                  std::string::npos);
    }
    int pages = 0;
    EXPECT_TRUE(load(stand, pages).items.empty());

    const std::string body = R"({"items":[{"uid":"a","state":{}}]})";
    const Stand::Player player = stand.sign_up("hero");
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/ks_save?http_key=guessed&unwrap", body, player.token).status, 401);
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/ks_load?unwrap", "{}").status, 401);
    EXPECT_TRUE(load(stand, pages).items.empty());
}

TEST(Storage, is_safe_also_after_what_may_wait) {
    const TemporaryFolder folder;
    Database database(folder.path + "/db");
    database.change("INSERT INTO lines(channel, message) VALUES('a', '1')");
    Storage(database).save({.items = {{.uid = "a", .state = {"1"}, .salt = {}}}});
    constexpr int FULL = 2;
    Rows safety = database.ask("PRAGMA synchronous");
    ASSERT_TRUE(safety.next());
    EXPECT_EQ(safety.whole(0), FULL);
}

TEST(Storage, refuses_a_file_of_a_newer_version) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/db";
    Database(path).change("PRAGMA user_version = 1000");
    EXPECT_THROW(Database{path}, std::runtime_error);
}

TEST(Storage, can_be_backed_up_while_it_is_used) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/db", copy = folder.path + "/copy";
    Database database(path);
    const auto add = [&](const char* uid) {
        database.change("INSERT INTO players(uid, state) VALUES(?, '1')", std::string_view(uid));
    };
    add("a");
    EXPECT_THROW(Database{path}, std::runtime_error) << "two backends would overwrite each other's changes";

    Transaction under_way(database);
    add("b");
    sqlite3* reader = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &reader), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(reader, ("VACUUM INTO '" + copy + "'").c_str(), nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(reader);
    add("c");
    under_way.commit();

    Database restored(copy);
    Rows kept = restored.ask("SELECT uid FROM players");
    ASSERT_TRUE(kept.next());
    EXPECT_EQ(kept.text(0), "a");
    EXPECT_FALSE(kept.next()) << "half of what was under way";
}

TEST(Storage, fails_when_told_to) {
    Stand stand({.troubles = true});
    const std::string call = R"({"items":[{"uid":"a","state":1}]})";
    EXPECT_EQ(stand.rpc("trouble", R"({"operation":"ks_save","kind":"fail","skip":1})").status, 200);
    EXPECT_TRUE(saves(stand, call));
    EXPECT_EQ(stand.rpc("ks_save", R"({"items":[{"uid":"b","state":1}]})").status, 503);
    EXPECT_TRUE(saves(stand, call));

    stand.rpc("trouble", R"({"operation":"ks_save","kind":"breaks"})");
    EXPECT_EQ(stand.rpc("ks_save", R"({"items":[{"uid":"c","state":1}]})").status, 0);
    stand.rpc("trouble", R"({"operation":"ks_save","kind":"late","seconds":0.1})");
    const double before = clocks::steady();
    EXPECT_TRUE(saves(stand, call));
    EXPECT_GE(clocks::steady() - before, 0.1);

    int pages = 0;
    const Page all = load(stand, pages);
    ASSERT_EQ(all.items.size(), 2u);
    EXPECT_EQ(all.items[1].uid, "c") << "carried out, although its answer broke off";

    Stand sound;
    EXPECT_NE(sound.rpc("trouble", R"({"operation":"ks_save","kind":"fail"})").body.find("false"),
              std::string::npos);
}
