/*
 * Builds the named scenes of the map, from fog around a new city to gates, woods, worn cities and
 * the land of a war. Some use a home from dev::at_home(), some the settled kingdoms of side 240 or
 * 1200, and some a small kingdom made by hand and given to the game with settle_on(). Settled
 * kingdoms, painted places and the switch for pictures outlive a scene, so what a scene changes
 * there it has to put back. Views of painted ground keep an order: set up the map, centre, zoom,
 * finish the paint, wait for the land, and only then take a picture.
 */
#include <map>
#include <stdexcept>

#include "battle/battle_sim.h"
#include "kingdom/gates.h"
#include "mapview/pictures.h"
#include "screens/dev/kingdoms.h"
#include "screens/dev/map_stage.h"
#include "screens/dev/scenes.h"
#include "staging/land.h"

namespace {

using dev::in_kingdom;
using dev::PaintedPlace;
using dev::Player;
using dev::settled;
using dev::Stage;
using dev::wait_for_land;
using dev::zoom_to;

// The last argument of at_home() decides whether the land lies open: false leaves the fog, true is
// what explored() uses.
template <Race RACE>
void in_fog(Stage& stage) {
    dev::at_home(stage, RACE, false);
}
// The zoom is given in percent, so 160 is 1.6. The far views pass 0.
template <Race RACE, int PERCENT>
void explored(Stage& stage) {
    zoom_to(stage, dev::at_home(stage, RACE, true), PERCENT / 100.0);
}

constexpr int PAINTED_SIDE = 1200;

/// The large kingdom with painted ground around a place. That takes seconds, so it stays as long as the
/// program runs.
MapView& in_painted(Stage& stage, Vec2 place) {
    // Keyed by the exact coordinates, so a place has to be worked out the same way each time to be
    // found again. References into a std::map stay valid when more places are added, so the ground
    // taken below holds.
    static std::map<std::pair<double, double>, PaintedPlace> places;
    const PaintedPlace& ground =
        places.try_emplace({place.x, place.y}, settled(PAINTED_SIDE), place).first->second;
    MapView& map = in_kingdom(stage, PAINTED_SIDE);
    stage.player().change(LandPaint::tried, ground.set());
    return map;
}

void painted(Stage& stage, Vec2 place, double zoom) {
    MapView& map = in_painted(stage, place);
    // The paint was changed after the map had been made, so the map is set up once more before it
    // is shown.
    map.setup();
    map.center_on(place);
    zoom_to(stage, map, zoom);
    map.ground_paint().finish();
    wait_for_land(stage);
}
/// Where a river leaves through the mountains.
template <int PERMILLE>
void painted(Stage& stage) {
    // Hands on to the function above with the first gap of the first ridge, so the terrain must
    // have both. The number is a thousandth of the zoom: 120 is 0.12.
    painted(stage, settled(PAINTED_SIDE).terrain().ridges().front().gaps.front(), PERMILLE / 1000.0);
}
/// The throne's wall, and the river around it.
void painted_far(Stage& stage) { painted(stage, settled(PAINTED_SIDE).center(), 0.11); }

// Stands in for the host that tells the map about other armies and fights. Both spans point into
// the vectors, so everything is added before a MapView is made and nothing while it is in use.
struct Others : MapHost {
    std::vector<OtherMarch> marches;
    std::vector<FightView> seen_fights;
    std::span<const OtherMarch> others() const override { return marches; }
    std::span<const FightView> fights() const override { return seen_fights; }

