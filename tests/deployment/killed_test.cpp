#include <gtest/gtest.h>

#include "tests/base/temporary_folder.h"
#include "tests/deployment/victims.h"
#include "tests/kingdom/tables.h"

TEST(Deployment, comes_back_at_one_moment_whatever_is_killed) {
    const TemporaryFolder folder;
    Victim storage = backend(folder.path, 0);
    const auto port = static_cast<int>(storage.next());
    ASSERT_GT(port, 0);
    Random chance(1);
    std::int64_t last = 0;
    int grown = 0;
    for (int round = 0; round < 12; ++round) {
        SCOPED_TRACE(round);
        Victim server = kingdom(settings(folder.path, port));
        const std::int64_t begun = server.next();
        ASSERT_GE(begun, std::max(last, START)) << "something is missing";
        grown += begun > last;
        last = begun;
        if (round % 2 == 0) server.next(), server.next();  // it has saved
        usleep(static_cast<useconds_t>(chance.whole(0, 200'000)));
        if (round % 3 != 0) {
            storage.kill();
            if (round % 3 == 1) server.kill();
            storage = backend(folder.path, port);
            ASSERT_EQ(storage.next(), port);
            usleep(static_cast<useconds_t>(chance.whole(0, 200'000)));
        }
    }
    EXPECT_GT(grown, 6) << "hardly anything was saved";
}

TEST(Deployment, misses_nothing_after_an_orderly_stop) {
    const TemporaryFolder folder;
    Victim storage = backend(folder.path, 0);
    const auto port = static_cast<int>(storage.next());
    const ServerSettings rules = settings(folder.path, port);
    const auto serve = [&](std::int64_t seconds) {
        return Victim([&](const Victim::Tell& tell) {
            Realm* realm = nullptr;
            std::int64_t begun = 0;
            const auto must_stop = [&] {
                if (!realm) return "";
                if (realm->players().empty()) Carrier::equip(*realm->join("anna", Race::elves, "Анна"));
                if (begun == 0) tell(begun = realm->now());
                if (realm->now() < begun + seconds) return "";
                tell(realm->now());
                return "конец";
            };
            return run_server(rules, must_stop, [&](Realm& made) {
                made.add_service<Carrier>();
                realm = &made;
            });
        });
    };
    Victim first = serve(1);
    first.next();
    storage.kill();
    const std::int64_t end = first.next();
    usleep(300'000);  // both start anew, and the storage comes later
    storage = backend(folder.path, port);
    EXPECT_EQ(first.wait(), 0);
    Victim second = kingdom(rules);
    EXPECT_EQ(second.next(), end);
}

TEST(Deployment, grows_or_stays_whatever_is_killed) {
    const TemporaryFolder folder;
    Victim storage = backend(folder.path, 0);
    const auto port = static_cast<int>(storage.next());
    Random chance(2);
    ServerSettings rules = settings(folder.path, port);
    std::int64_t last = 0, side = Kingdom::SIZE;
    int grown = 0, stayed = 0;
    for (int round = 0; round < 24; ++round) {
        SCOPED_TRACE(round);
        rules.kingdom.resize_to = 0;
        {
            const Victim server = kingdom(rules);
            const std::int64_t begun = server.next(), now = server.next();
            ASSERT_GE(begun, std::max(last, START)) << "something is missing";
            ASSERT_TRUE(now == side || now == side + 10);
            ++(now > side ? grown : stayed);
            last = begun, side = now;
            if (round == 0) server.next();  // until it has saved, nothing can grow
            usleep(20'000);
        }
        rules.kingdom.resize_to = static_cast<int>(side) + 10;
        const Victim grows = kingdom(rules);
        if (round % 4 == 1) grows.next();  // it has grown
        if (round % 4 > 1) usleep(static_cast<useconds_t>(chance.whole(0, 100'000)));
        if (round % 3 != 0) continue;
        storage.kill();
        storage = backend(folder.path, port);
        ASSERT_EQ(storage.next(), port);
    }
    EXPECT_GT(grown, 3);
    EXPECT_GT(stayed, 3);
}
