#include "screens/hud/splashes.h"

#include <array>

#include "base/format.h"
#include "content/data.h"
#include "content/heroes.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/forms.h"
#include "screens/shell/safe_area.h"

namespace {

constexpr int HERO_DEPTH = 12, RECEIVED_DEPTH = 11;
constexpr Colour WARM = Colour::hex("ffcf6a");

void set_alpha(Control& control, double alpha) {
    control.item().set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
}

/// Around its middle.
void set_scale(Control& control, double scale) {
    control.item().set_pivot(control.size() / 2);
    control.item().set_scale(scale);
}

void place_centred(Control& control, const Sides& anchors, Vec2 size, Vec2 moved = {}) {
    control.place(anchors,
                  {moved.x - size.x / 2, moved.y - size.y / 2, moved.x + size.x / 2, moved.y + size.y / 2});
}

// A new hero.

constexpr Sides HERO_AT{0.3, 0.5, 0.3, 0.5};

void add_rays(Control& layer) {
    constexpr int RAYS = 18;
    constexpr double LENGTH = 560, HALF_WIDTH = 0.07, TURNS_IN = 24;
    Control& rays = layer.add<Control>();
    rays.place(HERO_AT);
    rays.set_drawing([](Item& item, Vec2) {
        const Colour gone = WARM.with_alpha(0);
        for (int i = 0; i < RAYS; ++i) {
            const double angle = math::TAU * i / RAYS;
            const std::array corners{Vec2{}, Vec2::at_angle(angle - HALF_WIDTH) * LENGTH,
                                     Vec2::at_angle(angle + HALF_WIDTH) * LENGTH};
            // They lose themselves in the dark.
            const Colour bright = WARM.with_alpha(i % 2 == 0 ? 0.48F : 0.24F);
            item.draw_triangles(corners, std::array{bright, gone, gone});
        }
    });
    rays.animate(
        Animation()
            .change(0, math::TAU, TURNS_IN, [&rays](double angle) { rays.item().set_rotation(angle); })
            .repeat());
}

void add_portrait(Control& layer, const Hero& hero) {
    constexpr double GLOW = 520, SIZE = 380;
    place_centred(layer.add(UI::glow({GLOW, GLOW}, WARM.with_alpha(0.55F))), HERO_AT, {GLOW, GLOW});
    Control& face = layer.add(UI::portrait(UI::face_tex(hero.id.text()), SIZE));
    place_centred(face, HERO_AT, {SIZE, SIZE});
    set_alpha(face, 0);
    face.animate(Animation()
                     .change(
                         0.2, 1, 0.5, [&face](double scale) { set_scale(face, scale); }, Ease::BACK_OUT)
                     .beside(0, 1, 0.15, [&face](double alpha) { set_alpha(face, alpha); }));
}

void add_story(Control& layer, const Hero& hero) {
    Column& column = layer.add<Column>(14);
    column.place({0.52, 0.18, 0.94, 0.84});
    column.set_content_align(Align::CENTER);
    column.add(UI::ribbon("НОВЫЙ ГЕРОЙ", 520, 40)).set_align(Align::CENTER, Align::BEGIN);
    column.add(forms::centred(UI::outlined(hero.name, 44)));
    const auto add_text = [&column](const std::string& text, double size, const Colour& colour) {
        if (!text.empty()) column.add(forms::centred(UI::label(text, size, colour, true)));
    };
    add_text(hero.role, 26, UI::GOLD);
    const ActiveSkill& skill = hero.active_skill;
    if (!skill.name.empty())
        add_text(text::filled("Умение «%s»: %s", skill.name, skill.description), 24, UI::CREAM);
    add_text(hero.passive_bonus, 22, UI::GREEN);
    add_text("Герой уже в списке — поставьте его во главе отряда", 22, UI::DIM);
    set_alpha(column, 0);
    column.animate(Animation().change(
        0, 1, 0.3, [&column](double alpha) { set_alpha(column, alpha); }, Ease::LINEAR, 0.3));
}

// What was received.

constexpr double CELL_HEIGHT = 220, CAPTION_FROM = 184;

/// One part of the reward, which pops up after a while.
std::unique_ptr<Control> cell(const ShownReward& part, double width, double delay, Sound& sound) {
    constexpr double ICON = 112, ICON_FROM = 14, MIDDLE = 70, BIG = 140, PIVOT = 80;
    const double glow_size = 1.3 * width;
    auto made = UI::spacer(width, CELL_HEIGHT);
    Control& whole = *made;
    Control& glow = whole.add(UI::glow({glow_size, glow_size}, WARM));
    place_centred(glow, Control::TOP_CENTER, {glow_size, glow_size}, {0, MIDDLE});
    place_centred(whole.add(UI::image(part.icon, {ICON, ICON})), Control::TOP_CENTER, {ICON, ICON},
                  {0, ICON_FROM + ICON / 2});
    Label& big = whole.add(forms::centred(
        UI::outlined(part.amount.empty() ? part.text : part.amount, 30, Colour::hex("fff2b0"))));
    big.place(Control::TOP, {0, BIG, 0, BIG});
    big.set_growth(Align::CENTER, Align::BEGIN);
    Label& kind = whole.add(forms::centred(UI::label(part.kind, 20, UI::CREAM, true)));
    kind.place(Control::TOP, {0, CAPTION_FROM, 0, CAPTION_FROM});
    whole.set_min_size({width, std::max(CELL_HEIGHT, CAPTION_FROM + kind.needed_height(width))});

    const auto shine = [&glow](double alpha) {
        glow.item().set_tint(WARM.with_alpha(static_cast<float>(alpha)));
    };
    const auto grow = [&whole, width](double scale) {
        whole.item().set_pivot({width / 2, PIVOT});
        whole.item().set_scale(scale);
    };
    set_alpha(whole, 0), shine(0), grow(0.3);
    whole.animate(Animation()
                      .wait(delay)
                      .call([&sound] { sound.play("reward", -6); })
                      .change(0.3, 1, 0.32, grow, Ease::BACK_OUT)
                      .beside(0, 1, 0.12, [&whole](double alpha) { set_alpha(whole, alpha); })
                      .beside(0, 1, 0.12, shine)
                      .change(1, 0.35, 0.5, shine));
    return made;
}

constexpr double CHEST_TAKES = 0.75;

/// Rocks, bursts open and is gone.
void add_chest(Control& layer, const std::string& icon, Sound& sound) {
    constexpr Vec2 SIZE{240, 200}, BELOW{0, 40};
    constexpr double GLOW = 420, ROCK = 0.12;
    Control& glow = layer.add(UI::glow({GLOW, GLOW}, WARM));
    place_centred(glow, Control::CENTERED, {GLOW, GLOW}, BELOW);
    Image& chest = layer.add(UI::image(UI::icon_tex(icon), SIZE));
    place_centred(chest, Control::CENTERED, SIZE, BELOW);
    const auto turn = [&chest](double angle) {
        chest.item().set_pivot(chest.size() / 2);
        chest.item().set_rotation(angle);
    };
    const auto shine = [&glow](double alpha) {
        glow.item().set_tint(WARM.with_alpha(static_cast<float>(alpha)));
    };
    shine(0);
    chest.animate(Animation()
                      .change(0, ROCK, 0.08, turn)
                      .change(ROCK, -ROCK, 0.08, turn)
                      .change(-ROCK, ROCK, 0.08, turn)
                      .change(ROCK, -ROCK, 0.08, turn)
                      .change(-ROCK, ROCK, 0.08, turn)
                      .change(ROCK, 0, 0.06, turn)
                      .call([&chest, &sound] {
                          chest.set_texture(UI::icon_tex("chest"));
                          sound.play("chest");
                      })
                      .change(
                          1, 1.35, 0.2, [&chest](double scale) { set_scale(chest, scale); }, Ease::BACK_OUT)
                      .beside(0, 1, 0.08, shine)
                      .change(1, 0, 0.3, shine)
                      .beside(1, 0, 0.2, [&chest](double alpha) { set_alpha(chest, alpha); })
                      .call([&chest, &glow] { chest.remove(), glow.remove(); }));
}

}  // namespace