    // The size before the insert gives the ids and the race: the third army is m2 of u2, with the
    // third race. It starts where it ends and is idle, so it stands still.
    void add(Vec2 at, MarchKind kind = MarchKind::attack) {
        const std::string number = std::to_string(marches.size());
        marches.push_back({.uid = Id("u" + number),
                           .id = Id("m" + number),
                           .kind = kind,
                           .phase = MarchPhase::idle,
                           .race = RACE_KEYS[marches.size() % RACE_KEYS.size()],
                           .name = "Грумм",
                           .count = 800,
                           .from = at,
                           .to = at});
    }
};

/// The nth gate of a kind.
const MapObject& gate_of(const Kingdom& kingdom, GateKind kind, int n = 0) {
    // The countdown runs only for gates of the right kind, because && stops before it otherwise.
    // With n = 2 two such gates are passed over and the third is returned.
    for (const MapObject* const gate : kingdom.objects.of(ObjectKind::gate))
        if (gates::kind_of(*gate) == kind && n-- == 0) return *gate;
    throw std::runtime_error("there is no such gate");
}

/// Armies before, in and behind a gate of a large kingdom, and behind the trees around it.
template <GateKind KIND, int N = 0>
void painted_gate(Stage& stage) {
    constexpr int AROUND = 14, APART = 4;
    const Kingdom& kingdom = settled(PAINTED_SIDE);
    const MapObject& gate = gate_of(kingdom, KIND, N);
    // The kingdom's own map is switched off, as a second one with the armies below is drawn on the
    // same canvas.
    in_painted(stage, gate.at()).set_active(false);

    Others others;
    for (const Vec2 beside : {Vec2{-5, -1.5}, Vec2{-1.7, -1.7}, Vec2{0, 0}, Vec2{1.5, 2.2}, Vec2{5, 1}})
        others.add(gate.at() + beside);
    // Looks at the armies added so far, by reference, so each new one keeps the next at least 4
    // cells away.
    const auto is_free = [&](Vec2 p) {
        return kingdom.forest()->is_field(p) && kingdom.forest()->in_reach(p) &&
               std::ranges::none_of(others.marches,
                                    [p](const OtherMarch& one) { return one.to.distance(p) < APART; });
    };
    // Goes through the square row by row, from -14 to 13. A cell is taken when it is free but the
    // ground two cells further down is no field, so that what grows there stands in front of the
    // army.
    for (int y = -AROUND; y < AROUND; ++y)
        for (int x = -AROUND; x < AROUND; ++x)
            if (const Vec2 p = (gate.at() + Vec2{1.0 * x, 1.0 * y}).rounded();
                is_free(p) && !kingdom.forest()->is_field(p + Vec2{0, 2}))
                others.add(p);

    // The map keeps to this host while it is in use, so others is declared first and goes out of
    // scope after the map.
    MapView map(stage.player().app.canvas, stage.player().game(), others);
    map.setup();
    map.set_active(true);
    map.center_on(gate.at());
    zoom_to(stage, map, 1);
    map.ground_paint().finish();
    wait_for_land(stage);
    stage.player().wait(1);  // the gate opens
    dev::Film(stage, 1, 1, map).take(gate.at());
    // Switched off before the map goes out of scope at the end of the scene.
    map.set_active(false);
}

/// Open ground near a place, with woods below it.
Vec2 edge_of_woods(const Kingdom& kingdom, Vec2 near) {
    // Scores each cell around by a strip 19 wide and 8 high: the cell's own row and the three
    // above should be field, the four below should not. A perfect place scores 19 * 8 = 152.
    constexpr int AROUND = 40, HALF = 9;
    const FieldMask& forest = *kingdom.forest();
    Vec2 best = near;
    // Starts at 0 with the given place as the answer, which is what comes back if nothing fits at
    // all.
    int most = 0;
    for (int y = -AROUND; y < AROUND; ++y)
        for (int x = -AROUND; x < AROUND; ++x) {
            const Vec2 p = near + Vec2{1.0 * x, 1.0 * y};
            int fits = 0;
            for (int i = -HALF; i <= HALF; ++i)
                for (int down = -3; down <= 4; ++down)
                    fits += forest.is_field(p + Vec2{1.0 * i, 1.0 * down}) == (down <= 0);
            // An equal score doesn't replace the earlier one, so the first of several equal places
            // wins and the result is the same on each run.
            if (fits <= most) continue;
            most = fits;
            best = p;
        }
    return best.rounded();
}

FightView field_fight(Vec2 at, double now) {
    // Each kind gets the full number: force(800) is 800 infantry and 800 archers, 1600 in all,
    // against 1400 from force(700).
    const auto force = [](double soldiers) {
        BattleForce force;
        force.groups = npc_groups({{{TroopType::infantry, 1}, soldiers}, {{TroopType::archer, 1}, soldiers}});
        return force;
    };
    FightView fight;
    // Assigns only the Replay part of the view; the fields that FightView adds are filled in
    // below. The fixed seed makes the fight run the same way each time.
    static_cast<Replay&>(fight) =
        replay_of(BattleSim::fight(force(800), force(700), {.max_t = 60, .seed = 3}), SideKey::a);
    fight.uid = "u90";
    fight.name = "Мира";
    fight.race = Race::elves;
    fight.enemy = {.kind = ObjectKind::march, .name = "Грумм", .race = Race::orcs};
    fight.pos = at;
    fight.slots = {{.dir = {-1, 0}}};
    // Puts the beginning 12 seconds back, so the picture shows a fight in progress. The caller
    // gives the time from sys_time().
    fight.start = now - 12;
    fight.in_field = true;
    fight.army_marches = {"u90:m90", "u91:m91"};
    return fight;
}

/// Whoever can be behind trees: an army, a cart, scouts, a band, and a fight in the open.
template <int PERMILLE>
void before_woods(Stage& stage) {
    // Not const, because a band is put into it for a while.
    Kingdom& kingdom = settled(PAINTED_SIDE);
    const Vec2 place = edge_of_woods(kingdom, kingdom.objects.of(ObjectKind::player).front()->at());
    in_painted(stage, place).set_active(false);

    MapObject band{.id = "band", .kind = ObjectKind::roam, .sub = "goblin", .level = 3, .period = 60};
    // The band gets its place before it is moved into the kingdom; after the move, the local
    // object is not to be used.
    band.put_at(place + Vec2{-2, 0});
    kingdom.objects.put(std::move(band));
    Others others;
    others.add(place + Vec2{-5, 0});
    others.add(place + Vec2{1, 0}, MarchKind::cart);
    others.add(place + Vec2{3.5, 0}, MarchKind::scout);
    others.seen_fights.push_back(field_fight(place + Vec2{3, -4}, stage.player().game().sys_time()));

    MapView map(stage.player().app.canvas, stage.player().game(), others);
    map.setup();
    map.set_active(true);
    map.center_on(place);
    zoom_to(stage, map, PERMILLE / 1000.0);
    map.ground_paint().finish();
    wait_for_land(stage);
    dev::Film(stage, 1, 1, map).take(place);
    map.set_active(false);
    // The settled kingdom is shared with later scenes, so the band has to go; three scenes use
    // this function, and each puts in one with the same id.
    kingdom.objects.remove("band");
}

// SIDE picks the kingdom and PERMILLE the zoom: 600 is 0.6.
template <int SIDE, int PERMILLE>
void home_in(Stage& stage) {
    zoom_to(stage, in_kingdom(stage, SIDE), PERMILLE / 1000.0);
}

// The site must come from settled(240), the same kingdom that is shown here. The zoom is left as
// in_kingdom() sets it.
void before(Stage& stage, const MapObject& site) {
    in_kingdom(stage, 240).center_on(site.at());
    wait_for_land(stage);
}
template <GateKind KIND>
void before_gate(Stage& stage) {
    before(stage, gate_of(settled(240), KIND));
}
void before_holy(Stage& stage) { before(stage, *settled(240).objects.of(ObjectKind::holy).front()); }

/// Neighbours with a shield, a damaged wall and a fire, and what their alliances hold, worn down.
void worn_cities(Stage& stage) {
    Player& player = stage.alone({"race=orcs"});
    GameState& game = player.game();
    // The kingdom is filled while this function owns it. After settle_on() the pointer is empty,
    // so every put() has to come before that.
    auto land = std::make_unique<Kingdom>(7, 600, 2);
    const std::int64_t now = game.now();
    const Vec2 home{200, 60};
    // Fills in what all the sites share and then calls shape, which can add to it or change it
    // before the object goes into the kingdom.
    const auto put = [&](const char* id, ObjectKind kind, Vec2 beside,
                         std::function<void(MapObject&)> shape) {
        MapObject object{.id = id, .kind = kind, .level = 7};
        object.put_at(home + beside);
        object.name = "Мира";
        object.tag = "ЛИС";
        object.alliance = "a2";
        shape(object);
        land->objects.put(std::move(object));
    };
    const auto wall = [now](Race race, double strength, int burns) {
        // Captures by value, because the arguments of wall() are gone by the time put() calls
        // this.
        return [=](MapObject& city) {
            city.race = race;
            city.uid = "u9";
            city.wall_strength = strength;
            city.wall_max = 5000;
            city.wall_at = now;
            // With burns = 0 the fire ends now, so only a damaged wall is left: p2 stands at 1200
            // of 5000 and doesn't burn, p3 at 2600 and burns for 900 more seconds.
            city.burns_until = now + burns;
        };
    };
    put("p1", ObjectKind::player, {2, 8}, [now](MapObject& city) {
        city.race = Race::elves;
        city.uid = "u8";
        city.shield_until = now + 5000;
        city.reinforcements = 2;
    });
    put("p2", ObjectKind::player, {9, -3}, wall(Race::dwarves, 1200, 0));
    put("p3", ObjectKind::player, {8, 4}, wall(Race::humans, 2600, 900));
    put("f1", ObjectKind::flag, {-7, 4}, [](MapObject& flag) {
        flag.durability = 400;
        flag.durability_max = 1000;
        flag.land_radius = 6;
    });
    put("f2", ObjectKind::afort, {-12, 4}, [](MapObject& fort) {
        fort.durability = 700;
        fort.durability_max = 1000;
    });
    game.settle_on(std::move(land));
    // The home is moved once the land belongs to the game, and the land is revealed after that.
    game.home_cell = home;
    staging::reveal_all(game);
    zoom_to(stage, dev::look_out(player), 0.8);
}

/// Mountains that armies go round, and the pass between them.
void before_ridge(Stage& stage) {
    MapView& map = dev::at_home(stage, Race::humans, true);
    // Looks at the first crossing of the first ridge, so the terrain must have one.
    map.look_at_cell(map.shown_land()->kingdom.terrain().ridges().front().bridges.front().p);
    zoom_to(stage, map, 0.6);
}

void at_shore(Stage& stage) {
    MapView& map = dev::at_home(stage, Race::humans, true);
    // Keeps the row of the home but goes to column 5, close to where the land begins.
    map.look_at_cell({5, map.shown_land()->game.home_pos().y});
    zoom_to(stage, map, 0.8);
}

/// A city leaves its place and lands on another one.
void city_moves(Stage& stage) {
    MapView& map = dev::at_home(stage, Race::humans, true);
    GameState& game = stage.player().game();
    // Kept before the home is overwritten, as play_move() needs the place the city comes from.
    const Vec2 old = game.home_pos();
    game.home_cell = (old + Vec2{5, 3}).rounded();
    game.touch();
    map.play_move(old);
    // Six times for the 3 by 2 pictures. The view is centred halfway along the move of (5, 3), so
    // both places can be seen.
    dev::Film(stage, 3, 2).take({0.1, 0.3, 0.4, 0.3, 0.3, 0.7}, old + Vec2{2.5, 1.5});
}

/// What everybody sees whose pictures are missing.
void without_pictures(Stage& stage) {
    // A switch for the whole program. It is set before the map is made and goes back only after
    // the picture has been taken, so that later scenes have their pictures again.
    map_pictures::hidden = true;
    dev::at_home(stage, Race::elves, true);
    dev::Film film(stage, 1, 1);
    film.take(stage.player().game().home_pos());
    map_pictures::hidden = false;
}

/// Sites of the war between kingdoms, one of them under attack.
void war_sites(Stage& stage) {
    Player& player = stage.alone({"race=humans"});
    GameState& game = player.game();
    auto land = std::make_unique<Kingdom>(11, Kingdom::WAR_SIZE, 1);
    const Vec2 home = land->center() + Vec2{6, 6};
    // An empty owner leaves the site to nobody, as with s4, and sub tells sites of one kind apart,
    // as with the altar.
    const auto put = [&](const char* id, ObjectKind kind, const char* sub, Vec2 beside, const char* owner) {
        MapObject site{.id = id, .kind = kind, .sub = sub, .level = 4, .name = "Вересковые холмы"};
        site.put_at(home + beside);
        site.owner = owner;
        land->objects.put(std::move(site));
    };
    put("s1", ObjectKind::shrine, "", {-9, -3}, "k1");
    put("s2", ObjectKind::shrine, "altar", {0, -7}, "k2");
    put("s3", ObjectKind::fort, "", {10, -2}, "k3");
    put("s4", ObjectKind::shrine, "", {7, 5}, "");
    game.settle_on(std::move(land));
    game.home_cell = home;
    // Set after the land has been handed over and before the player looks out, so that the map is
    // shown as one of war.
    game.map_id = MapName::war;
    staging::reveal_all(game);
    zoom_to(stage, dev::look_out(player), 0.7);
}

}  // namespace

