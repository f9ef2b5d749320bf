#include "mapview/battle_views.h"

#include "base/format.h"
#include "base/tagged.h"
#include "effects/battle_fx.h"
#include "game/march/refusals.h"
#include "kit/sprites.h"
#include "mapview/armies.h"
#include "mapview/home.h"
#include "mapview/object_look.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"
#include "nav/fight_spot.h"

namespace {

std::string first_word(std::string_view name) { return std::string(name.substr(0, name.find(' '))); }

std::string_view monster_face(const EnemyInfo& enemy) {
    switch (enemy.kind) {
        case ObjectKind::boss:
            return enemy.sub.empty() ? "troll" : enemy.sub.text();
        case ObjectKind::camp:
        case ObjectKind::mana:
            return is_undead(enemy.name) ? "undead" : "goblin";
        case ObjectKind::roam:
            return "raider";
        default:
            return "";
    }
}

Texture face_of(std::span<const BattleView::Leader> heroes) {
    return heroes.empty() || heroes.front().id.empty()
               ? Texture()
               : UI::face_tex(heroes.front().id.text(), Texture::When::LATER);
}

/// What the squads stand around.
void set_centre(BattleView& view) {
    const EnemyInfo& enemy = view.enemy;
    if (view.heroes_b.empty()) {
        view.name_b = enemy.name;
        view.lv_b = enemy.level;
    } else {
        view.name_b = first_word(view.heroes_b.front().name);
        view.lv_b = view.heroes_b.front().level;
    }
    view.size = enemy.kind == ObjectKind::march ? 0 : object_size(enemy.kind);
    view.race_center = enemy.race == Race::none ? Race::orcs : enemy.race;
    if (enemy.kind == ObjectKind::camp || enemy.kind == ObjectKind::roam || enemy.kind == ObjectKind::mana) {
        view.race_center = Race::orcs;
        view.tint_center = is_undead(enemy.name) ? Colour{0.7F, 0.75F, 1, 0.95F} : Colour{0.85F, 1, 0.8F};
    }
    view.face_b = face_of(view.heroes_b);
    if (const std::string_view monster = monster_face(enemy); !view.face_b && !monster.empty())
        view.face_b = UI::face_tex(monster, Texture::When::LATER);
}

/// The picture of the city at a place, around its middle.
void set_wall(BattleView& view, const MapLand& land, Vec2 at, double zoom) {
    constexpr double SAME = 0.3;
    if (at.distance(land.game.home_pos()) <= SAME) {
        const double size = MapHome::size(zoom);
        view.wall_tex = town_picture(land.game.race);
        view.wall_rect = Rect::sized(-0.5 * size, -0.54 * size, size, size);
        return;
    }
    land.kingdom.objects.visit(Rect::around(at, at).grown(SAME), [&](const MapObject& city) {
        if (city.kind != ObjectKind::player) return false;
        view.wall_tex = object_picture(city, 0);
        view.wall_rect = Rect{}.grown(object_size(ObjectKind::player) / 2);
        return true;
    });
}

/// The attackers stand around a city. Its defenders' race is known.
void set_defence(BattleView& view, const MapLand& land, Vec2 city, double ring, double zoom) {
    constexpr double NEARER = 1.3, NEAREST = 1.6;  // cells: they stand at the wall
    view.outer = SideKey::b;
    view.ring = std::max(NEAREST, ring - NEARER);
    set_wall(view, land, city, zoom);
    view.size = object_size(ObjectKind::player);
    view.race_outer = view.enemy.race == Race::none ? Race::orcs : view.enemy.race;
    view.face_b = face_of(view.heroes_b);
    view.name_b = view.heroes_b.empty() ? "Гарнизон" : first_word(view.heroes_b.front().name);
    view.lv_b = view.heroes_b.empty() ? 0 : view.heroes_b.front().level;
    view.mine_outer = false;
}

/// Whether soldiers draw closer together, as they do in the fight itself.
bool is_compact(const MapLand& land, Vec2 at, ObjectKind kind) {
    constexpr double NEAR = 12;
    std::vector<Vec2> cities{land.game.home_pos()};
    for (const MapObject* const object : land.kingdom.objects.near(at, NEAR))
        if (object->kind == ObjectKind::player) cities.push_back(object->at());
    return fight_spot::fight_compact(at, kind, cities);
}

void take_replay(BattleView& view, const Replay& replay, SideKey outer, bool is_army) {
    const bool is_swapped = outer == SideKey::b;
    view.frames = replay.frames;
    view.events = replay.events;
    BattleView::take_groups(view.ga, is_swapped ? replay.groups_b : replay.groups_a, is_army && !is_swapped);
    BattleView::take_groups(view.gb, is_swapped ? replay.groups_a : replay.groups_b);
}

Race known(Race race, Race otherwise) { return race == Race::none ? otherwise : race; }

}  // namespace

BattleView battle_views::running(const MapLand& land, const Fight& fight, double now, int figures) {
    const GameState& game = land.game;
    const BattleState& state = fight.state;
    BattleView view;
    view.frames = state.frames;
    view.events = state.log;
    view.sec = math::clamp(now - static_cast<double>(fight.start), 0, state.t + 0.99);
    BattleView::take_groups(view.ga, state.sides[0].groups);
    BattleView::take_groups(view.gb, state.sides[1].groups);
    BattleView::take_heroes(view.heroes_a, state.sides[0].heroes);
    BattleView::take_heroes(view.heroes_b, state.sides[1].heroes);
    view.take_units(state.units);
    view.enemy = fight.enemy;
    view.race_outer = game.race;
    if (!game.is_offline()) view.name_a = text::tagged(game.alliance_tag, game.pname);
    view.slots = fight.slots;
    view.ring = fight.ring;
    view.tile = land.tile;
    view.compact = fight.compact;
    if (figures > 0) view.cap_out = figures;
    set_centre(view);
    return view;
}