Splashes::~Splashes() {
    for (const Handle<Control>& layer : {hero_layer_, received_layer_})
        if (layer) layer->remove();
}

/// An empty layer that takes every touch. Taps that were still meant for what lay below it count for nothing.
Control& Splashes::open(Handle<Control>& place, int depth, const Colour& shade, double deaf_for,
                        Callback<void()> on_close) {
    if (place) place->remove();
    Control& layer = shell_.hud.controls()->add_layer(depth);
    place = layer;
    layer.add_tag("splash");
    Control& ground = layer.add<Control>();
    ground.place(Control::FULL);
    ground.set_drawing([shade](Item& item, Vec2 size) { item.draw_rect({0, 0, size.x, size.y}, shade); });
    ground.on_tap = [here = Handle<Control>(layer), hears_from = frames::now() + deaf_for,
                     on_close = std::move(on_close)](Vec2) {
        if (here && frames::now() > hears_from) on_close();
    };
    on_cover(layer);
    return layer;
}

void Splashes::show_hero(HeroId id, Callback<void()> then) {
    const Hero* const hero = data().hero(id);
    if (!hero) return then();
    Control& layer = open(hero_layer_, HERO_DEPTH, {0.02F, 0.02F, 0.05F, 0.93F}, 0.5, [this, then] {
        hero_layer_->remove();
        then();
    });
    add_rays(layer);
    add_portrait(layer, *hero);
    add_story(layer, *hero);
    Label& hint = layer.add(forms::centred(UI::label("Коснитесь, чтобы продолжить", 22)));
    hint.place(Control::BOTTOM, {0, -100, 0, -70});
    shell_.sound.play("chest");
}

void Splashes::show_received(const Received& received, Callback<void(Vec2)> then) {
    constexpr double GAP = 26, MOST_WIDTH = 190, BESIDE = 120, DEAF = 0.4;
    if (received.parts.empty()) return;
    const bool has_chest = !received.chest.empty();
    const double wait = has_chest ? CHEST_TAKES : 0;

    auto cells = UI::hbox({}, GAP);
    Row& row = *cells;
    Control& layer =
        open(received_layer_, RECEIVED_DEPTH, BLACK.with_alpha(0.9F), DEAF + wait, [this, &row, then] {
            const Vec2 from = row.on_canvas().center();
            received_layer_->remove();
            then(from);
        });
    const double count = static_cast<double>(received.parts.size());
    const double width = std::min(MOST_WIDTH, (layer.size().x - BESIDE) / count - GAP);
    double delay = wait + 0.25;
    for (const ShownReward& part : received.parts) {
        row.add(cell(part, width, delay, shell_.sound));
        delay += 0.15;
    }
    row.set_align(Align::CENTER, Align::BEGIN);

    Column& column = layer.add<Column>(18);
    column.place(Control::CENTERED);
    column.set_growth(Align::CENTER, Align::CENTER);
    column.add(UI::ribbon("ПОЛУЧЕНО", 460, 46)).set_align(Align::CENTER, Align::BEGIN);
    if (!received.why.empty()) column.add(forms::centred(UI::label(received.why, 24)));
    column.add(std::move(cells));
    column.add(forms::centred(UI::label("Коснитесь, чтобы забрать", 22)));
    if (has_chest)
        add_chest(layer, received.chest, shell_.sound);
    else
        shell_.sound.play("chest");
}
