#include "server/object_texts.h"

#include "base/json_writer.h"

namespace {

/// What everybody sees, whatever he has explored.
constexpr ObjectKind FOR_ALL[] = {ObjectKind::gate,  ObjectKind::holy,   ObjectKind::boss,
                                  ObjectKind::ai,    ObjectKind::shrine, ObjectKind::fort,
                                  ObjectKind::afort, ObjectKind::player, ObjectKind::flag};

const SharedText COMMA = std::make_shared<const std::string>(",");

void add_item(std::string& list, const MapObject& object) {
    if (!list.empty()) list += ',';
    list += json::text(object, Form::wire);
}

SharedText shared(std::string text) { return std::make_shared<const std::string>(std::move(text)); }

Fog grid_of(const Kingdom& land) {
    const int chunk = land.fog_chunk();
    return {(land.size() + chunk - 1) / chunk, chunk};
}

}  // namespace

ObjectTexts::ObjectTexts(const Kingdom& land)
    : land_(land), grid_(grid_of(land)), is_hidden_(land.map_v() >= 2) {
    land.objects.changes_since(place_);
}

bool ObjectTexts::is_for_all(const MapObject& object) const {
    return !is_hidden_ || std::ranges::find(FOR_ALL, object.kind) != std::end(FOR_ALL);
}

ObjectTexts::News ObjectTexts::news() {
    News news;
    const MapObjects::Changes changes = land_.objects.changes_since(place_);
    if (changes.all) {
        for_all_.reset();
        chunks_.clear();
        written_in_.clear();
        news.all = true;
        return news;
    }
    for (const Id id : changes.ids) {
        const MapObject* const object = land_.objects.find(id);
        const auto written = written_in_.find(id);
        if (written != written_in_.end()) {
            chunks_.erase(written->second);
            written_in_.erase(written);
        }
        if (!object) {
            for_all_.reset();
            news.removed.push_back(id);
        } else if (is_for_all(*object)) {
            for_all_.reset();
            add_item(news.for_all, *object);
        } else {
            const int chunk = grid_.place_of(object->at());
            chunks_.erase(chunk);
            news.explored.push_back({chunk, json::text(*object, Form::wire)});
        }
    }
    return news;
}

SharedTexts ObjectTexts::seen(const Fog& fog) {
    if (!for_all_) {
        std::string text;
        if (is_hidden_) {
            for (const ObjectKind kind : FOR_ALL)
                for (const MapObject* const object : land_.objects.of(kind)) add_item(text, *object);
        } else {
            for (const MapObject& object : land_.objects) add_item(text, object);
        }
        for_all_ = shared(std::move(text));
    }
    SharedTexts pieces;
    add(pieces, for_all_);
    if (!is_hidden_) return pieces;
    for (int chunk = 0; chunk < std::min(fog.size(), grid_.size()); ++chunk)
        if (fog.is_open(chunk)) add_chunk(pieces, chunk);
    return pieces;
}

SharedTexts ObjectTexts::in_chunks(std::span<const int> chunks) {
    SharedTexts pieces;
    if (is_hidden_)
        for (const int chunk : chunks) add_chunk(pieces, chunk);
    return pieces;
}

void ObjectTexts::add_chunk(SharedTexts& pieces, int chunk) {
    SharedText& text = chunks_[chunk];
    if (!text) {
        const int side = grid_.side();
        const Vec2 corner =
            Vec2{static_cast<double>(chunk % side), static_cast<double>(chunk / side)} * grid_.chunk();
        const Vec2 size = Vec2{1, 1} * grid_.chunk();
        std::string list;
        for (const MapObject* const object : land_.objects.in(Rect::around(corner, corner + size))) {
            if (is_for_all(*object) || grid_.place_of(object->at()) != chunk) continue;
            add_item(list, *object);
            written_in_[object->id] = chunk;
        }
        text = shared(std::move(list));
    }
    add(pieces, text);
}

/// Empty pieces are left out, so that a comma stands between all.
void ObjectTexts::add(SharedTexts& pieces, const SharedText& piece) {
    if (piece->empty()) return;
    if (!pieces.empty()) pieces.push_back(COMMA);
    pieces.push_back(piece);
}