BattleView battle_views::former(const MapLand& land, const Report& report, double seconds, double zoom) {
    const GameState& game = land.game;
    const BattleReport& battle = *report.battle;
    const double last = static_cast<double>(battle.replay.frames.size()) - 1;
    const bool is_defence = battle.outer == SideKey::b;
    const Vec2 at = report.pos.value_or(game.home_pos());
    BattleView view;
    take_replay(view, battle.replay, is_defence ? SideKey::b : SideKey::a, !battle.army_marches.empty());
    view.sec = math::clamp(seconds, 0, last);
    view.over = seconds > last;
    view.win = report.win;
    view.why = battle.why;
    view.enemy = battle.enemy;
    view.take_units(battle.units);
    view.tile = land.tile;
    const Race mine = known(battle.my_race, game.race);
    if (battle.slots.empty()) {
        constexpr double BESIDE = 0.5;
        const Vec2 way = game.home_pos() - at;
        static std::vector<FightSlot> slot(1);
        slot.front().dir = way.length() > BESIDE ? way.normalised() : Vec2{-1, 0};
        view.slots = slot;
    } else {
        view.slots = battle.slots;
    }
    if (is_defence) {
        BattleView::take_heroes(view.heroes_a, battle.commanders_enemy);
        BattleView::take_heroes(view.heroes_b, battle.commanders_me);
        view.race_center = mine;
        set_defence(view, land, at, battle.ring, zoom);
    } else {
        BattleView::take_heroes(view.heroes_a, battle.commanders_me);
        BattleView::take_heroes(view.heroes_b, battle.commanders_enemy);
        view.race_outer = mine;
        view.ring = battle.ring;
        view.compact = is_compact(land, at, battle.enemy.kind);
        set_centre(view);
    }
    return view;
}

double battle_views::seconds_of(const FightView& fight, double now) {
    return now - fight.start - (fight.wall ? 0 : MapArmies::OTHERS_LAG);
}

BattleView battle_views::of_others(const MapLand& land, const FightView& fight, double now, double zoom) {
    const GameState& game = land.game;
    const bool is_mine = fight.uid == game.uid, is_ally = rules::is_ally(game, fight.alliance);
    const double last = static_cast<double>(fight.frames.size()) - 1, seconds = seconds_of(fight, now);
    const bool is_defence = fight.outer == SideKey::b;
    const Colour side = is_ally ? BattleFx::BLUE : BattleFx::YELLOW;
    BattleView view;
    take_replay(view, fight, is_defence ? SideKey::b : SideKey::a, fight.army);
    view.sec = math::clamp(seconds, 0, std::max(0.0, last));
    view.enemy = fight.enemy;
    view.slots = fight.slots;
    view.tile = land.tile;
    if (is_defence) {
        view.over = is_mine && seconds > last;
        view.win = fight.win;
        BattleView::take_heroes(view.heroes_a, fight.heroes_b);
        BattleView::take_heroes(view.heroes_b, fight.heroes_a);
        view.race_center = known(fight.race, game.race);
        set_defence(view, land, fight.pos, fight.ring, zoom);
        if (is_mine) return view;
        view.col_in = side;
        view.name_b = text::tagged(fight.tag, fight.name);
        return view;
    }
    BattleView::take_heroes(view.heroes_a, fight.heroes_a);
    BattleView::take_heroes(view.heroes_b, fight.heroes_b);
    view.race_outer = known(fight.race, game.race);
    view.ring = fight.ring;
    set_centre(view);
    view.compact = is_compact(land, fight.pos, fight.enemy.kind);
    view.col_out = side;
    view.name_a = text::tagged(fight.tag, fight.name);
    return view;
}

std::string battle_views::who_line(std::string_view tag, std::string_view player, std::string_view hero) {
    std::string line = text::tagged(tag, player);
    const std::string leader = first_word(hero);
    if (!leader.empty() && leader != player) line += " · " + leader;
    return line;
}

namespace {

std::string_view first_hero(std::span<const BattleView::Leader> heroes) {
    return heroes.empty() ? std::string_view() : heroes.front().name;
}

void name_field(BattleView& view, std::string_view tag, std::string_view player) {
    view.name_a = battle_views::who_line(tag, player, first_hero(view.heroes_a));
    view.name_b = battle_views::who_line(view.enemy.tag, view.enemy.name, first_hero(view.heroes_b));
    view.race_a = view.race_outer;
    view.race_b = known(view.enemy.race, Race::orcs);
}

}  // namespace

void battle_views::in_field(BattleView& view, const MapLand& land, const Fight&) {
    name_field(view, land.game.alliance_tag, land.game.pname);
    view.col_a = BattleFx::GREEN;
    view.col_b = BattleFx::RED;
}

void battle_views::in_field(BattleView& view, const MapLand& land, const FightView& fight) {
    constexpr Colour ONE = Colour::hex("3d6fe0"), OTHER = Colour::hex("e8862a");
    const auto colour = [&](Id alliance, const Colour& stranger) {
        return rules::is_ally(land.game, alliance) ? BattleFx::BLUE : stranger;
    };
    name_field(view, fight.tag, fight.name);
    view.col_a = colour(fight.alliance, ONE);
    view.col_b = colour(fight.enemy.alliance, OTHER);
}