// Numbers in the painted names are thousandths, so map_painted_300 is shown at a zoom of 0.3. A
// template argument after the gate's kind picks a later gate: painted_gate<GateKind::pass1, 2>
// goes to the third pass of that kind.
dev::Scenes dev::map_scenes() {
    using enum Race;
    return {
        {"map_humans_fog", &in_fog<humans>},
        {"map_humans_near", &explored<humans, 160>},
        {"map_humans_land", &explored<humans, 60>},
        {"map_humans_wide", &explored<humans, 38>},
        {"map_humans_far", &explored<humans, 0>},
        {"map_elves_fog", &in_fog<elves>},
        {"map_elves_land", &explored<elves, 100>},
        {"map_dwarves_land", &explored<dwarves, 45>},
        {"map_dwarves_far", &explored<dwarves, 0>},
        {"map_orcs_land", &explored<orcs, 70>},
        {"map_ridge", &before_ridge},
        {"map_shore", &at_shore},
        {"map_worn", &worn_cities},
        {"map_moving", &city_moves},
        {"map_bare", &without_pictures},
        {"map_war", &war_sites},
        {"map_kingdom240", &home_in<240, 600>},
        {"map_kingdom240_wide", &home_in<240, 280>},
        {"map_kingdom240_far", &home_in<240, 0>},
        {"map_kingdom240_pass", &before_gate<GateKind::pass1>},
        {"map_kingdom240_bridge", &before_gate<GateKind::bridge2>},
        {"map_kingdom240_throne", &before_gate<GateKind::throne>},
        {"map_kingdom240_holy", &before_holy},
        {"map_painted_1600", &painted<1600>},
        {"map_painted_1000", &painted<1000>},
        {"map_painted_600", &painted<600>},
        {"map_painted_300", &painted<300>},
        {"map_painted_200", &painted<200>},
        {"map_painted_120", &painted<120>},
        {"map_painted_far", &painted_far},
        {"map_painted_bridge", &painted_gate<GateKind::bridge2>},
        {"map_painted_pass", &painted_gate<GateKind::pass1>},
        {"map_painted_pass_aslant", &painted_gate<GateKind::pass1, 2>},
        {"map_painted_throne", &painted_gate<GateKind::throne>},
        {"map_painted_woods_near", &before_woods<1600>},
        {"map_painted_woods_land", &before_woods<800>},
        {"map_painted_woods_wide", &before_woods<350>},
        {"map_kingdom1200", &home_in<1200, 600>},
        {"map_kingdom1200_wide", &home_in<1200, 121>},
        {"map_kingdom1200_far", &home_in<1200, 60>},
        {"map_kingdom1200_whole", &home_in<1200, 0>},
    };
}
