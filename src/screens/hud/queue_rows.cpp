#include "screens/hud/queue_rows.h"

#include <algorithm>

#include "base/format.h"
#include "content/research.h"
#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/march/marches.h"
#include "game/march/status.h"
#include "kit/ui.h"

namespace {

constexpr std::string_view SEPARATOR = " · ";

/// With what is known of its time.
QueueRow row(const GameState& game, QueueKind kind, const QueueEntry& entry, std::string text) {
    const auto start = static_cast<double>(entry.start), end = static_cast<double>(entry.end);
    return {.kind = kind,
            .building = {},
            .text = std::move(text),
            .left = end - game.sys_time(),
            .share = math::clamp((game.sys_time() - start) / std::max(1.0, end - start), 0, 1)};
}

std::string grouped(std::int64_t count) { return text::fmt(static_cast<double>(count)); }

}  // namespace

std::string QueueRow::line() const {
    return left >= 0 ? text + std::string(SEPARATOR) + ::text::fmt_time(left) : text;
}

std::vector<QueueRow> queue_rows(const GameState& game, bool with_builds) {
    std::vector<QueueRow> rows;
    if (with_builds)
        for (const BuildEntry& entry : game.build_queue) {
            rows.push_back(
                row(game, QueueKind::build, entry,
                    text::filled("%s → %d", data().building_name(entry.key, game.race), entry.level)));
            rows.back().building = entry.key;
        }
    for (const TrainEntry& entry : game.train_queue) {
        rows.push_back(row(
            game, QueueKind::train, entry,
            text::filled("%s × %s", data().troop_name(entry.key.type, game.race), text::fmt(entry.count))));
        rows.back().building = entry.building;
        rows.back().troop = entry.key.type;
    }
    if (!game.heal_queue.empty())
        rows.push_back(row(game, QueueKind::heal, game.heal_queue,
                           "Лечение × " + grouped(rules::troops_total(game.heal_queue.troops))));
    if (!game.research_queue.empty()) {
        const ResearchItem* const item = data().research_item(game.research_queue.id);
        rows.push_back(row(game, QueueKind::research, game.research_queue,
                           item ? item->name : std::string("Исследование")));
    }
    return rows;
}

Texture queue_icon(const GameState& game, const QueueRow& row) {
    switch (row.kind) {
        case QueueKind::build:
            return UI::tex("assets/sprites/ui/m_build.png");
        case QueueKind::train:
            return UI::icon_tex(name_of(row.troop));
        case QueueKind::heal:
            return UI::building_tex(game.race, "hospital");
        case QueueKind::research:
            return UI::tex("assets/sprites/ui/m_research.png");
    }
    return {};
}

MarchLines march_lines(const GameState& game, const March& march, FightCounts& counts) {
    const std::string status = rules::march_status(game, march);
    const std::size_t at = status.find(SEPARATOR);
    MarchLines lines{status.substr(0, at), at == status.npos ? "" : status.substr(at + SEPARATOR.size())};
    if (march.kind == MarchKind::scout) return lines;
    if (!lines.detail.empty()) lines.detail += SEPARATOR;
    lines.detail += text::fmt(std::floor(counts.soldiers(game, march))) + " бойцов";
    return lines;
}

Colour phase_colour(MarchPhase phase) {
    switch (phase) {
        case MarchPhase::out:
        case MarchPhase::srv:
            return Colour::hex("8fe08a");
        case MarchPhase::fight:
        case MarchPhase::fight_join:
            return Colour::hex("ff6a5a");
        case MarchPhase::work:
            return Colour::hex("e7c46a");
        case MarchPhase::back:
            return Colour::hex("7fc4ff");
        case MarchPhase::idle:
            return Colour::hex("b8b8c8");
        case MarchPhase::garrison:
            return Colour::hex("b58cff");
        case MarchPhase::rally:
            return Colour::hex("ffa040");
    }
    return UI::EDGE;
}

std::string armies_text(const GameState& game) {
    const int out = rules::armies_out(game), slots = rules::march_slots(game);
    if (game.marches.empty() && slots <= 1) return "";
    return text::filled("Отряды %d / %d", out, std::max(out, slots));
}
