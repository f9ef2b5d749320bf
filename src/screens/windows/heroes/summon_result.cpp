/*
 * Shows what chests have given, as a card or as a line of text. summon_result sends one row to
 * single and more to several; both look for a new hero to put at the head, with rays and sparks,
 * and take the rest from the summary or the grid. Pictures come from prizes, which turns a row
 * into a portrait or into icons of its rewards. All the effects that play once are timed from the
 * moment the draws were shown, not from when the controls were made, so a card that is built again
 * in the middle goes on from there.
 */
#include "base/format.h"
#include "base/text.h"
#include "content/heroes.h"
#include "engine/frames.h"
#include "engine/particles.h"
#include "game/heroes/heroes.h"
#include "game/heroes/summons.h"
#include "game/progress/rewards.h"
#include "kit/gfx_textures.h"
#include "kit/ui.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/reveal.h"
#include "screens/windows/heroes/summon_views.h"

namespace {

constexpr std::size_t COLUMNS = 5;
// Indexed by the number of the Rarity, so the words must stay in the order of the enum.
constexpr std::array RAR_WORD{"Обычный", "Редкий", "Эпический", "Легендарный"};
constexpr Colour BROWN{0.2F, 0.13F, 0.07F, 0.94F}, PLAIN_EDGE = Colour::hex("8a7448");

bool is_of_hero(const SummonRow& row) {
    // Both kinds carry a hero's id in row.id, so only rows that pass here may be asked for a
    // hero's rarity.
    return row.type == SummonType::hero || row.type == SummonType::shard;
}

/// The best of all heroes and shards among them.
std::optional<Rarity> best_rarity(const std::vector<SummonRow>& rows) {
    // Stays empty when there are only medals and other rewards; the card then gets a gold edge and
    // a white flash.
    std::optional<Rarity> best;
    for (const SummonRow& row : rows)
        if (is_of_hero(row)) best = std::max(best.value_or(Rarity::common), rules::hero_rarity(row.id));
    return best;
}

std::unique_ptr<Label> centred(std::unique_ptr<Label> label) {
    label->set_text_align(Align::CENTER, Align::CENTER);
    return label;
}

/// Shows nothing beyond its edges.
class Frame : public Margins {
  protected:
    void arrange(Vec2 size) override {
        // The rays behind a new hero are seven times as wide as his face and would cover the rest
        // of the window. The clip is set again with every arrangement, after the margins have done
        // theirs.
        Margins::arrange(size);
        clip_content();
    }
};

/// Light that turns behind a new hero, over all of the card.
std::unique_ptr<Control> rays(const Colour& colour, double size) {
    constexpr int COUNT = 18;
    constexpr double HALF = 0.08, TURN = 24;
    auto made = UI::spacer(size, size);
    made->set_drawing([colour](Item& item, Vec2 area) {
        const Vec2 centre = area / 2;
        // Three points and three colours go in for each ray, and the two lists must stay in step.
        std::vector<Vec2> points;
        std::vector<Colour> colours;
        for (int i = 0; i < COUNT; ++i) {
            // The rays stand 20 degrees apart and are 0.16 radians, about 9 degrees, wide, so the
            // gaps are a little wider than the light. As their number is even, bright and dim ones
            // still take turns where the circle closes.
            const double angle = 2 * std::numbers::pi * i / COUNT;
            for (const Vec2 point : {centre, centre + Vec2::at_angle(angle - HALF) * centre.x,
                                     centre + Vec2::at_angle(angle + HALF) * centre.x})
                points.push_back(point);
            // Light at the centre and nothing at the two outer points, so a ray fades out along
            // its length and has no hard end.
            colours.insert(colours.end(),
                           {colour.faded(i % 2 == 0 ? 0.75F : 0.45F), colour.faded(0), colour.faded(0)});
        }
        item.draw_triangles(points, colours);
    });
    Item& item = made->item();
    item.set_material(Material::additive());
    // Without the pivot in the middle the whole wheel would swing around its corner.
    item.set_pivot({size / 2, size / 2});
    made->animate(
        Animation()
            .change(0, 2 * std::numbers::pi, TURN, [&item](double turn) { item.set_rotation(turn); })
            .repeat());
    return made;
}

/// Sparks that burst out of the middle and fall, for a moment.
class Sparks : public Control {
  public:
    Sparks(const Colour& colour, double since) {
        // since is on the clock of frames::now(). A control made later than the burst stays empty,
        // and arrange must then cope without particles.
        const double passed = frames::now() - since;
        if (passed > BURST) return;
        const pictures::Gradient fading{
            {0, WHITE}, {0.25, colour.lightened(0.3F)}, {1, colour.with_alpha(0)}};
        // prewarm puts the particles where they would be by now. If the card is built again 0.2
        // after the draw, they start 0.2 along and are given out for the remaining 0.4.
        sparks_.emplace(item(), ParticleLook{.texture = Gfx::soft(),
                                             .amount = 150,
                                             .lifetime = LIFE,
                                             .prewarm = passed,
                                             .spread = std::numbers::pi,
                                             .speed = {120, 620},
                                             .gravity = {0, 420},
                                             .scale = {0.1, 0.26},
                                             .growth = {1, 0.3},
                                             .colours = fading});
        sparks_->item().set_material(Material::additive());
        // Only the giving out stops here; sparks that already fly live on to the end of their own
        // time.
        after(BURST - passed, [this] { sparks_->set_emitting(false); });
    }

