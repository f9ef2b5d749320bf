#include "screens/windows/army/parts.h"

#include "base/format.h"
#include "base/text.h"
#include "content/heroes.h"
#include "content/table.h"
#include "content/troops.h"
#include "game/city/hospital.h"
#include "game/march/marches.h"
#include "kit/ui.h"

std::vector<TroopLine> troop_lines(const Army& army, Race race) {
    bool tells_tiers = false;
    for (const auto& [troop, count] : army) tells_tiers = tells_tiers || troop.tier > 1;
    std::vector<TroopLine> lines;
    for (const auto& [troop, count] : army) {
        if (count < 1) continue;
        std::string name =
            race == Race::none ? data().troops.units[troop.type].name : data().troop_name(troop.type, race);
        if (tells_tiers) name += " " + std::string(static_cast<std::size_t>(troop.tier), 'I');
        lines.push_back({troop.type, std::move(name), count});
    }
    return lines;
}

std::unique_ptr<Control> UI::army_lines(const Army& army, Race race, double size) {
    auto flow = std::make_unique<Flow>(Vec2{24, 6});
    for (const TroopLine& line : troop_lines(army, race))
        flow->add(hbox({troop_icon(line.type, 34),
                        label(text::filled("%s: %s", line.name, text::fmt(line.count)), size)},
                       6));
    return flow;
}

std::unique_ptr<Label> UI::text_line(std::string text, const Colour& color, double size) {
    return label(std::move(text), size, color, true);
}

std::unique_ptr<Label> UI::march_line(const GameState& game, Id march,
                                      std::string (*tell)(const GameState&, const March&), double size,
                                      const Colour& colour) {
    auto made = label("", size, colour, true);
    const auto show = [&game, march, tell, &line = *made] {
        const March* const now = rules::march_by_id(game, march);
        line.set_text(now ? tell(game, *now) : "Отряд вернулся в город");
    };
    show();
    made->every(0.5, show);
    return made;
}

std::string building_word(BuildingId key, Race race) {
    return text::lower(data().building_name(key, race == Race::none ? Race::humans : race));
}

std::string full_hospital_text(const GameState& game) {
    return game.bw(text::filled("Госпиталь полон — раненые будут гибнуть (%s / %s мест)",
                                text::fmt(static_cast<double>(rules::hosp_used(game))),
                                text::fmt(rules::hospital_capacity(game))));
}

std::string hero_word(HeroId hero, std::string_view otherwise) {
    const Hero* const row = data().hero(hero);
    return std::string(row ? row->short_name() : otherwise);
}

std::string cell_text(Vec2 cell) {
    return text::filled("клетка %d, %d", static_cast<int>(cell.x), static_cast<int>(cell.y));
}
