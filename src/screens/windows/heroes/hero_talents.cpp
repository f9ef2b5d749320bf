#include "base/format.h"
#include "content/talents.h"
#include "game/heroes/actions.h"
#include "kit/ui.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/hero_views.h"

namespace {

constexpr double NODE = 74, STEP = 90;  ///< size of a node, and from one to the next
constexpr std::array TINTS{Colour::hex("e0604a"), Colour::hex("4f93ee"), Colour::hex("5fbf5a")};
constexpr Colour SPECIAL = Colour::hex("ffe08a"), GREY = Colour::hex("4a5570");

/// By what the talent makes better.
Texture effect_icon(Bonus effect) {
    const std::string_view name = name_of(effect), first = name.substr(0, name.find('_'));
    if (kind_named<TroopType>(first)) return UI::icon_tex(first);
    if (first == "all" || first == "city") return UI::icon_tex("infantry");
    if (first == "march") return UI::icon_tex("cavalry");
    if (first == "gather" || first == "loot") return UI::icon_tex("chest");
    if (first == "wounded") return UI::icon_tex("mage");
    return UI::tex("assets/sprites/ui/m_heroes.png");
}

std::string node_text(const TalentNode& node, int level) {
    const double value = node.per * std::max(level, 1);
    std::string text = node.text;
    if (const std::size_t at = text.find("{v}"); at != text.npos)
        text.replace(at, 3, hero_texts::number(node.effect == Bonus::rage_start ? value : 100 * value));
    return text;
}

void set_looks(Button& button, const Colour& fill, const Colour& rim) {
    const auto disc = [](const Colour& inside, const Colour& edge) {
        Style style = UI::box(inside, edge, NODE / 2, 4, 0);
        style.padding = {4, 0.56 * NODE, 4, 8};
        return style;
    };
    button.set_style(disc(fill, rim));
    button.set_style(ButtonState::PRESSED, disc(fill.darkened(0.3F), rim));
}

struct Branch {
    HeroId hero;
    const TalentBranch& row;
    Colour tint;
};

std::unique_ptr<Button> node_button(GameState& game, const Branch& branch, int place) {
    const TalentNode& node = branch.row.nodes.at(static_cast<std::size_t>(place));
    const int level = rules::talent_level(game, branch.hero, branch.row.id, place);
    const std::string block = rules::talent_block(game, branch.hero, branch.row.id, place);
    const bool is_special = place + 1 == std::ssize(branch.row.nodes);
    auto button = UI::button(
        text::filled("%d/%d", level, node.max),
        [&game, hero = branch.hero, id = branch.row.id, place] {
            action::learn_talent(game, hero, id, place);
        },
        18);
    button->set_min_size({NODE, NODE});
    button->set_align(Align::CENTER, Align::CENTER);
    button->set_name(text::filled("Talent_%s_%d", branch.row.id.text(), place));
    const Colour fill = level > 0 ? branch.tint.darkened(0.45F) : Colour::hex("1a2238");
    set_looks(*button, fill, is_special ? UI::GOLD : level > 0 || block.empty() ? branch.tint : GREY);
    Image& icon = button->add(UI::image(effect_icon(node.effect), {34, 34}));
    icon.place({0.5, 0, 0.5, 0}, {-17, 9, 17, 43});
    if (level == 0 && !block.empty()) icon.item().set_tint(WHITE.with_alpha(0.45F));
    UI::why(*button, block);
    return button;
}

std::unique_ptr<Row> node_row(GameState& game, const Branch& branch, int place) {
    const TalentNode& node = branch.row.nodes.at(static_cast<std::size_t>(place));
    const int level = rules::talent_level(game, branch.hero, branch.row.id, place);
    const bool is_special = place + 1 == std::ssize(branch.row.nodes);
    auto words =
        UI::expand(UI::vbox({UI::label(node.name, 18, is_special ? SPECIAL : UI::CREAM, true),
                             UI::label(node_text(node, level), 18, level > 0 ? UI::GREEN : UI::DIM, true)},
                            0));
    words->set_align(Align::FILL, Align::CENTER);
    auto row = UI::hbox({node_button(game, branch, place), std::move(words)}, 8);
    row->set_min_size({0, STEP});
    return row;
}

/// From each node to the next, lit as far as the branch has grown.
void draw_links(Item& item, const std::vector<bool>& lit, const Colour& tint) {
    for (std::size_t i = 1; i < lit.size(); ++i) {
        const double from = STEP * (static_cast<double>(i) - 0.5);
        item.draw_line({NODE / 2, from}, {NODE / 2, from + STEP}, lit[i] ? tint : GREY, 7);
    }
}

std::unique_ptr<Control> branch_column(GameState& game, const Branch& branch) {
    auto nodes = UI::vbox({}, 0);
    std::vector<bool> lit;
    for (int i = 0; i < std::ssize(branch.row.nodes); ++i) {
        nodes->add(node_row(game, branch, i));
        lit.push_back(rules::talent_level(game, branch.hero, branch.row.id, i) > 0);
    }
    nodes->set_drawing([lit, tint = branch.tint](Item& item, Vec2) { draw_links(item, lit, tint); });
    auto title = UI::title(std::string(branch.row.id.text()), 24, branch.tint.lightened(0.35F));
    title->set_text_align(Align::CENTER, Align::BEGIN);
    return UI::expand(
        UI::card(UI::vbox({std::move(title), std::move(nodes)}, 4), UI::NAVY_CARD, branch.tint.faded(0.6F)));
}

}  // namespace

void add_talents(Body& body, Column& column, const Hero& hero) {
    GameState& game = body.game;
    const int used = rules::talent_used(game, hero.id), left = rules::talent_points(game, hero.id) - used;
    auto reset = UI::button(
        "Сбросить", [&game, id = hero.id] { action::reset_talents(game, id); }, 22, 170);
    reset->set_name("TalentReset");
    UI::why(*reset, used > 0 ? "" : "Ни один талант ещё не изучен");
    column.add(
        UI::hbox({UI::expand(UI::label(text::filled("Свободных очков: %d (очко за каждый уровень)", left), 22,
                                       left > 0 ? UI::GREEN : UI::DIM, true)),
                  std::move(reset)}));
    Row& branches = column.add(UI::hbox({}, 8));
    std::size_t place = 0;
    for (const TalentBranch* const row : rules::hero_branches(hero.id))
        branches.add(branch_column(game, {hero.id, *row, TINTS.at(place++ % TINTS.size())}));
}
