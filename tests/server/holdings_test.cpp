#include <unordered_set>

#include "base/format.h"
#include "content/game.h"
#include "kingdom/holy.h"
#include "server/services/sites.h"
#include "server/services/strongholds.h"
#include "tests/server/neighbours.h"

// What alliances hold on the map: flags, forts, gates and holy sites.

namespace {

constexpr Troop FOOT = Neighbours::FOOT;

struct Lions : Neighbours {
    GameState &anna = settle("anna", "lions"), &boris = settle("boris", "lions");
    GameState& foe = settle("clara", "wolves");

    Lions() {
        foe.alliance_tag = "ВОЛК";
        for (GameState* const player : {&anna, &boris, &foe})
            for (const Resource res : {Resource::food, Resource::wood, Resource::stone})
                player->resources[res] = 1e6;
    }

    const MapObject& object(Id id) const { return *realm.home.kingdom.objects.find(id); }
    std::string last_news(Id alliance) { return realm.alliance_log[alliance].front().text; }

    /// Builds at the first place around the player's city that is good for it.
    template <class Build>
    Vec2 build_near(const GameState& player, const Build& build, double nearest) {
        constexpr int WAYS = 24;
        for (double distance = nearest; distance < 12; ++distance)
            for (int way = 0; way < WAYS; ++way) {
                const Vec2 p =
                    (player.home_pos() + Vec2::at_angle(math::TAU * way / WAYS) * distance).rounded();
                if (build(p)) return p;
            }
        ADD_FAILURE() << "no good ground";
        return {};
    }
};

}  // namespace

TEST(Strongholds, are_built_on_free_land_of_their_own) {
    Lions land;
    const auto flag = [&](GameState& player, Vec2 p) {
        return land.ask(player, request::place_flag, p.x, p.y);
    };
    const auto fort = [&](GameState& player, Vec2 p) {
        return land.ask(player, request::place_fort, p.x, p.y);
    };
    const Vec2 home = land.anna.home_pos();
    EXPECT_EQ(flag(land.anna, {2, 100}).text, "Слишком близко к краю");
    EXPECT_EQ(flag(land.anna, home).text, "Место занято");
    const Vec2 place = land.build_near(
        land.anna, [&](Vec2 p) { return flag(land.anna, p).ok; }, 6);
    EXPECT_EQ(flag(land.foe, place + Vec2{1, 0}).text, "Здесь земля другого альянса");

    const auto at_flag = [&](Vec2 p) {
        return p.distance(place) <= 5 ? fort(land.boris, p) : Reply::refused();
    };
    EXPECT_EQ(fort(land.boris, place).text,
              "Крепость ставят на своей земле — внутри круга готового флага альянса");
    land.wait(math::to_int<std::int64_t>(data().game.kingdom.flag_build_s));
    land.build_near(
        land.anna, [&](Vec2 p) { return at_flag(p).ok; }, 4);
    EXPECT_EQ(fort(land.anna, place).text, "У альянса уже есть крепость");
    EXPECT_EQ(land.boris.resources.get(Resource::stone), 1e6 - 50000);
}

TEST(Strongholds, lose_only_what_an_attack_has_cost) {
    Lions land;
    land.put_fort("lions", land.anna);
    Strongholds& forts = *land.realm.service<Strongholds>();
    ASSERT_TRUE(land.ask(land.anna, request::fort_reinforce, Id("af900"), Army{{FOOT, 1000}}).ok);
    ASSERT_TRUE(land.ask(land.boris, request::fort_reinforce, Id("af900"), Army{{FOOT, 501}}).ok);
    EXPECT_FALSE(land.ask(land.foe, request::fort_reinforce, Id("af900"), Army{{FOOT, 1}}).ok);

    Strongholds::Assault assault{
        .leader = land.foe, .before = {{FOOT, 1501}}, .left = {{FOOT, 751}}, .squads = 2};
    EXPECT_EQ(forts.end_fort_attack(assault, "af900", land.realm.now()).text, "Крепость устояла");
    const MapObject& fort = land.object("af900");
    EXPECT_EQ(fort.garrison, (Army{{FOOT, 751}}));
    EXPECT_NEAR(army_size(fort.donors.get("anna")), 500, 1);
    EXPECT_NEAR(army_size(fort.donors.get("boris")), 250, 1);
    EXPECT_EQ(army_size(fort.donors.get("anna")) + army_size(fort.donors.get("boris")), 751);
    EXPECT_EQ(fort.durability, 5000);
    for (const GameState* const donor : {&land.anna, &land.boris}) {
        const Report& report = land.told[donor->uid];
        EXPECT_EQ(report.title, "Крепость [ЛЕВ] устояла: [ВОЛК] Правитель clara");
        const double dead = army_size(report.dead_rule) + army_size(report.dead_no_bed);
        EXPECT_EQ(land.soldiers(*donor) + dead + army_size(fort.donors.get(donor->uid)), 2000);
    }
    EXPECT_EQ(land.last_news("lions"), "Крепость устояла: [ВОЛК] Правитель clara (сбор: 2 отряда) отбит");

    assault.win = true;
    assault.left.clear();
    assault.attackers = 1234.5;
    EXPECT_EQ(forts.end_fort_attack(assault, "af900", land.realm.now()).text,
              "Гарнизон крепости разбит, прочность 3765 из 5000");
    EXPECT_TRUE(fort.garrison.empty() && fort.donors.empty());
    EXPECT_EQ(land.ask(land.anna, request::fort_back, Id("af900")).text, "Ваших войск в крепости нет");

    // It recovers when it is left alone, and falls in the end.
    const auto rest = math::to_int<std::int64_t>(data().game.kingdom.dur_regen_after_s);
    land.wait(rest + 59);
    EXPECT_EQ(fort.durability, 3765.5);
    land.wait(60);
    EXPECT_EQ(fort.durability, 3765.5 + 5000 * data().game.kingdom.dur_regen_share);
    assault.attackers = 9000;
    EXPECT_EQ(forts.end_fort_attack(assault, "af900", land.realm.now()).text, "Крепость [ЛЕВ] разрушена");
    EXPECT_FALSE(land.realm.object("af900"));
}

