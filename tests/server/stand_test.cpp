#include <gtest/gtest.h>

#include "game/actions.h"
#include "server/services/meetings.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"
#include "tests/wire/raw_peer.h"

namespace {

std::string debug(Phone& phone, const std::string& arguments) {
    RequestMessage message;
    message.seq = ++phone.seq;
    message.method = "debug";
    message.arguments = {arguments};
    phone.send(message);
    return phone.next<RequestAckMessage>().result.text;
}

GateRules test_stand() {
    GateRules rules;
    rules.entrance.is_stand = true;
    return rules;
}

/// What somebody gets who sends this to the port for operators.
std::string asked(OpenKingdom& kingdom, const std::string& text) {
    RawPeer peer(kingdom.gate.status_port());
    peer.send(text);
    kingdom.run([&] { return !peer.listen(); });
    return peer.received;
}

}  // namespace

TEST(TestStand, obeys_testers) {
    OpenKingdom usual;
    Phone player(usual, "anna");
    EXPECT_EQ(debug(player, R"(["gems",5])"), R"({"ok":false,"err":"нельзя"})");

    OpenKingdom kingdom(test_stand(), let_players_meet);
    Phone phone(kingdom, "anna", {.name = "Анна"}), other(kingdom, "boris", {.name = "Борис"});
    const GameState& anna = *kingdom.realm.player("anna");
    const std::string gate(kingdom.realm.home.kingdom.objects.of(ObjectKind::gate).front()->id.text());
    struct Case {
        std::string command, answer;
    };
    const Case cases[] = {
        {R"(["troops",{"infantry:1":500}])", R"({"ok":true})"},
        {R"(["th",8])", R"({"ok":true})"},
        {R"(["for","Борис","gems",7])", R"({"ok":true})"},
        {R"(["for","Вера","gems",7])", R"({"ok":false})"},
        {R"(["alliance","lions","ЛЕВ"])", R"({"ok":true})"},
        {R"(["objset","k1","level"])", R"({"ok":false,"text":"debug objset: нужно аргументов 3, пришло 2"})"},
        {R"(["gates_all",{"tag":"АЛ"}])", R"({"ok":true,"n":16})"},
        {R"(["gate","k0",{}])", R"({"ok":false,"text":"Прохода нет"})"},
        {R"(["reports",40,4000])", R"({"ok":true,"n":40})"},
        {"[]", R"({"ok":false})"},
    };
    const double soldiers = anna.troops.get({TroopType::infantry, 1});
    for (const auto& [command, answer] : cases) EXPECT_EQ(debug(phone, command), answer) << command;
    EXPECT_EQ(anna.troops.get({TroopType::infantry, 1}), soldiers + 500);
    EXPECT_EQ(anna.buildings.get("town_hall"), 8);
    EXPECT_EQ(anna.alliance, "lions"_id);
    EXPECT_EQ(kingdom.realm.player("boris")->gems, 7);
    EXPECT_EQ(kingdom.realm.object(Id(gate))->tag, "АЛ");
}

TEST(StatusPort, tells_whoever_asks) {
    OpenKingdom kingdom(test_stand());
    Phone phone(kingdom, "anna");
    debug(phone, R"(["summon_keys",{"silver":20}])");
    ASSERT_TRUE(phone.call("summon", R"(["silver",10])").ok);

    const std::string status = asked(kingdom, "whatever\r\n\r\n");
    EXPECT_NE(status.find(R"("players":1,"online":1)"), std::string::npos) << status;
    const std::string chests = asked(kingdom, "GET /summon_stats HTTP/1.1\r\n\r\n");
    EXPECT_NE(chests.find(R"("silver":{"pulls":10,"pity":{"silver":1},"free_pulls":9)"), std::string::npos)
        << chests;
    EXPECT_NE(chests.find(R"("table_pct":)"), std::string::npos);
}
