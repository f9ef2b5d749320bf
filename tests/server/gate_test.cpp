#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "tests/server/phone.h"

namespace {

SaveState state_of(const StateMessage& message) {
    SaveState state;
    if (const auto fault = message.state.read(state)) ADD_FAILURE() << fault->text();
    return state;
}

std::vector<MapObject> objects_of(const Written<std::vector<MapObject>>& written) {
    std::vector<MapObject> objects;
    if (const auto fault = written.read(objects)) ADD_FAILURE() << fault->text();
    return objects;
}

}  // namespace

TEST(Gate, shows_a_newcomer_his_kingdom_and_lets_him_build) {
    OpenKingdom kingdom;
    Phone phone(kingdom);
    AuthMessage auth = Phone::auth("anna");
    auth.race = "";
    phone.send(auth);
    phone.next<NeedRaceMessage>();
    auth.race = "elves";
    auth.name = " Анна ";
    phone.send(auth);

    const auto world = phone.next<WorldMessage>();
    EXPECT_EQ(world.seed, 4217);
    const std::vector<MapObject> objects = objects_of(world.objects);
    const auto city = std::ranges::find(objects, ObjectKind::player, &MapObject::kind);
    ASSERT_NE(city, objects.end());
    EXPECT_EQ(city->name, "Анна");
    const GameState& anna = *kingdom.realm.player("anna");
    EXPECT_TRUE(std::ranges::all_of(objects, [&](const MapObject& object) {
        return object.kind != ObjectKind::camp || anna.fog.is_open(anna.fog.place_of(object.at()));
    }));

    const auto first = phone.next<StateMessage>();
    EXPECT_EQ(first.seq, 0);
    phone.next<OthersMessage>();
    EXPECT_EQ(phone.seen,
              (std::vector<std::string>{"need_race", "world", "fog", "state", "reports_head", "others"}));

    EXPECT_TRUE(phone.call("start_upgrade", R"(["town_hall"])").ok);
    const auto after = phone.next<StateMessage>();
    EXPECT_EQ(after.seq, 1);
    EXPECT_EQ(state_of(after).build_queue.at(0).key, BuildingId("town_hall"));
}