TEST(Strongholds, of_older_kingdoms_are_as_strong_as_new_ones) {
    Lions land;
    land.put_fort("lions", land.anna, 20000);
    land.realm.home.kingdom.objects.change("af900", [](MapObject& fort) { fort.durability = 5000; });
    land.realm.service<Strongholds>()->begin();
    const double full = data().game.kingdom.fort_dur;
    EXPECT_EQ(land.object("af900").durability_max, full);
    EXPECT_EQ(land.object("af900").durability, full - 15000);
}

/// However many they are, they lose their part of the fallen and no more, each about as his share is.
TEST(Garrisons, lose_nobody_to_rounding) {
    constexpr int DONORS = 185;
    Lions land;
    land.put_fort("lions", land.anna);
    std::unordered_set<Id> alone;  ///< in losing somebody
    for (const auto& [guard, fallen] :
         {std::pair(0, 1), {0, 1}, {0, 1}, {0, 2}, {0, 17205}, {1000, 1}, {1000, 40}, {1000, 9001}}) {
        double all = 0;
        land.realm.home.kingdom.objects.change("af900", [&](MapObject& fort) {
            for (int i = 1; i <= DONORS; ++i) {
                fort.donors[Id("donor" + std::to_string(i))] = {{FOOT, i}};
                all += i;
            }
        });
        land.wait(3600);
        garrisons::hold(land.realm, "af900", {{FOOT, all + guard}}, {{FOOT, all + guard - fallen}});
        const MapObject& fort = land.object("af900");
        const double lost = std::floor(fallen * all / (all + guard));
        EXPECT_EQ(fort.garrison.get(FOOT), all - lost) << fallen;
        double kept = 0;
        for (int i = 1; i <= DONORS; ++i) {
            const Id donor("donor" + std::to_string(i));
            const double share = army_size(fort.donors.get(donor));
            EXPECT_NEAR(i - share, i * lost / all, 1) << fallen;
            if (lost == 1 && share < i) alone.insert(donor);
            kept += share;
        }
        EXPECT_EQ(kept, all - lost) << fallen;
    }
    EXPECT_GT(alone.size(), 1U) << "it is always the same one";
}

TEST(Sites, belong_to_whoever_has_stormed_them) {
    Lions land;
    Sites& sites = *land.realm.service<Sites>();
    const Id id = land.realm.home.kingdom.objects.of(ObjectKind::holy).front()->id;
    const MapObject& site = land.object(id);
    const Army guard = site.garrison;
    EXPECT_EQ(land.ask(land.anna, request::gate_reinforce, id, Army{{FOOT, 10}}).text,
              "Святыню держит не ваш альянс");

    // Where nobody is left standing, a fifth gathers again.
    sites.end_attack({.leader = land.anna, .squads = 1}, id, land.realm.now());
    for (const auto& [troop, n] : guard) EXPECT_EQ(site.garrison.get(troop), math::round_down(n / 5));
    sites.end_attack({.leader = land.anna, .win = true, .squads = 1}, id, land.realm.now());
    EXPECT_EQ(site.alliance, "lions"_id);
    EXPECT_EQ(site.garrison, holy::owner_guard(holy::kind_of(site)));
    for (const GameState* const player : {&land.anna, &land.boris}) EXPECT_EQ(player->holy_buffs, site.bonus);
    EXPECT_TRUE(land.foe.holy_buffs.empty());

    ASSERT_TRUE(land.ask(land.anna, request::gate_reinforce, id, Army{{FOOT, 700}}).ok);
    ASSERT_TRUE(land.ask(land.boris, request::gate_reinforce, id, Army{{FOOT, 300}}).ok);
    EXPECT_EQ(land.ask(land.boris, request::gate_back, id).text,
              text::filled("Из гарнизона «%s» вернулись 300 бойцов", site.name));
    for (GameState* const player : {&land.anna, &land.boris}) {
        EXPECT_EQ(site.alliance, "lions"_id);
        auto left = land.answers.find("set_alliance", "[\"\"]")->run(*player, "[\"\"]");
        EXPECT_TRUE(left.done());
    }
    EXPECT_TRUE(site.alliance.empty()) << "nobody is left in the alliance";
    EXPECT_EQ(site.garrison, guard);
    EXPECT_EQ(land.anna.troops.get(FOOT), 2000);
    land.wait(1);
    EXPECT_TRUE(land.anna.holy_buffs.empty());
}

TEST(AllianceLog, loses_lines_of_whoever_fills_it) {
    Lions land;
    std::vector<AllianceNews>& news = land.realm.alliance_log["lions"];
    news.clear();
    const auto log = [&](const GameState& player, const std::string& text, int count) {
        const Realm::Deed deed(land.realm, player);
        for (int i = 0; i < count; ++i) land.realm.log_news("lions", text + std::to_string(i));
    };
    log(land.anna, "Анна ", 3);
    log(land.boris, "Борис ", 200);
    log(land.anna, "Анна ", 1);
    EXPECT_EQ(news.size(), 40u);
    EXPECT_EQ(news[0].text, "Анна 0");
    EXPECT_EQ(news[1].text, "Борис 199");
    EXPECT_EQ(news[37].text, "Анна 2");
    EXPECT_EQ(news[39].text, "Анна 0");
}
