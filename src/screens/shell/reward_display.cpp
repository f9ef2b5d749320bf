#include "screens/shell/reward_display.h"

#include <cmath>

#include "base/format.h"
#include "content/heroes.h"
#include "content/quests.h"
#include "content/resources.h"
#include "game/state.h"
#include "kit/ui.h"

namespace {

constexpr Colour CAPTION = Colour::hex("fff2b0");

/// Things of which a reward holds a number. `%d` in the caption is that number.
struct Counted {
    RewardKind kind;
    const char* icon;
    text::Sentence<int> text;
    const char* name;
    bool grouped = false;  ///< the big number is a sum, not "×3"
};
constexpr Counted COUNTED[] = {
    {RewardKind::speedup_5, "speedup", "5 мин × %d", "Ускоритель 5 мин"},
    {RewardKind::speedup_15, "speedup", "15 мин × %d", "Ускоритель 15 мин"},
    {RewardKind::speedup_60, "speedup", "60 мин × %d", "Ускоритель 60 мин"},
    {RewardKind::medal, "medal", "×%d", "Медали героя"},
    {RewardKind::token_epic, "medal", "×%d", "Общие знаки эпических героев"},
    {RewardKind::token_legendary, "medal", "×%d", "Общие знаки легендарных героев"},
    {RewardKind::key_silver, "key_silver", "ключ ×%d", "Серебряный ключ"},
    {RewardKind::key_gold, "key_gold", "ключ ×%d", "Золотой ключ"},
    {RewardKind::gems, "gems", "%d самоцв.", "Самоцветы", true},
    {RewardKind::exp_coins, "chest", "%d жет.", "Жетоны опыта", true},
    {RewardKind::skill_scroll, "chest", "свиток ×%d", "Свиток умений"},
    {RewardKind::skill_book, "chest", "книга ×%d", "Книга умений"},
};

std::optional<ShownReward> shown(const GameState& game, const RewardPart& part) {
    if (const auto res = resource_of(part.kind)) {
        const std::string amount = text::fmt(part.amount);
        return ShownReward{UI::icon_tex(name_of(*res)), amount, data().resources.resources[*res].name,
                           amount};
    }
    for (const Counted& row : COUNTED) {
        if (row.kind != part.kind) continue;
        const int count = math::to_int(part.amount);
        return ShownReward{UI::icon_tex(row.icon), text::filled(row.text, count), row.name,
                           row.grouped ? text::fmt(count) : text::filled("×%d", count)};
    }
    switch (part.kind) {
        case RewardKind::skill_card:
            return ShownReward{UI::icon_tex("chest"), "карта умения", "Карта умения", "×1"};
        case RewardKind::second_queue:
            return ShownReward{UI::icon_tex("quest"), "вторая очередь", "Стройка", "2-я очередь"};
        case RewardKind::troops: {
            double total = 0;
            for (const auto& [troop, count] : part.troops) total += math::to_int<std::int64_t>(count);
            const std::string amount = text::fmt(total);
            return ShownReward{UI::unit_tex(game.race, TroopType::infantry), amount + " бойцов", "Войска",
                               amount};
        }
        case RewardKind::artifact: {
            const Artifact* const artifact = data().artifact(part.id);
            const Texture icon = UI::icon_tex("art_" + std::string(part.id.text()));
            if (!artifact || !icon) return {};
            return ShownReward{icon, artifact->name, "Артефакт", artifact->name};
        }
        default:
            return {};
    }
}

std::string map_picture(const QuestTask& task) {
    if (task.type == TaskType::defeat_camp) return "goblin_camp1";
    if (task.type == TaskType::boss) return "troll";
    if (task.type == TaskType::raid_ai) return "ai_raider";
    if (task.type == TaskType::ruins) return "ruins";
    if (task.type != TaskType::gathered) return "";
    if (task.res.only == Resource::mana) return "mana_spring";
    return "node_" + std::string(name_of(task.res.only.value_or(Resource::food)));
}

std::string ui_picture(TaskType type) {
    if (type == TaskType::scout) return "scout";
    if (type == TaskType::hero_level) return "heroes";
    if (type == TaskType::power) return "upgrade";
    if (type == TaskType::alliance) return "alliance";
    return "";
}

}  // namespace

std::vector<ShownReward> reward_parts(const GameState& game, const Reward& reward) {
    std::vector<ShownReward> parts;
    for (const RewardPart& part : reward)
        if (auto one = shown(game, part)) parts.push_back(std::move(*one));
    return parts;
}

ShownReward shown_shards(HeroId hero, int count) {
    const Hero* const row = data().hero(hero);
    return {UI::face_tex(hero.text()), text::filled("знаки ×%d", count),
            "Знаки героя " + (row ? row->name : std::string(hero.text())), ""};
}

std::unique_ptr<Flow> UI::reward_icons(const GameState& game, const Reward& reward, bool faded, double size) {
    constexpr double BESIDE = 22, LETTERS = 0.31;  // of the size
    auto row = std::make_unique<Flow>(Vec2{6, 4});
    for (const ShownReward& part : reward_parts(game, reward)) {
        auto picture = image(part.icon, {size, size});
        picture->set_align(Align::CENTER, Align::BEGIN);
        auto caption = outlined(part.text, std::floor(LETTERS * size), CAPTION);
        caption->set_text_align(Align::CENTER, Align::CENTER);
        auto cell = vbox({std::move(picture), std::move(caption)}, 2);
        cell->set_min_size({size + BESIDE, 0});
        if (faded) cell->item().set_tint({1, 1, 1, 0.45F});
        row->add(std::move(cell));
    }
    return row;
}

Texture UI::quest_icon(const GameState& game, const QuestTask& task) {
    if (task.type == TaskType::building)
        return building_tex(game.race, task.key.empty() ? Id("town_hall") : Id(task.key));
    if (task.type == TaskType::defend) return building_tex(game.race, "wall");
    if (task.type == TaskType::collect) return icon_tex("food");
    if (task.type == TaskType::trained) return icon_tex("infantry");
    if (const std::string name = map_picture(task); !name.empty())
        return tex(text::filled("assets/sprites/map/m_%s.png", name));
    if (const std::string name = ui_picture(task.type); !name.empty())
        return tex(text::filled("assets/sprites/ui/m_%s.png", name));
    return icon_tex("quest");
}
