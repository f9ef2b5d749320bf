/*
 * Plays a recorded fight on a layer of its own and ends it with a card that tells the result.
 * open_replay clears away an older replay and the windows, then adds the layer with a Showing in
 * it. The moment of the fight is worked out from the frame clock, and pass(), which runs again and
 * again, decides from it and from the outcome's word whether to play on, wait for the kingdom,
 * show the card or leave. Leaving removes the layer and opens the events window on the tab that
 * fits the fight. The layer is found by its tag and its button by name, so callers need no pointer
 * to either.
 */
#include "screens/windows/season/arena_replay.h"

#include <cmath>

#include "base/format.h"
#include "base/profile.h"
#include "base/text.h"
#include "effects/arena_fx.h"
#include "engine/frames.h"
#include "game/progress/rewards.h"
#include "kit/ui.h"
#include "screens/shell/forms.h"
#include "screens/shell/quality.h"
#include "screens/windows/season/list.h"

namespace {

constexpr int DEPTH = 8;  ///< above the windows, below toasts
// The skip button and the way back share the name ON, so that go_on presses whichever of them is
// visible.
constexpr const char *LAYER = "arena", *ON = "go_on";

/// A short fight is shown slower, so that it and the way in take 28 seconds.
double rate_of(const ArenaReplay& replay) {
    constexpr double LASTS = 28, SLOWEST = 0.35;
    // The size becomes a double before 1 is taken off: an empty replay gives -1, raised to 1,
    // where the unsigned size would wrap to a huge number.
    const double last = std::max<double>(1, static_cast<double>(replay.frames.size()) - 1);
    // With the lead included, 14 seconds give a rate of 0.5 and fill the 28. 7 seconds would give
    // 0.25 and are held at 0.35, so they take 20. 42 seconds run at 1 and take longer than 28.
    return std::clamp((last + ArenaFx::LEAD) / LASTS, SLOWEST, 1.0);
}

Texture resized(Canvas& canvas, const Texture& picture, Vec2 size) {
    Item item;
    item.draw_texture_rect(picture, {0, 0, size.x, size.y});
    return canvas.paint(item, static_cast<int>(size.x), static_cast<int>(size.y));
}

/// The screen as it was drawn last, too blurred to draw the eye.
Texture blurred_screen(Canvas& canvas) {
    // Whole pixels, and never fewer than 8 a side, so that a small screen doesn't shrink to
    // nothing.
    const auto part = [](Vec2 size, double of) {
        constexpr double LEAST = 8;
        return Vec2{std::max(LEAST, std::floor(size.x / of)), std::max(LEAST, std::floor(size.y / of))};
    };
    Texture picture = canvas.snapshot();
    const Vec2 whole = picture.size();
    // Halving four times throws the detail away: 1600 by 900 ends as 100 by 56.
    for (int i = 0; i < 4; ++i) picture = resized(canvas, picture, part(picture.size(), 2));
    // Back up to a third of the screen, 533 by 300 in that case; the Image that shows it stretches
    // it the rest of the way.
    return resized(canvas, picture, part(whole, 3));
}

// The card at the end.

std::string stars_text(int stars) {
    std::string text;
    for (int i = 0; i < 3; ++i) text += i < stars ? "★" : "☆";
    return text;
}

/// The player's squads: how many set out, and how many are left.
std::unique_ptr<Control> squads_row(const ArenaReplay& replay, bool defended) {
    auto row = UI::hbox({}, 26);
    row->set_align(Align::CENTER, Align::BEGIN);
    // There must be a frame, as back() of an empty vector is undefined; fill() checks this first.
    const BattleFrame& last = replay.frames.back();
    const std::vector<int>& left = defended ? last.groups_b : last.groups_a;
    const std::vector<ArenaHero>& heroes = defended ? replay.heroes_b : replay.heroes_a;
    const std::vector<ArenaFx::Squad> squads = ArenaFx::squads(defended ? replay.groups_b : replay.groups_a);
    for (std::size_t i = 0; i < squads.size(); ++i) {
        double stands = 0;
        // A squad may consist of several groups, and `idx` holds their places in the frame. With
        // idx {0, 1} and {30, 12} left, 42 stand. A group that the last frame doesn't have adds
        // nothing.
        for (const int group : squads[i].idx)
            if (static_cast<std::size_t>(group) < left.size())
                stands += left[static_cast<std::size_t>(group)];
        // Squads and heroes are matched by their order. A squad beyond the last hero gets an empty
        // portrait of level 0.
        const ArenaHero* const hero = i < heroes.size() ? &heroes[i] : nullptr;
        auto face =
            UI::portrait(hero ? UI::face_tex(hero->id.text()) : Texture(), 92, hero ? hero->level : 0);
        face->set_align(Align::CENTER, Align::BEGIN);
        row->add(UI::vbox(
            {std::move(face), forms::centred(UI::label(
                                  text::filled("%s → %s", text::fmt(squads[i].n0), text::fmt(stands)), 20))},
            4));
    }
    return row;
}

// What plays.

class Showing : public Control {
  public:
    // `from` is a second of the fight, while the clock runs in real ones, hence the division: from
    // 7 at a rate of 0.5 puts the beginning 14 seconds back, and second() gives 7 again.
    Showing(Shell& shell, ArenaReplay replay, ArenaOutcome outcome, double from)
        : shell_(shell),
          replay_(std::move(replay)),
          outcome_(std::move(outcome)),
          rate_(rate_of(this->replay_)),
          end_(ArenaFx::result_at(this->replay_, rate_)),
          begins_(frames::now() - from / rate_),
          field_(add<Control>()),
          skip_(add(UI::button(
              "Пропустить", [this] { begins_ = -END_OF_TIME; }, 24, 200))) {
        place(FULL);
        field_.place(FULL);
        field_.set_input(Input::TAKE);
        field_.set_drawing([this](Item& item, Vec2 size) { draw_fight(item, size); });
        skip_.set_position({20, 820});
        skip_.set_name(ON);
        every(0, [this] { pass(); });
    }

