#include "server/object_texts.h"

#include "base/json_changes.h"
#include "content/data.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "server/add_item.h"

namespace {

const SharedText COMMA = std::make_shared<const std::string>(",");

/// The place of a city that is away is nobody's business.
bool is_shown(const MapObject& object) { return object.kind != ObjectKind::plot; }

/// A square among rows of `count`.
Rect square(int place, int count, double side) {
    const Vec2 corner = Vec2{static_cast<double>(place % count), static_cast<double>(place / count)} * side;
    return Rect::around(corner, corner + Vec2{side, side});
}

Fog grid_of(const Kingdom& land) {
    const int chunk = land.fog_chunk();
    return {(land.size() + chunk - 1) / chunk, chunk};
}

}  // namespace

ObjectTexts::ObjectTexts(const Kingdom& land)
    : land_(land), grid_(grid_of(land)), is_hidden_(land.map_v() >= 2) {
    land.objects.changes_since(told_at_);
}

bool ObjectTexts::is_for_all(const MapObject& object) const {
    return !is_hidden_ || traits_of(object.kind).in_fog != InFog::hidden;
}

/// Everything for all lies in one of so many times so many blocks.
constexpr int BLOCKS = 10;

int ObjectTexts::block_of(Vec2 at) const {
    const auto along = [&](double x) {
        return math::clamp(math::to_int(std::floor(x * BLOCKS / land_.size())), 0, BLOCKS - 1);
    };
    return along(at.y) * BLOCKS + along(at.x);
}

/// Forgets the texts of which something has changed.
void ObjectTexts::follow() {
    const MapObjects::Changes changes = land_.objects.changes_since(written_at_);
    if (changes.all) {
        blocks_.clear();
        chunks_.clear();
        written_in_.clear();
        return;
    }
    for (const Id id : changes.ids) {
        if (const auto written = written_in_.find(id); written != written_in_.end()) {
            // Which of the two it was in hardly matters: the other one is written again for nothing.
            blocks_.erase(written->second);
            chunks_.erase(written->second);
            written_in_.erase(written);
        }
        const MapObject* const object = land_.objects.find(id);
        if (!object) continue;
        if (is_for_all(*object))
            blocks_.erase(block_of(object->at()));
        else
            chunks_.erase(grid_.place_of(object->at()));
    }
}

ObjectTexts::News ObjectTexts::news() {
    follow();
    const MapObjects::Changes changes = land_.objects.changes_since(told_at_);
    News news{.all = changes.all};
    if (changes.all) told_.clear();
    for (const Id id : changes.ids) {
        const MapObject* const object = land_.objects.find(id);
        if (!object)
            news.removed.push_back(id), told_.erase(id);
        else if (!is_shown(*object))
            continue;
        else if (is_for_all(*object) || !data().world.rings.spawn.fog_upd)
            tell_all(news, *object);
        else
            news.explored.push_back({grid_.place_of(object->at()), json::text(*object, Form::wire)});
    }
    return news;
}

void ObjectTexts::tell_all(News& news, const MapObject& object) {
    const std::string text = json::text(object, Form::wire);
    add_item(news.for_all, text);
    std::string& told = told_[object.id];
    if (told.empty())
        add_item(news.added, text);
    else
        add_item(news.changed, json::text(object.id) + ':' + json::changes(told, text));
    told = text;
}

SharedTexts ObjectTexts::seen(const Fog& fog) {
    follow();
    SharedTexts pieces;
    for (int block = 0; block < BLOCKS * BLOCKS; ++block) add_block(pieces, block);
    if (!is_hidden_) return pieces;
    for (int chunk = 0; chunk < std::min(fog.size(), grid_.size()); ++chunk)
        if (fog.is_open(chunk)) add_chunk(pieces, chunk);
    return pieces;
}

SharedTexts ObjectTexts::in_chunks(std::span<const int> chunks) {
    follow();
    SharedTexts pieces;
    if (is_hidden_)
        for (const int chunk : chunks) add_chunk(pieces, chunk);
    return pieces;
}

void ObjectTexts::add_block(SharedTexts& pieces, int block) {
    SharedText& text = blocks_[block];
    if (!text)
        text = write(
            square(block, BLOCKS, static_cast<double>(land_.size()) / BLOCKS), block,
            [&](const MapObject& object) { return is_for_all(object) && block_of(object.at()) == block; });
    add(pieces, text);
}

void ObjectTexts::add_chunk(SharedTexts& pieces, int chunk) {
    SharedText& text = chunks_[chunk];
    if (!text)
        text = write(square(chunk, grid_.side(), grid_.chunk()), chunk, [&](const MapObject& object) {
            return !is_for_all(object) && grid_.place_of(object.at()) == chunk;
        });
    add(pieces, text);
}

template <class Belongs>
SharedText ObjectTexts::write(const Rect& area, int place, Belongs belongs) {
    std::string list;
    for (const MapObject* const object : land_.objects.in(area)) {
        if (!is_shown(*object) || !belongs(*object)) continue;
        add_item(list, json::text(*object, Form::wire));
        written_in_[object->id] = place;
    }
    return std::make_shared<const std::string>(std::move(list));
}

/// Empty pieces are left out, so that a comma stands between all.
void ObjectTexts::add(SharedTexts& pieces, const SharedText& piece) {
    if (piece->empty()) return;
    if (!pieces.empty()) pieces.push_back(COMMA);
    pieces.push_back(piece);
}
