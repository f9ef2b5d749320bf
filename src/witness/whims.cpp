#include "witness/whims.h"

#include "content/game.h"
#include "content/heroes.h"
#include "content/skills.h"
#include "game/actions.h"
#include "game/city/speedups.h"
#include "game/heroes/skill_hall.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/routes.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "game/progress/expeditions.h"
#include "game/progress/ruler.h"
#include "game/progress/shop.h"
#include "kingdom/kingdom.h"
#include "players/errands.h"

namespace {

template <class List>
const auto& any_of(const List& list, Random& luck) {
    return *(std::begin(list) + static_cast<std::ptrdiff_t>(luck.bits() % std::size(list)));
}

HeroId own_hero(const GameState& game, Random& luck) {
    return game.heroes.empty() ? HeroId() : any_of(game.heroes, luck).first;
}
HeroId any_hero(const GameState& game, Random& luck) {
    return luck.chance(0.5) ? own_hero(game, luck) : any_of(data().heroes, luck).id;
}
CardId any_card(const GameState& game, Random& luck) {
    return game.skills.empty() ? any_of(data().cards, luck).id : any_of(game.skills, luck).first;
}
Id any_march(const GameState& game, Random& luck) {
    return game.marches.empty() ? Id() : Id(any_of(game.marches, luck).id);
}
/// One with which it can be done, or now and then any.
Id march_that(const GameState& game, Random& luck, bool (*can)(const March&)) {
    if (luck.chance(0.1)) return any_march(game, luck);
    std::vector<Id> fit;
    for (const March& march : game.marches)
        if (can(march)) fit.push_back(march.id);
    return fit.empty() ? Id() : any_of(fit, luck);
}
bool can_retreat(const March& march) {
    const bool leads_rally = march.kind == MarchKind::rally_go && march.phase == MarchPhase::out;
    return march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join || leads_rally;
}
Vec2 place_nearby(const GameState& game, Random& luck) {
    const double angle = luck.real() * math::TAU, distance = luck.real(3, 25);
    return game.home_pos() + Vec2::at_angle(angle) * distance;
}

/// The nearest objects that are there.
std::vector<const MapObject*> objects_nearby(const GameState& game) {
    constexpr std::size_t MOST = 25;
    constexpr double FAR = 40;
    std::vector<const MapObject*> found;
    for (const MapObject* const object : game.kingdom->objects.near(game.home_pos(), FAR))
        if (object->uid != game.uid && rules::obj_alive(*object)) found.push_back(object);
    std::ranges::stable_sort(found, {},
                             [&](const MapObject* object) { return object->at().distance(game.home_pos()); });
    if (found.size() > MOST) found.resize(MOST);
    return found;
}

MarchKind order_for(ObjectKind kind) {
    if (kind == ObjectKind::ruins) return MarchKind::ruins;
    return kind == ObjectKind::node || kind == ObjectKind::mana ? MarchKind::gather : MarchKind::attack;
}

bool walk(GameState& game, Random& luck) {
    const HeroId hero = errands::free_hero(game);
    const Vec2 place = place_nearby(game, luck);
    return !hero.empty() && action::send_march(game, MarchTarget(), errands::army_for(game, hero, 0.1),
                                               OrNone<HeroId>(hero), MarchKind::move, OrderPoint(place));
}

bool attack_anything(GameState& game, Random& luck) {
    const auto objects = objects_nearby(game);
    if (objects.empty()) return false;
    const MapObject& object = *any_of(objects, luck);
    const MarchTarget target = object.id;
    const MarchKind order = order_for(object.kind);
    const double share = luck.real(0.02, 0.6);
    const bool stays = luck.chance(0.3);
    // Some go with two armies, of which the second joins the fight of the first.
    bool has_sent = false;
    for (int armies = luck.chance(0.5) ? 2 : 1; armies > 0; --armies) {
        const HeroId hero = errands::free_hero(game);
        has_sent |= !hero.empty() &&
                    action::send_march(game, target, errands::army_for(game, hero, share),
                                       OrNone<HeroId>(hero), order, OrderPoint(), OrNone<HeroId>(), stays);
    }
    return has_sent;
}

bool redirect(GameState& game, Random& luck) {
    const Id march = march_that(game, luck, [](const March& each) { return each.kind != MarchKind::scout; });
    const auto objects = objects_nearby(game);
    if (march.empty()) return false;
    if (objects.empty() || luck.chance(0.4))
        return static_cast<bool>(action::redirect(game, march, MarchTarget(), MarchKind::move,
                                                  OrderPoint(place_nearby(game, luck))));
    const MapObject& object = *any_of(objects, luck);
    return static_cast<bool>(action::redirect(game, march, object.id, order_for(object.kind)));
}

/// One of the nearest that he can reach.
bool fight_behemoth(GameState& game, Random& luck) {
    constexpr std::size_t MOST = 5;
    const Vec2 home = game.home_pos();
    std::vector<const MapObject*> bosses;
    for (const MapObject* const boss : game.kingdom->objects.of(ObjectKind::boss))
        if (rules::obj_alive(*boss) && rules::ring_block_to(game, home, boss->at(), boss->id).empty())
            bosses.push_back(boss);
    std::ranges::stable_sort(bosses, {}, [&](const MapObject* boss) { return boss->at().distance(home); });
    if (bosses.size() > MOST) bosses.resize(MOST);
    if (bosses.empty() || errands::free_hero(game).empty()) return false;
    const MapObject& boss = *any_of(bosses, luck);
    std::vector<SquadOrder> squads;
    for (const auto& [id, record] : game.heroes)
        if (static_cast<int>(squads.size()) < rules::rally_size(boss) && !rules::hero_busy(game, id))
            squads.push_back({OrNone<HeroId>(id), errands::army_for(game, id, 0.2)});
    return static_cast<bool>(action::send_rally(game, boss.id, squads));
}

bool halt(GameState& game, Random& luck) {
    const Id march = march_that(game, luck, rules::can_halt);
    return !march.empty() && action::halt(game, march);
}

bool retreat(GameState& game, Random& luck) {
    const Id march = march_that(game, luck, can_retreat);
    return !march.empty() && action::retreat(game, march);
}

bool recall(GameState& game, Random& luck) {
    const Id march = any_march(game, luck);
    return !march.empty() && action::recall(game, march);
}

bool draw_cards(GameState& game, Random& luck) {
    const bool is_free = rules::free_today(game);
    const int count = is_free || luck.chance(0.5) ? 1 : 10;
    return rules::skill_summon_why(game, count, is_free).empty() &&
           action::skill_summon(game, count, is_free);
}

bool wear_card(GameState& game, Random& luck) {
    const HeroId hero = own_hero(game, luck);
    const int slot = luck.whole(0, 2);
    const CardId card = any_card(game, luck);
    if (luck.chance(0.2))
        return rules::skill_unequip_why(game, hero, slot).empty() && action::skill_unequip(game, hero, slot);
    return rules::skill_equip_why(game, hero, slot, card).empty() &&
           action::skill_equip(game, hero, slot, card);
}

bool raise_card(GameState& game, Random& luck) {
    const CardId card = any_card(game, luck);
    if (rules::skill_upgrade_why(game, card).empty())
        return static_cast<bool>(action::skill_upgrade(game, card));
    return rules::skill_book_why(game, card, 1).empty() && action::skill_book(game, card);
}

bool wear_artifact(GameState& game, Random& luck) {
    const HeroId hero = own_hero(game, luck);
    const ArtifactId artifact = any_of(data().artifacts, luck).id;
    if (luck.chance(0.3))
        return rules::can_upgrade_artifact(game, artifact) && action::upgrade_artifact(game, artifact);
    const OrNone<ArtifactId> worn = luck.chance(0.2) ? OrNone<ArtifactId>() : OrNone<ArtifactId>(artifact);
    return rules::can_equip_artifact(game, hero, worn) && action::equip_artifact(game, hero, worn);
}

bool trade_shards(GameState& game, Random& luck) {
    const HeroId hero = any_hero(game, luck);
    const int count = luck.whole(1, 5);
    return action::hero_unlock(game, hero) || action::hero_exchange(game, hero, count) ||
           action::hero_melt(game, hero, count);
}

bool forget_talents(GameState& game, Random& luck) {
    const HeroId hero = own_hero(game, luck);
    return rules::talent_used(game, hero) > 0 && action::reset_talents(game, hero);
}

bool look_different(GameState& game, Random& luck) {
    const std::vector<Id> faces = rules::avatars_open(game), frames = rules::frames_open(game);
    if (faces.empty() || frames.empty()) return false;
    const Id face = any_of(faces, luck), frame = any_of(frames, luck);
    return static_cast<bool>(action::set_avatar(game, face, frame));
}

bool shop(GameState& game, Random& luck) {
    if (luck.chance(0.5)) {
        const Id item = any_of(EXP_SHOP, luck).id;
        return rules::exp_buy_block(game, item).empty() && action::exp_buy(game, item);
    }
    const auto offers = rules::shop_offers(game);
    if (offers.empty()) return false;
    const ShopItemId item = any_of(offers, luck)->id;
    return rules::buy_block(game, item).empty() && action::buy(game, item);
}

/// Other work than building, for which players use most of their speedups.
bool hurry(GameState& game, Random& luck) {
    constexpr std::array SIZES{Speedup::min_5, Speedup::min_15, Speedup::min_60};
    constexpr std::array QUEUES{QueueKind::train, QueueKind::heal, QueueKind::research};
    const QueueKind queue = any_of(QUEUES, luck);
    const Speedup size = any_of(SIZES, luck);
    if (queue == QueueKind::train && game.train_queue.empty()) return false;
    const OrNone<BuildingId> place =
        queue == QueueKind::train ? any_of(game.train_queue, luck).building : BuildingId();
    return rules::queue_ref(game, queue, place) && action::use_speedup(game, queue, place, size);
}

bool read_report(GameState& game, Random& luck) {
    return !game.reports.empty() && action::mark_read(game, Id(any_of(game.reports, luck).id));
}

constexpr bool (*WHIMS[])(GameState&, Random&) = {
    walk,
    attack_anything,
    redirect,
    fight_behemoth,
    save_preset,
    draw_cards,
    wear_card,
    raise_card,
    wear_artifact,
    trade_shards,
    forget_talents,
    look_different,
    shop,
    hurry,
    read_report,
    [](GameState& game, Random&) { return static_cast<bool>(action::collect_all(game)); },
    [](GameState& game, Random&) { return static_cast<bool>(action::extinguish(game)); },
    [](GameState& game, Random&) { return game.shield_until > game.now() && action::drop_shield(game); },
    halt,
    retreat,
    recall,
};

}  // namespace