  private:
    // Skipping moves the beginning this far into the past. Even at the slowest rate, 0.35,
    // second() is then about 350,000 and so beyond the end of a fight.
    static constexpr double END_OF_TIME = 1e6;

    double second() const { return (frames::now() - begins_) * rate_; }

    void draw_fight(Item& item, Vec2 size) const {
        const double start = profile::on ? clocks::steady() : 0;
        ArenaFx::draw(item, size, replay_, second(), rate_, shell_.quality.fx_low());
        if (profile::on) profile::add("arena.draw", start);
    }

    /// The button goes a frame before the card comes, so that the blurred picture doesn't show it.
    void pass() {
        // show_result hides the field, so from then on this does nothing and the card is built
        // only once.
        if (!field_.visible()) return;
        field_.redraw();
        const ArenaOutcome::Word word = outcome_.word();
        // A refusal ends the showing at once, even in mid-fight. leave() takes the layer away, so
        // nothing may follow it here.
        if (word == ArenaOutcome::Word::refused) return leave();
        if (second() <= end_) return;
        // The fight has been shown but its result isn't known yet. The panel is added once, and
        // the passes after that just wait for the word to change.
        if (word == ArenaOutcome::Word::awaited) {
            if (!waiting_) wait_for_word();
        } else if (skip_.visible() || waiting_) {
            skip_.set_visible(false);
            // The next pass reaches show_result only when the skip button is hidden and waiting_
            // no longer leads to a panel.
            if (waiting_) waiting_->remove();
        } else {
            show_result();
        }
    }

    void wait_for_word() {
        // Hidden before the way back is added, or go_on could find two visible buttons of the same
        // name and press this one.
        skip_.set_visible(false);
        Panel& panel = add<Panel>(UI::box({0.05F, 0.07F, 0.15F, 0.94F}, Colour::hex("c9a050"), 16, 3, 30));
        panel.place(CENTERED);
        panel.set_growth(Align::CENTER, Align::CENTER);
        Column& card = panel.add<Column>(14);
        card.add(forms::centred(UI::label("Бой окончен. Ждём ответа королевства…", 24)));
        card.add(way_back()).set_align(Align::CENTER, Align::BEGIN);
        waiting_ = panel;
    }

    /// Null for a stage of the expedition.
    const ArenaOutcome::Duel* duel() const { return std::get_if<ArenaOutcome::Duel>(&outcome_.fought); }

    std::unique_ptr<Button> way_back() {
        auto button = UI::gold_button(
            duel() ? "К арене" : "К экспедиции", [this] { leave(); }, 26, 300);
        button->set_name(ON);
        return button;
    }

    void leave() {
        // Both locals are taken before the layer is removed, since this object goes with it. After
        // that line no member may be used.
        WindowLayer& windows = shell_.windows;
        const EventsTab tab = duel() ? EventsTab::arena : EventsTab::expedition;
        parent()->remove();
        windows.open(window::events, tab);
    }