  protected:
    void arrange(Vec2 size) override {
        // The size isn't known in the constructor, so the source is moved to the middle here.
        if (sparks_) sparks_->item().set_position(size / 2);
    }

  private:
    // BURST is how long new sparks come, LIFE how long each one lasts, so the last are gone about
    // 1.7 after the draw.
    static constexpr double BURST = 0.6, LIFE = 1.1;

    std::optional<Particles> sparks_;
};

/// A hero's face with light around it.
std::unique_ptr<Control> shining_face(HeroId hero, int badge, double size, bool is_new, double since) {
    auto made = UI::spacer(size, size);
    made->set_align(Align::CENTER, Align::CENTER);
    const Colour& colour = colour_of(rules::hero_rarity(hero));
    // The light reaches past the box on every side, while the box keeps the size of the face, so
    // the layout around it doesn't move.
    const auto add_around = [&](std::unique_ptr<Control> light, double beyond) {
        made->add(std::move(light)).place(Control::FULL, {-beyond, -beyond, beyond, beyond});
    };
    // Three sizes beyond on each side plus the face itself make the seven sizes that the rays are
    // drawn for. Layers are added from back to front: rays, glow, sparks, face.
    if (is_new) add_around(rays(colour, 7 * size), 3 * size);
    add_around(UI::glow({}, colour.with_alpha(0.6F)), 0.45 * size);
    if (is_new) made->add<Sparks>(colour, since).place(Control::FULL);
    Control& face = made->add(UI::portrait(UI::face_tex(hero.text(), Texture::When::LATER), size, badge));
    face.place(Control::FULL);
    reveal::pop(face, since);
    return made;
}

/// Why a single draw is worth a second look.
struct Head {
    std::unique_ptr<Control> picture;
    std::string title;
    Colour colour;
    // Each line with its own colour: a new hero has his name and his rarity, a repeated one just
    // the name.
    std::vector<std::pair<std::string, Colour>> lines;
};

std::optional<Head> new_hero(const SummonSummary& sum, double size, double since) {
    // No hero under this id means that nothing new came, and the caller gets an empty answer.
    const Hero* const hero = data().hero(sum.new_hero);
    if (!hero) return {};
    const Colour& colour = colour_of(hero->rarity);
    // A new hero is shown with a badge of 1; a repeated one gets the stars he has in the game.
    return Head{shining_face(hero->id, 1, size, true, since),
                "Новый герой!",
                colour,
                {{hero->name + (sum.guaranteed ? " (гарантия)" : ""), UI::CREAM},
                 {RAR_WORD.at(static_cast<std::size_t>(hero->rarity)), colour}}};
}

std::optional<Head> repeated_hero(const GameState& game, const SummonRow& row, double size, double since) {
    // Doesn't look at is_new, so new_hero has to be tried first, as single does.
    const Hero* const hero = row.type == SummonType::hero ? data().hero(row.id) : nullptr;
    if (!hero) return {};
    return Head{shining_face(hero->id, rules::hero_stars(game, hero->id), size, false, since),
                text::filled("+%d знаков", rules::hero_dup_shards()),
                colour_of(hero->rarity),
                {{"Повтор: " + hero->name, UI::CREAM}}};
}

std::unique_ptr<Column> head_words(Head& head, bool is_alone, double since) {
    auto title = UI::title(head.title, is_alone ? 46 : 30, head.colour);
    // The control stays where it is in memory when its pointer is moved into the column below, so
    // the effect may be started already.
    reveal::land(*title, since);
    auto words = UI::vbox({std::move(title)}, 4);
    for (const auto& [text, colour] : head.lines) words->add(UI::outlined(text, is_alone ? 27 : 21, colour));
    // Beside the grid the words stand in a narrow column, where long names have to wrap; alone
    // they have the room.
    if (!is_alone)
        for (Label* const label : words->all<Label>()) {
            label->set_fit(Label::Fit::WRAPPED);
            label->set_text_align(Align::CENTER, Align::BEGIN);
        }
    words->set_align(Align::FILL, Align::CENTER);
    return words;
}

/// Pictures with captions, as large as there is room for them.
struct Prize {
    std::unique_ptr<Control> picture;
    std::string text;
};

std::vector<Prize> prizes(const GameState& game, const SummonRow& row, double size) {
    std::vector<Prize> all;
    if (is_of_hero(row)) {
        // The text stays empty because a hero's caption depends on more than his picture:
        // grid_cell takes it from row_text, and single doesn't use it.
        all.push_back({UI::portrait(UI::face_tex(row.id.text(), Texture::When::LATER), size), ""});
        return all;
    }
    // A medal row has just a count, so it is made into a reward and goes the same way as the
    // others.
    const Reward reward =
        row.type == SummonType::medal ? Reward{{RewardKind::medal, 1.0 * row.count}} : row.give;
    // Several rewards share one cell and are drawn smaller: for a size of 84 about 52 each, while
    // one alone gets about 72.
    const double each = reward.size() > 1 ? 0.62 * size : 0.86 * size;
    for (const ShownReward& part : reward_parts(game, reward))
        all.push_back({UI::image(part.icon, {each, each}), part.text});
    return all;
}

/// What a hero's row means in the grid.
std::string row_text(const SummonRow& row) {
    if (row.is_new) return "Новый!";
    // A repeated hero is worth a fixed number from the rules; a row of shards brings its own
    // count.
    const int count = row.type == SummonType::hero ? rules::hero_dup_shards() : row.count;
    // was_full changes only the word, from shards to medals, and not the number.
    return row.was_full ? text::filled("медали ×%d", count) : text::filled("знаки ×%d", count);
}

std::unique_ptr<Control> grid_cell(const GameState& game, const SummonRow& row) {
    constexpr double PICTURE = 84;
    const bool is_hero = is_of_hero(row);
    // A row of shards counts as its hero here, too, and takes the colour of his rarity.
    const Colour edge = is_hero ? colour_of(rules::hero_rarity(row.id)) : PLAIN_EDGE;
    auto content = UI::hbox({}, 4);
    content->set_content_align(Align::CENTER);
    for (auto& [picture, text] : prizes(game, row, PICTURE)) {
        picture->set_align(Align::CENTER, Align::CENTER);
        auto caption = centred(UI::outlined(is_hero ? row_text(row) : text, 19,
                                            row.is_new ? edge.lightened(0.25F) : Colour::hex("fff2b0")));
        auto cell = UI::expand(UI::vbox({std::move(picture), std::move(caption)}, 2));
        cell->set_align(Align::FILL, Align::CENTER);
        content->add(std::move(cell));
    }
    auto cell = UI::expand(
        UI::card(std::move(content), is_hero ? edge.darkened(0.75F).with_alpha(0.92F) : UI::NAVY_CARD, edge));
    cell->set_name("SummonCard");
    return cell;
}

std::unique_ptr<Control> summon_grid(const GameState& game, const std::vector<SummonRow>& rows,
                                     double since) {
    constexpr double EACH = 0.05;
    // Fewer than five rows get just as many columns, so no empty ones are left at the side; ten
    // make two rows of five.
    auto grid = UI::expand(std::make_unique<Grid>(std::min(COLUMNS, rows.size()), Vec2{8, 8}));
    grid->set_name("SummonGrid");
    for (std::size_t i = 0; i < rows.size(); ++i)
        reveal::pop(grid->add(grid_cell(game, rows[i])), since, EACH * static_cast<double>(i));
    return grid;
}

std::string rest_text(const GameState& game, const SummonSummary& sum) {
    std::vector<std::string> parts;
    for (const auto& [id, count] : sum.shards)
        if (const Hero* const hero = data().hero(id))
            parts.push_back(text::filled("знаки героя %s × %d", hero->name, count));
    Reward items = sum.items;  // chests hold medals, too
    if (sum.medals > 0) items.add(RewardKind::medal, sum.medals);
    if (!items.empty()) parts.push_back(rules::reward_text(game, items));
    return text::join(parts, ", ");
}

std::unique_ptr<Control> single(const GameState& game, const SummonRow& row, double since) {
    constexpr double PICTURE = 210;
    const SummonSummary sum = rules::summon_summary({row});
    auto head = new_hero(sum, PICTURE, since);
    // The assignment inside the condition is meant: a repeat is looked for only if there is no new
    // hero, and the flag is true only if one was found.
    const bool is_repeated = !head && (head = repeated_hero(game, row, PICTURE, since));
    auto line = UI::hbox({}, 40);
    line->set_content_align(Align::CENTER);
    std::string rest = rest_text(game, sum);
    std::unique_ptr<Column> words;
    if (head) {
        // Only the picture is moved out. The head itself still counts as present, which head_words
        // and the choice of words further down rely on.
        line->add(std::move(head->picture));
        words = head_words(*head, true, since);
    } else {
        // Without a head the prizes themselves are the picture, at 168 instead of 210.
        for (auto& [picture, text] : prizes(game, row, 0.8 * PICTURE)) {
            picture->set_align(Align::CENTER, Align::CENTER);
            reveal::pop(line->add(std::move(picture)), since);
        }
        words = UI::vbox({}, 4);
        words->set_align(Align::FILL, Align::CENTER);
    }
    if (is_repeated && !row.was_full) rest.clear();  // these are the shards that the title counts
    if (!rest.empty()) words->add(UI::outlined((head ? "И ещё: " : "Выпало: ") + rest, 26, UI::GREEN));
    line->add(std::move(words));
    return line;
}

std::unique_ptr<Control> several(const GameState& game, const std::vector<SummonRow>& rows, double since) {
    constexpr double PICTURE = 130, WIDTH = 250;
    auto line = UI::hbox({}, 16);
    // The summary names a single new hero, so at most one gets a head; the grid still shows every
    // row, his as well.
    if (auto head = new_hero(rules::summon_summary(rows), PICTURE, since)) {
        auto words = head_words(*head, false, since);
        auto column = UI::vbox({std::move(head->picture), std::move(words)}, 24);
        column->set_min_size({WIDTH, 0});
        // Holds the column at its least width, so the spare room goes to the grid.
        column->expand_width(0);
        column->set_align(Align::FILL, Align::CENTER);
        line->add(std::move(column));
    }
    line->add(summon_grid(game, rows, since));
    return line;
}

}  // namespace

