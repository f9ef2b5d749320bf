#pragma once

#include <gtest/gtest.h>

#include "content/heroes.h"
#include "game/actions.h"
#include "game/march/battle_report.h"
#include "game/march/marches.h"
#include "server/answers.h"
#include "server/services/meetings.h"
#include "tests/server/stand.h"

/// A kingdom whose players are ready for war, and can ask for all that they ask of it.
struct Neighbours : Stand {
    static constexpr Troop FOOT{TroopType::infantry, 1};

    Answers answers;
    std::vector<std::string> alerts;
    std::unordered_map<Id, Report> told;  ///< the last one of each player
    std::vector<Connection> heard;

    explicit Neighbours(int map_v = 2) : Stand(240, map_v) {
        let_players_meet(realm);
        for (const auto& service : realm.services()) service->offer(answers);
        realm.begin();
        heard.push_back(realm.alerted.connect([this](const Alert& alert) {
            alerts.push_back(std::string(alert.uid.text()) + ": " + alert.text);
        }));
        heard.push_back(realm.reported.connect(
            [this](const GameState& player, const Report& report) { told[player.uid] = report; }));
    }

    GameState& settle(const char* uid, Id alliance = {}) {
        GameState& player = join(uid);
        player.buildings["town_hall"] = 8;
        player.buildings["embassy"] = 2;
        player.buildings["market"] = 2;
        player.troops = {{FOOT, 2000}};
        player.shield_until = 0;
        player.created_at = START - 30 * DAY_S;
        for (const Hero* const hero : data().race_heroes(player.race)) player.heroes[hero->id];
        MapObjects& objects = realm.home.kingdom.objects;
        while (!objects.of(ObjectKind::roam).empty())  // armies meet nobody but each other
            objects.remove(objects.of(ObjectKind::roam).front()->id);
        player.alliance = alliance;
        player.alliance_tag = alliance.empty() ? "" : "ЛЕВ";
        player.touch();
        wait(1);
        return player;
    }

    template <class Answer, class... Args>
    Answer ask(GameState& player, const Request<Answer(Args...)>& request,
               std::type_identity_t<Args>... args) {
        const std::string text = request.arguments_text({std::move(args)...});
        auto work = answers.find(request.method, text)->run(player, text);
        EXPECT_TRUE(work.done());
        return request.answer(*work.take());
    }

    /// Goes on with what another kingdom has stored of a service.
    void take_over(const Neighbours& other, std::string_view key) {
        const auto of = [key](const Realm& realm) -> Service& {
            return **std::ranges::find(realm.services(), key, [](const auto& each) { return each->key(); });
        };
        ASSERT_FALSE(of(realm).take(of(other.realm).stored().text));
        of(realm).begin();
    }

    /// The fort of an alliance, called af900, beside a player's city.
    void put_fort(Id alliance, const GameState& near, double durability = 5000) {
        MapObject fort{.id = "af900", .kind = ObjectKind::afort, .alliance = alliance, .tag = "ЛЕВ"};
        fort.put_at(near.home_pos() + Vec2{9, 0});
        fort.durability = fort.durability_max = durability;
        realm.home.kingdom.objects.put(std::move(fort));
    }

    static Id city_of(const GameState& player) { return Id("p_" + std::string(player.uid.text())); }
    static HeroId hero(const GameState& player, int place = 0) {
        return (player.heroes.begin() + place)->first;
    }

    Id send(GameState& player, const MarchTarget& target, MarchKind kind, double soldiers,
            OrderPoint to = {}) {
        const std::size_t out = player.marches.size();
        const ActionResult sent =
            action::send_march(player, target, Army{{FOOT, soldiers}},
                               OrNone<HeroId>(hero(player, static_cast<int>(out))), kind, to);
        EXPECT_TRUE(sent) << sent.text;
        return sent ? player.marches.back().id : Id();
    }
    static March& march(GameState& player, Id id) { return *rules::march_by_id(player, id); }
    void arrive(GameState& player, Id id) { realm.play(march(player, id).arrive); }

    /// All soldiers of a player, wherever they are, without the dead.
    static double soldiers(const GameState& player) {
        double sum = army_size(player.troops) + army_size(player.wounded);
        for (const March& march : player.marches) sum += army_size(march.troops);
        return sum;
    }
};