    void show_result() {
        // Taken before anything of the card is added. What follows is laid one over the other: the
        // still, the shade, the panel.
        const Texture still = blurred_screen(controls()->canvas());
        field_.set_visible(false);
        Image& behind = add<Image>(still, Image::Fit::STRETCH);
        behind.place(FULL);
        behind.set_name("ArenaBlur");
        Control& shade = add<Control>();
        shade.place(FULL);
        // Takes the input in place of field_, which did so until it was hidden.
        shade.set_input(Input::TAKE);
        shade.set_drawing([](Item& item, Vec2 size) {
            item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.6F));
        });
        Panel& panel = add<Panel>(UI::box({0.05F, 0.07F, 0.15F, 0.94F}, Colour::hex("c9a050"), 16, 3, 36));
        panel.place(CENTERED);
        panel.set_growth(Align::CENTER, Align::CENTER);
        panel.set_name("result");
        fill(panel.add<Column>(14));
    }

    void fill(Column& card) {
        card.add(outcome_.win ? UI::headline("ПОБЕДА", Colour::hex("ffd34d"))
                              : UI::headline("ПОРАЖЕНИЕ", UI::RED));
        card.add(forms::centred(UI::label(text::filled("%s — %s", replay_.name_a, replay_.name_b), 24)));
        // What isn't a duel has to be a stage, as std::get throws otherwise.
        if (const ArenaOutcome::Duel* const fought = duel())
            tell_rating(card, *fought);
        else
            tell_stars(card, std::get<ArenaOutcome::Stage>(outcome_.fought));
        // On the expedition duel() is null, so the player is on side a; only a duel he defended
        // counts side b.
        if (!replay_.frames.empty()) card.add(squads_row(replay_, duel() && duel()->defended));
        // Watching again removes the layer this button is in. replay_ and outcome_ are passed by
        // value, so the copies are made before open_replay closes anything.
        auto buttons =
            UI::hbox({UI::button(
                          "▶ Посмотреть ещё раз",
                          [this] { arena::open_replay(shell_, *controls(), replay_, outcome_); }, 24, 300),
                      way_back()},
                     20);
        buttons->set_align(Align::CENTER, Align::BEGIN);
        card.add(std::move(buttons));
    }

    static void add_note(Column& card, std::unique_ptr<Label> note) {
        card.add(forms::centred(std::move(note))).set_min_size({760, 0});
    }

    void tell_stars(Column& card, const ArenaOutcome::Stage& stage) const {
        card.add(forms::centred(UI::outlined(stars_text(stage.stars), 46, Colour::hex("ffd34d"))));
        if (stage.stars == 0) return;  // there was nothing to win
        const std::string reward = rules::reward_text(shell_.game, stage.reward);
        add_note(card, reward.empty() ? UI::label("Новых наград нет — звёзды этапа уже получены", 22, UI::DIM)
                                      : UI::label("Награда: " + reward, 22, UI::GREEN, true));
    }

    static void tell_rating(Column& card, const ArenaOutcome::Duel& duel) {
        // The change is written with its sign: 1200 and 15 give "1200  (+15)". No change at all
        // counts as green.
        card.add(forms::centred(UI::outlined(text::filled("Рейтинг %d  (%+d)", duel.rating, duel.delta), 34,
                                             duel.delta >= 0 ? UI::GREEN : UI::RED)));
        add_note(
            card,
            UI::label("Награды арены — раз в неделю по месту в рейтинге: медали героев, золото, ускорители.",
                      22, UI::DIM, true));
    }

    Shell& shell_;
    // The order of these members matters, since they are initialised in it: rate_ is worked out
    // from replay_, end_ and begins_ need rate_, and skip_ is added after field_, which fills the
    // whole place.
    const ArenaReplay replay_;
    const ArenaOutcome outcome_;
    const double rate_, end_;
    double begins_;
    Control& field_;
    Button& skip_;
    Handle<Control> waiting_;  ///< says that there is no answer yet
};

}  // namespace

void arena::open_replay(Shell& shell, Controls& controls, ArenaReplay replay, ArenaOutcome outcome,
                        double from) {
    // There may be one such layer at most: layer() gives the first it finds, so with two of them
    // go_on and close would miss the other.
    close(controls);
    // The button that led here may be in one of these windows. Replay and outcome came by value
    // and don't go with it.
    shell.windows.close_all();
    Control& shown = controls.add_layer(DEPTH);
    shown.add_tag(LAYER);
    shown.add<Showing>(shell, std::move(replay), std::move(outcome), from);
}

Control* arena::layer(const Controls& controls) {
    for (Control* const each : controls.layers())
        if (each->has_tag(LAYER)) return each;
    return nullptr;
}

void arena::go_on(Controls& controls) {
    Control* const shown = layer(controls);
    if (!shown) return;
    // Stops at the first press, which may remove the very layer that is being searched.
    for (Button* const button : shown->all<Button>())
        if (button->name() == ON && button->visible()) return button->press();
}

void arena::close(Controls& controls) {
    if (Control* const shown = layer(controls)) shown->remove();
}