std::string drawn_text(const GameState& game, const std::vector<SummonRow>& rows) {
    const SummonSummary sum = rules::summon_summary(rows);
    std::vector<std::string> parts;
    // New heroes are named row by row, because the summary has room for only one of them.
    for (const SummonRow& row : rows)
        if (const Hero* const hero = row.is_new ? data().hero(row.id) : nullptr)
            parts.push_back("герой " + hero->name);
    if (const std::string rest = rest_text(game, sum); !rest.empty()) parts.push_back(rest);
    return text::join(parts, ", ");
}

std::unique_ptr<Control> summon_result(const GameState& game, const Draws<SummonRow>& draws) {
    // Must not be empty: with no rows, front() below has nothing to refer to. summon_window checks
    // this before the call.
    const std::vector<SummonRow>& rows = draws.shown();
    const double since = draws.shown_at();
    const std::optional<Rarity> best = best_rarity(rows);
    auto card = UI::card(rows.size() > 1 ? several(game, rows, since) : single(game, rows.front(), since),
                         BROWN, best ? colour_of(*best) : UI::GOLD);
    card->set_name("SummonResult");

    auto both = std::make_unique<Frame>();
    both->add(std::move(card));
    // Added after the card, so that the flash lies over it; the frame clips both.
    Control& flash = both->add<Control>();
    flash.set_name("SummonFlash");
    // The colour is copied into the drawing, which outlives this function and its local best.
    flash.set_drawing([colour = best ? colour_of(*best) : WHITE](Item& item, Vec2 size) {
        item.draw_box({0, 0, size.x, size.y}, {.fill = colour, .radius = Box::Corners(10)});
    });
    reveal::flash(flash, since);
    return both;
}
