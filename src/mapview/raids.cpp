#include "mapview/raids.h"

#include "base/format.h"
#include "content/world.h"
#include "game/defence/raids.h"
#include "mapview/colours.h"
#include "mapview/labels.h"
#include "mapview/pictures.h"

void MapRaids::update(const MapFrame& frame) {
    item_.clear();
    if (!frame.has_pictures) return;
    for (const IncomingRaid& raid : stage_.land.game.incoming) draw(raid, frame);
}

void MapRaids::draw(const IncomingRaid& raid, const MapFrame& frame) {
    constexpr Colour WAY{1, 0.35F, 0.3F, 0.95F}, SOLDIERS{1, 0.8F, 0.8F};
    constexpr double SIDE = 110;
    const GameState& game = stage_.land.game;
    const double tile = stage_.land.tile;
    std::vector<Vec2> way = rules::incoming_path_left(game, raid, frame.now);
    if (way.empty())
        way = {raid.from.lerp(game.home_pos(), rules::incoming_k(raid, frame.now)), game.home_pos()};
    for (std::size_t i = 1; i < way.size(); ++i)
        item_.draw_dashed_line(way[i - 1] * tile, way[i] * tile, WAY, 7, 22);

    const Vec2 at = way.front() * tile;
    const AiCity* const city = data().ai_city(raid.ai);
    if (city)
        item_.draw_texture_rect(map_picture("army_" + std::string(name_of(city->race))),
                                Rect::around(at, at).grown(SIDE / 2), false, SOLDIERS);
    if (!frame.is_new) return;
    const std::string text = (city ? city->name + " · " : std::string()) + text::fmt(army_size(raid.army));
    stage_.labels.add(MapLabels::Plate{.key = MapLabels::key_of(raid.id, 5),
                                       .at = at,
                                       .text = text,
                                       .phase = {},
                                       .colour = side::ENEMY,
                                       .priority = 5});
}
