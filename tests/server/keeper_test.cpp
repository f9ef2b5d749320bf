#include "server/keeper.h"

#include <gtest/gtest.h>

#include "game/march/report_head.h"
#include "game/march/reports.h"
#include "game/save.h"
#include "server/memory_store.h"
#include "tests/base/own_time.h"
#include "tests/server/carrier.h"
#include "tests/server/stand.h"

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

/// All players as they are, by their ids.
std::map<std::string, std::string> states(const Realm& realm) {
    std::map<std::string, std::string> texts;
    for (GameState* const player : realm.players())
        texts[std::string(player->uid.text())] = state_text(*player, Form::store);
    return texts;
}

/// A report of a fight with a replay of many bytes.
void tell_fight(GameState& player, int seconds) {
    Report report{.kind = ReportKind::camp, .title = "Победа \"reports\":[]"};
    BattleReport& battle = report.battle.emplace();
    battle.seconds = seconds;
    for (int i = 0; i < seconds; ++i)
        battle.replay.frames.push_back({.troops_a = 1000.0 - i, .troops_b = 1.0 * i});
    rules::add_report(player, std::move(report));
}

}  // namespace

TEST(Keeper, brings_back_one_moment_wherever_the_program_dies) {
    MemoryStore before;
    std::map<std::string, std::string> old_states;
    {
        Program program(before);
        for (const char* const uid : {"anna", "boris", "vera"}) {
            program.join(uid);
            for (int i = 0; i < 3; ++i) tell_fight(*program.realm->player(uid), 100);
        }
        program.play(60);
        ASSERT_TRUE(program.keeper.save(*program.realm).take());
        old_states = states(*program.realm);
    }
    int kept = 0, gone = 0;
    for (const MemoryStore::End end : {MemoryStore::End::died, MemoryStore::End::last}) {
        for (int step = 0;; ++step) {
            SCOPED_TRACE(step);
            MemoryStore store;
            store.data = before.data;
            store.page_size = 1;
            std::map<std::string, std::string> new_states;
            bool is_whole = false;
            {
                Program program(store);
                ASSERT_EQ(program.carrier->fault(), "");
                ASSERT_EQ(states(*program.realm), old_states);
                ASSERT_TRUE(program.keeper.save(*program.realm, true).take());
                program.play(7);
                program.join("gleb");
                GameState& anna = *program.realm->player("anna");
                tell_fight(anna, 50);
                rules::mark_read(anna, anna.reports[2].id);
                anna.touch();
                program.play(5);
                store.good = step;
                store.end = end;
                program.save = program.keeper.save(*program.realm);
                is_whole = program.save.done();
                new_states = states(*program.realm);
            }
            store.good = -1;
            Program again(store);
            EXPECT_EQ(again.carrier->fault(), "");
            const auto found = states(*again.realm);
            const bool is_new = found.size() == 4;
            EXPECT_EQ(found, is_new ? new_states : old_states);
            EXPECT_TRUE(again.keeper.save(*again.realm).take());
            EXPECT_EQ(states(*Program(store).realm), found);
            ++(is_new ? kept : gone);
            if (is_whole) break;
        }
    }
    EXPECT_GT(kept, 4);
    EXPECT_GT(gone, 2);
}

TEST(Keeper, goes_on_when_the_storage_fails) {
    for (const MemoryStore::End end :
         {MemoryStore::End::refused, MemoryStore::End::lost, MemoryStore::End::done}) {
        for (int step = 0; step < 4; ++step) {
            SCOPED_TRACE(step);
            MemoryStore store;
            Program program(store);
            for (const char* const uid : {"anna", "boris"}) program.join(uid);
            program.play(10);
            ASSERT_TRUE(program.keeper.save(*program.realm).take());
            program.play(10);
            store.good = step;
            store.end = end;
            const bool is_good = program.keeper.save(*program.realm).take();
            EXPECT_EQ(is_good, step == 3 || (step == 1 && end != MemoryStore::End::refused));
            store.good = -1;
            EXPECT_EQ(Program(store).carrier->fault(), "");
            program.play(10);
            EXPECT_TRUE(program.keeper.save(*program.realm).take());
            Program again(store);
            EXPECT_EQ(again.carrier->fault(), "");
            EXPECT_EQ(states(*again.realm), states(*program.realm));
        }
    }
}

