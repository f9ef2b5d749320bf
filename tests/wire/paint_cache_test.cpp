#include "wire/paint_cache.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "base/digest.h"
#include "base/log.h"
#include "certificate.h"
#include "tests/base/deadline.h"
#include "tests/base/temporary_folder.h"
#include "wire/server.h"

namespace {

/// A server with a painted land, and a phone that wants it. Both do what a test asks of them.
class PaintCacheTest : public testing::Test {
  protected:
    PaintCacheTest() {
        logs::set_level(logs::Level::off);
        for (const char* const name : {"overview.ctex", "t_0_0.ctex", "t_1_0.ctex", "occ.bin"})
            land[name] = std::string(20'000, name[2]);
    }
    ~PaintCacheTest() override { logs::set_level(logs::Level::info); }

    std::string manifest(const std::string& geo = "ab") const {
        std::string text = R"({"geo":")" + geo + R"(","files":{)";
        for (const auto& [name, bytes] : land)
            text += (text.ends_with('{') ? "\"" : ",\"") + name + R"(":{"bytes":)" +
                    std::to_string(bytes.size()) + R"(,"md5":")" + digest::hex(digest::md5(bytes)) + "\"}";
        return text + "}}";
    }

    /// The server's answer in good times.
    HttpAnswer answer(const std::string& path) const {
        const std::string name = path.substr(path.rfind('/') + 1);
        if (name == "manifest.json") return {.body = manifest()};
        const auto found = land.find(name);
        return found == land.end() ? HttpAnswer{404} : HttpAnswer{.body = found->second};
    }

    void start(double stall = 60) {
        cache.emplace(PaintCache::Rules{.folder = phone.path + '/',
                                        .pause = 0.01,
                                        .longest_pause = 0.1,
                                        .stall = stall,
                                        .looks_for_room = 0.05,
                                        .free_space = [this](const std::string&) { return free; }});
        open();
    }
    void open() { cache->open("ab", "http://127.0.0.1:" + std::to_string(server.port()) + "/paint/ab"); }

    void want_all() {
        std::vector<std::string> names;
        for (const auto& [name, bytes] : land) names.push_back(name);
        cache->want(names, {});
    }

    /// Runs both until something holds.
    template <class Done>
    bool runs_until(Done done) {
        for (const Deadline end; !done();) {
            if (end.is_over()) return false;
            cache->pass();
            wire.wait(0.001);
        }
        return true;
    }
    void run(double seconds) {
        const Task<> pause = wire.pause(seconds);
        runs_until([&] { return pause.done(); });
    }
    /// Until the phone has asked that often: by then it has met the trouble, and tried again.
    void run_requests(int count) {
        const int before = asked;
        EXPECT_TRUE(runs_until([&] { return asked >= before + count; }));
    }

    /// All that the map can see is what was painted. Answers whether it is all there.
    bool is_whole() {
        bool all = true;
        for (const auto& [name, bytes] : land) {
            const std::string path = cache->path(name);
            if (path.empty())
                all = false;
            else
                EXPECT_EQ(files::read(path), bytes) << name;
        }
        return all;
    }
    void becomes_whole() {
        EXPECT_TRUE(runs_until([this] {
            want_all();
            return is_whole();
        }));
        const PaintCache::Progress progress = cache->progress();
        EXPECT_EQ(progress.have, static_cast<int>(land.size()));
        EXPECT_EQ(progress.have, progress.wanted);
    }

    std::map<std::string, std::string> land;
    const TemporaryFolder phone;
    std::uint64_t free = std::uint64_t{1} << 30;
    int asked = 0;
    /// In bad times: changes an answer.
    std::function<Task<HttpAnswer>(std::string path, HttpAnswer)> trouble;
    Wire wire;
    Server server{wire, {}, [this](HttpRequest request) -> Task<HttpAnswer> {
                      ++asked;
                      HttpAnswer good = answer(request.path);
                      if (!trouble) co_return good;
                      auto bad = trouble(request.path, std::move(good));
                      co_return co_await std::move(bad);
                  }};
    std::optional<PaintCache> cache;
};

using Spoil = std::function<void(HttpAnswer&)>;
struct Trouble {
    const char* name;
    Spoil spoil;
};

TEST_F(PaintCacheTest, takes_any_certificate_only_where_a_developer_says_so) {
    const Certificate own;
    const Server safe(wire, {.certificate = own.certificate, .certificate_key = own.key},
                      [this](HttpRequest request) -> Task<HttpAnswer> { co_return answer(request.path); });
    const std::string url = "https://localhost:" + std::to_string(safe.port()) + "/paint/ab";
    start();
    cache->open("ab", url);
    run(0.2);
    EXPECT_EQ(cache->manifest(), "");
    cache->try_out({.takes_any_certificate = true});
    EXPECT_TRUE(runs_until([this] { return !cache->manifest().empty(); }));
}

}  // namespace