bool save_preset(GameState& game, Random& luck) {
    const int place = luck.whole(0, 4);
    const HeroId hero = own_hero(game, luck);
    return static_cast<bool>(action::save_preset(game, place, OrNone<HeroId>(hero), OrNone<HeroId>(),
                                                 errands::army_for(game, hero, 0.2)));
}

bool follow_whim(GameState& game, Random& luck) { return any_of(WHIMS, luck)(game, luck); }

bool flee(GameState& game, Random& luck) {
    return std::ranges::any_of(game.marches, can_retreat) && retreat(game, luck);
}

bool back_up(GameState& game, Random& luck) {
    const auto attacks = [](const March& march) {
        const bool is_under_way = march.phase == MarchPhase::out || march.phase == MarchPhase::fight;
        return march.kind == MarchKind::attack && is_under_way;
    };
    const HeroId hero = errands::free_hero(game);
    if (hero.empty() || std::ranges::none_of(game.marches, attacks)) return false;
    const March* const first = rules::march_by_id(game, march_that(game, luck, attacks));
    if (!first || first->target.empty()) return false;
    const MarchTarget target = first->target;
    return static_cast<bool>(action::send_march(game, target, errands::army_for(game, hero, 0.2),
                                                OrNone<HeroId>(hero), MarchKind::attack));
}
