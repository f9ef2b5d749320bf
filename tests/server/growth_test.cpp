#include "server/growth/growth.h"

#include <gtest/gtest.h>

#include "game/save.h"
#include "server/keeper.h"
#include "server/memory_store.h"
#include "tests/server/carrier.h"

namespace {

constexpr std::int64_t START = 1'800'000'000;
constexpr int SMALL = 240, LARGE = 300;

/// A start of the server's program.
struct Program {
    Keeper keeper;
    std::unique_ptr<Realm> realm;
    Carrier* carrier = nullptr;
    Task<std::unique_ptr<Realm>> loading;

    explicit Program(Store& store, KeeperRules rules = {}) : keeper(store, on_stand(std::move(rules))) {
        loading = keeper.load(START, [this](Realm& made) { carrier = &made.add_service<Carrier>(); });
        if (loading.done()) realm = loading.take();  // else the storage answers no more
    }
    static KeeperRules on_stand(KeeperRules rules) {
        rules.size = SMALL;
        rules.is_stand = true;
        return rules;
    }
    int side() const { return realm->home.kingdom.size(); }
};

std::map<std::string, std::string> states(const Realm& realm) {
    std::map<std::string, std::string> texts;
    for (GameState* const player : realm.players())
        texts[std::string(player->uid.text())] = state_text(*player, Form::store);
    return texts;
}

/// A kingdom of some players on a small map of that version.
void settle(MemoryStore& store, int map_v) {
    Program program(store, {.map_v = map_v});
    for (const char* const uid : {"anna", "boris", "vera"})
        Carrier::equip(*program.realm->join(Id(uid), Race::humans, uid));
    program.realm->play(START + 60);
    ASSERT_TRUE(program.keeper.save(*program.realm).take());
}

std::string refusal(MemoryStore& store, const KeeperRules& rules = {}) {
    try {
        const Program program(store, rules);
        return "";
    } catch (const Keeper::Refused& refused) {
        return refused.what();
    }
}

}  // namespace

TEST(Growth, leaves_the_old_kingdom_or_the_new_one_wherever_it_ends) {
    for (const int map_v : {1, 2}) {
        MemoryStore before;
        settle(before, map_v);
        const KeeperRules grows{.resize_to = LARGE, .migrate_to = 2};
        std::map<std::string, std::string> old_states;
        {
            const Program program(before);
            old_states = states(*program.realm);
        }
        int old = 0, grown = 0;
        for (const MemoryStore::End end :
             {MemoryStore::End::died, MemoryStore::End::last, MemoryStore::End::refused}) {
            for (int step = 0;; ++step) {
                SCOPED_TRACE(std::to_string(map_v) + ", " + std::to_string(step));
                MemoryStore store;
                store.data = before.data;
                store.good = step;
                store.end = end;
                bool is_whole = false;
                if (end == MemoryStore::End::refused)
                    is_whole = refusal(store, grows).empty() && store.good >= 0;
                else
                    is_whole = Program(store, grows).loading.done();
                store.good = -1;
                const Program again(store);
                EXPECT_EQ(again.carrier->fault(), "");
                const bool is_new = again.realm->record.migrated_at > 0;
                EXPECT_EQ(again.realm->record.map_v, is_new ? 2 : map_v);
                EXPECT_EQ(again.side(), is_new ? LARGE : SMALL);
                EXPECT_TRUE(is_new || states(*again.realm) == old_states);
                ++(is_new ? grown : old);
                if (is_whole) break;
            }
        }
        EXPECT_GT(old, 6);
        EXPECT_GT(grown, 3);
    }
}

TEST(Growth, can_be_taken_back) {
    MemoryStore store;
    settle(store, 2);
    std::map<std::string, std::string> before;
    {
        const Program program(store);
        before = states(*program.realm);
    }
    std::string tag;
    {
        const Program program(store, {.resize_to = LARGE});
        ASSERT_EQ(program.side(), LARGE);
        tag = program.keeper.grown->backup.substr(std::string("bk_world_").size());
    }
    EXPECT_EQ(tag, "s240_20270115_080000");
    const auto players = store.data.players;
    store.restore(tag);
    {
        const Program program(store);
        EXPECT_EQ(program.side(), SMALL);
        EXPECT_EQ(states(*program.realm), before);
        EXPECT_EQ(program.carrier->fault(), "");
    }
    store.data.players = players;
    EXPECT_NE(refusal(store).find("копия bk_world_" + tag), std::string::npos)
        << "only the world was put back";
}

TEST(Growth, is_refused_before_anything_is_written) {
    MemoryStore store;
    settle(store, 2);
    store.calls.clear();
    KeeperRules rules{.resize_to = 500};
    struct Old : MemoryStore {
        Task<StoreAnswer> call(std::string_view operation, std::string payload) override {
            StoreAnswer answer = co_await MemoryStore::call(operation, std::move(payload));
            if (operation == "ks_save") answer.body = R"({"ok":true})";
            co_return answer;
        }
    } knows_no_copies;
    knows_no_copies.data = store.data;
    EXPECT_EQ(refusal(knows_no_copies, rules),
              "dalvorn: перевод карты на 500 отменён — копия базы не записана, база не тронута");
    EXPECT_EQ(refusal(store, {.resize_to = 200}), "") << "it is larger already";
    EXPECT_TRUE(store.calls.empty());
}