TEST_F(PaintCacheTest, whatever_a_server_does_the_land_becomes_whole_by_itself) {
    const Trouble troubles[] = {
        {"cuts", [](HttpAnswer& answer) { answer.breaks_off = true; }},
        {"swaps", [this](HttpAnswer& answer) { answer.body = land.at("t_1_0.ctex"); }},
        {"lies about lengths", [](HttpAnswer& answer) { answer.body += "more"; }},
        {"sends something else", [](HttpAnswer& answer) { answer.body = "<html>Войдите в сеть</html>"; }},
        {"refuses", [](HttpAnswer& answer) { answer = {500}; }},
        {"has another land", [this](HttpAnswer& answer) { answer.body = manifest("cd"); }},
    };
    for (const auto& [name, spoil] : troubles) {
        SCOPED_TRACE(name);
        for (const bool manifest_too : {true, false}) {
            cache.reset();
            std::filesystem::remove_all(phone.path);
            trouble = [&, &spoil = spoil](std::string path, HttpAnswer answer) -> Task<HttpAnswer> {
                if (manifest_too || !path.ends_with(".json")) spoil(answer);
                co_return answer;
            };
            start();
            want_all();
            run_requests(manifest_too ? 3 : 6);
            EXPECT_FALSE(is_whole());
            trouble = {};
            becomes_whole();
        }
    }
}

TEST_F(PaintCacheTest, does_not_wait_for_a_server_that_has_fallen_silent) {
    Moment never;
    trouble = [&](std::string path, HttpAnswer answer) -> Task<HttpAnswer> {
        if (path.ends_with(".ctex")) co_await never.next();
        co_return answer;
    };
    start(0.2);
    want_all();
    run_requests(6);
    trouble = {};
    becomes_whole();
}

TEST_F(PaintCacheTest, one_slow_line_holds_up_no_other_after_a_failure) {
    Moment never;
    int refused = 0;
    trouble = [&](std::string path, HttpAnswer answer) -> Task<HttpAnswer> {
        if (path.ends_with("t_0_0.ctex")) co_await never.next();
        if (path.ends_with("t_1_0.ctex") && ++refused < 3) co_return HttpAnswer{500};
        co_return answer;
    };
    start(60);
    want_all();
    EXPECT_TRUE(runs_until([this] { return cache->progress().have == static_cast<int>(land.size()) - 1; }));
    EXPECT_EQ(cache->path("t_0_0.ctex"), "");
}

TEST_F(PaintCacheTest, takes_a_land_that_is_painted_anew) {
    start();
    becomes_whole();
    const int before = cache->version();
    land["t_1_0.ctex"] = "newer and shorter";
    land["t_2_0.ctex"] = "one more";
    open();  // the kingdom tells it again
    cache->spoil("t_1_0.ctex");
    becomes_whole();
    EXPECT_GT(cache->version(), before);
}

TEST_F(PaintCacheTest, goes_on_with_what_the_phone_has) {
    start();
    becomes_whole();
    const std::string folder = phone.path + "/ab/";
    for (const bool remembers : {true, false}) {
        cache.reset();
        if (!remembers) files::replace(folder + "lru.json", "[torn");
        // The phone went out while it wrote, and somebody has touched a file since.
        files::replace(folder + "t_5_5.ctex.tmp", "half");
        files::replace(folder + "t_9_9.ctex", "of an older land");
        if (!remembers) files::replace(folder + "t_0_0.ctex", "damaged");
        asked = 0;
        start();
        becomes_whole();
        EXPECT_LE(asked, remembers ? 1 : 2) << "all but what was damaged was there";
        EXPECT_FALSE(files::exists(folder + "t_5_5.ctex.tmp"));
        EXPECT_FALSE(files::exists(folder + "t_9_9.ctex"));
    }
    trouble = [](std::string, HttpAnswer) -> Task<HttpAnswer> { co_return HttpAnswer{500}; };
    cache.reset();
    start();
    becomes_whole();  // without a server, too
}

TEST_F(PaintCacheTest, makes_room_on_a_full_phone_or_says_that_there_is_none) {
    const std::string old_world = phone.path + "/0123/";
    files::make_folders(old_world);
    files::replace(old_world + "t_0_0.ctex", "of a former kingdom");
    free = 0;
    start();
    want_all();
    EXPECT_TRUE(runs_until([this] { return cache->progress().lacks_room; }));
    EXPECT_FALSE(is_whole());
    EXPECT_FALSE(files::exists(old_world));
    free = std::uint64_t{1} << 30;
    becomes_whole();
    EXPECT_FALSE(cache->progress().lacks_room);
}

TEST_F(PaintCacheTest, survives_a_disk_that_refuses_to_write) {
    files::make_folders(phone.path + "/ab/t_0_0.ctex/in_the_way");  // a folder cannot be replaced by a file
    start();
    want_all();
    run(0.3);
    EXPECT_EQ(cache->path("t_0_0.ctex"), "");
    std::filesystem::remove_all(phone.path + "/ab/t_0_0.ctex");
    becomes_whole();
}
