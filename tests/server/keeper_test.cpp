#include "server/keeper.h"

#include <gtest/gtest.h>

#include "game/save.h"
#include "tests/kingdom/tables.h"
#include "tests/server/carrier.h"
#include "tests/server/memory_store.h"

namespace {

/// The server's program, as far as the storage sees it.
struct Program {
    static constexpr std::int64_t START = 1'800'000'000;

    Keeper keeper;
    std::unique_ptr<Realm> realm;
    Carrier* carrier = nullptr;
    Task<bool> save;

    explicit Program(Store& store) : keeper(store, {.map_v = 2, .size = 240, .is_stand = true}) {
        realm = keeper.load(START, [this](Realm& made) { carrier = &made.add_service<Carrier>(); }).take();
    }
    void join(const std::string& uid) { Carrier::equip(*realm->join(Id(uid), Race::humans, uid)); }
    void play(std::int64_t seconds) { realm->play(realm->now() + seconds); }
};

}  // namespace

TEST(Keeper, brings_back_one_moment_wherever_a_save_ends) {
    MemoryStore before;
    std::int64_t saved = 0;
    {
        Program program(before);
        for (const char* const uid : {"anna", "boris", "vera"}) program.join(uid);
        program.play(60);
        ASSERT_TRUE(program.keeper.save(*program.realm).take());
        program.play(1);
        ASSERT_TRUE(program.keeper.save(*program.realm).take());
        saved = program.realm->now();
    }
    int kept = 0, gone = 0;
    for (const MemoryStore::End end : {MemoryStore::End::died, MemoryStore::End::last}) {
        for (int step = 0;; ++step) {
            SCOPED_TRACE(step);
            MemoryStore store;
            store.data = before.data;
            std::int64_t next = 0;
            bool is_whole = false;
            {
                Program program(store);
                ASSERT_EQ(program.carrier->fault(), "");
                ASSERT_EQ(program.realm->now(), saved);
                program.play(7);
                program.join("gleb");
                program.play(5);
                next = program.realm->now();
                store.good = step;
                store.end = end;
                program.save = program.keeper.save(*program.realm);
                is_whole = program.save.done();
            }
            const Program again(store);
            EXPECT_EQ(again.carrier->fault(), "");
            const std::int64_t now = again.realm->now();
            EXPECT_TRUE(now == saved || now == next);
            EXPECT_EQ(again.realm->players().size(), now == saved ? 3U : 4U);
            ++(now == saved ? gone : kept);
            if (is_whole) break;
        }
    }
    EXPECT_GT(kept, 4);
    EXPECT_GT(gone, 2);
}
