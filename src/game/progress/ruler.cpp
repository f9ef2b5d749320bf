#include "game/progress/ruler.h"

#include "base/text.h"
#include "content/races.h"
#include "game/city/buildings.h"
#include "game/heroes/forces.h"
#include "game/heroes/heroes.h"
#include "game/progress/ruler_name.h"
#include "game/progress/shop.h"
#include "kingdom/map_object.h"

namespace {

const std::array<Id, 1> FRAME_IDS{"bronze"};

Id avatar_of(HeroId hero) { return Id("h:" + std::string(hero.text())); }

}  // namespace

std::vector<Id> rules::avatars_open(const GameState& state) {
    std::vector<Id> open;
    for (const auto& [id, record] : state.heroes) open.push_back(avatar_of(id));
    return open;
}

std::vector<Id> rules::frames_open(const GameState& state) {
    std::vector<Id> open{Id()};
    for (const Id owned : state.daily.cosmetics)
        if (std::ranges::count(FRAME_IDS, owned) > 0) open.push_back(owned);
    return open;
}

bool rules::can_set_avatar(const GameState& state, Id avatar, Id frame) {
    const std::vector<Id> avatars = avatars_open(state), frames = frames_open(state);
    return std::ranges::count(avatars, avatar) > 0 && std::ranges::count(frames, frame) > 0;
}

RulerLook rules::ruler_prof(const GameState& state) {
    const std::vector<Id> avatars = avatars_open(state), frames = frames_open(state);
    RulerLook look{state.profile.avatar, state.profile.frame.value_or(Id())};
    if (std::ranges::count(avatars, look.avatar) == 0)
        look.avatar = state.has_game() ? avatar_of(data().races[state.race].start_hero) : Id();
    if (!state.profile.frame || std::ranges::count(frames, look.frame) == 0)
        look.frame = std::ranges::count(frames, FRAME_IDS[0]) > 0 ? FRAME_IDS[0] : Id();
    return look;
}

bool rules::set_avatar(GameState& state, Id avatar, Id frame) {
    if (!can_set_avatar(state, avatar, frame)) return false;
    state.profile.avatar = avatar;
    state.profile.frame = frame;
    state.commit();
    return true;
}

std::string rules::rename(GameState& state, std::string_view written) {
    const std::string name = text::trim(written);
    if (std::string why = name_check(name); !why.empty()) return why;
    if (!state.is_offline()) return "Смена имени в королевстве — через сервер";
    if (state.profile.renames > 0) return "Следующая смена имени — за свиток, его пока нет в игре";
    state.pname = name;
    ++state.profile.renames;
    state.profile.name_at = state.now();
    state.commit();
    return "";
}

PublicProfile rules::public_profile(const GameState& state) {
    const RulerLook look = ruler_prof(state);
    PublicProfile profile{.uid = state.uid,
                          .name = state.pname.empty() ? "Правитель" : state.pname,
                          .race = state.race,
                          .tag = state.alliance_tag,
                          .alliance = state.alliance,
                          .power = power(state),
                          .town_hall = building_level(state, TOWN_HALL),
                          .vip = vip_level(state),
                          .avatar = look.avatar,
                          .frame = look.frame,
                          .kill_points = state.stats.get(Counter::kp),
                          .kills = state.stats.kill,
                          .killed = state.stats.get(Counter::killed),
                          .dead = state.stats.get(Counter::dead),
                          .pvp_wins = math::to_int(state.stats.get(Counter::pvp_wins)),
                          .map = state.map_id};
    for (const auto& [id, record] : state.heroes) {
        const auto hero = own_hero(state, id);
        if (!hero || hero->level <= profile.best_level) continue;
        profile.best = id;
        profile.best_level = hero->level;
    }
    return profile;
}

PublicProfile rules::seen_profile(const MapObject& city) {
    return {.uid = city.uid,
            .name = city.name.empty() ? "Правитель" : city.name,
            .race = city.race,
            .tag = city.tag,
            .alliance = city.alliance,
            .power = math::to_int(city.power),
            .town_hall = std::max(1, city.level),
            .avatar = city.avatar,
            .frame = city.frame,
            .source = PublicProfile::Source::city};
}