TEST(Keeper, counts_failures_for_an_hour) {
    const OwnTime time(1);
    MemoryStore store;
    Program program(store);
    const SaveStat& stat = program.keeper.stat;
    store.good = 0;
    ASSERT_FALSE(program.keeper.save(*program.realm, true).take());
    store.good = -1;
    time.pass(3000);
    ASSERT_TRUE(program.keeper.save(*program.realm, true).take());
    EXPECT_EQ(stat.fails_of_last_hour(), 1);
    time.pass(1000);
    EXPECT_EQ(stat.fails_of_last_hour(), 0);
}

TEST(Keeper, begins_only_when_all_is_there) {
    MemoryStore store;
    {
        Program program(store);
        program.join("anna");
        ASSERT_TRUE(program.keeper.save(*program.realm).take());
    }
    store.is_away = true;
    Program program(store);
    program.join("boris");
    store.calls.clear();
    EXPECT_TRUE(program.keeper.save(*program.realm, true).take());
    EXPECT_TRUE(store.calls.empty()) << "a stand that began without it leaves it alone";

    store.is_away = false;
    const MemoryStore::Data good = store.data;
    const auto refuses = [&](auto spoil) {
        store.data = good;
        spoil(store.data);
        EXPECT_THROW(Program{store}, Keeper::Refused);
    };
    refuses([](MemoryStore::Data& data) { data.parts.clear(); });
    refuses([](MemoryStore::Data& data) { data.parts.begin()->second.text.replace(0, 8, "{\"gen\":9"); });
    refuses([](MemoryStore::Data& data) { data.world.reset(); });
    refuses([](MemoryStore::Data& data) { data.world->text = "{\"gen\":1"; });
}

TEST(Keeper, counts_the_age_of_an_old_kingdom_from_when_it_was_first_asked) {
    MemoryStore store;
    {
        Program program(store);
        program.play(60);
        ASSERT_TRUE(program.keeper.save(*program.realm, true).take());
    }
    std::string& core = store.data.world->text;
    const std::string created = ",\"created\":" + std::to_string(Program::START);
    ASSERT_NE(core.find(created), core.npos);
    core.erase(core.find(created), created.size());
    {
        Program program(store);
        EXPECT_EQ(program.realm->spawn.created, Program::START + 60);
        program.play(60);
        ASSERT_TRUE(program.keeper.save(*program.realm, true).take());
    }
    EXPECT_EQ(Program(store).realm->spawn.created, Program::START + 60);
}

TEST(PlayerRecord, gives_up_replays_before_anything_else) {
    Stand stand;
    GameState& anna = stand.join("anna");
    for (int i = 0; i < 12; ++i) tell_fight(anna, 600);
    const std::string whole = state_text(anna, Form::store);
    PlayerRecord record = PlayerRecord::of(anna, "salt");
    EXPECT_EQ(state_text(anna, Form::store), whole);
    ASSERT_GT(record.size(), RECORD_LIMIT);
    record.slim();
    EXPECT_LE(record.size(), RECORD_LIMIT);
    EXPECT_EQ(record.reports.size(), 10U);
    EXPECT_EQ(record.reports[0], anna.reports[0].text) << "the newest is whole";
    EXPECT_EQ(state_text(anna, Form::store), whole) << "he keeps all";
}

TEST(PlayerPart, has_reports_packed_or_as_older_kingdoms_stored_them) {
    Stand stand;
    GameState& anna = stand.join("anna");
    for (int i = 0; i < 3; ++i) tell_fight(anna, 10);
    const PlayerRecord record = PlayerRecord::of(anna, "salt");
    PlayerPart part;
    ASSERT_FALSE(json::parse(record.part({}), part));
    const std::string whole = part.whole({});
    GameState again(stand.realm.clock);
    ASSERT_FALSE(apply_state(again, whole, Form::store));
    EXPECT_EQ(json::text(again.reports, Form::store), json::text(anna.reports, Form::store));

    for (std::size_t i = 0; i < part.reports.size(); ++i) part.reports[i] = {record.reports[i]->whole()};
    EXPECT_EQ(part.whole({}), whole);
    part.reports[1] = {R"([5,"AAAA"])"};
    EXPECT_TRUE(apply_state(again, part.whole({}), Form::store)) << "nothing is lost in silence";
}

TEST(StoredObjects, are_those_of_the_map) {
    Stand stand;
    MapObjects& objects = stand.realm.home.kingdom.objects;
    StoredObjects stored;
    const auto check = [&] { EXPECT_EQ(stored.text(objects).text, json::text(objects, Form::store)); };
    check();
    objects.change(objects.of(ObjectKind::gate).front()->id, [](MapObject& gate) { gate.tag = "ЛЕВ"; });
    objects.remove(objects.of(ObjectKind::camp).front()->id);
    objects.put({.id = "k900001", .kind = ObjectKind::camp});
    check();
    check();
}
