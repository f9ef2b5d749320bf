/*
 * Lets the player choose an avatar from his heroes and a frame, and save the two together. The
 * pick lives in the window's remembered state, outside the controls: a press changes it and renews
 * the body, and the faces and frames are drawn anew from it. The stored look fills the pick when
 * it is empty, and saving empties it again. The functions that draw or save therefore need a pick
 * that is filled.
 */
#include "base/format.h"
#include "content/heroes.h"
#include "game/progress/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/own_profile.h"

namespace {

constexpr std::size_t COLUMNS = 8;
constexpr double FACE = 110;

struct Frame {
    const char *id, *name;
};
// An empty id stands for no frame. The others are matched against the ids from rules::frames_open.
constexpr Frame FRAMES[] = {{"", "Без рамки"}, {"bronze", "Бронзовый венец"}};

Id avatar_of(HeroId hero) { return Id("h:" + std::string(hero.text())); }

/// What the player has picked but not saved, even if he has closed the window since.
using Picked = std::optional<RulerLook>;

std::unique_ptr<Control> face_cell(Body& body, Picked& picked, const Hero& hero) {
    const Id key = avatar_of(hero.id);
    const bool is_open = body.game.heroes.contains(hero.id), is_picked = picked->avatar == key;
    auto button = std::make_unique<Button>();
    button->set_style(Style{});
    button->set_min_size({FACE, FACE});
    button->set_align(Align::CENTER, Align::BEGIN);
    button->set_name("Face_" + std::string(hero.id.text()));
    button->set_enabled(is_open);
    // The pick is held by reference, so it must outlive the button; the remembered value in
    // avatar_window serves for that.
    button->on_press = [&body, &picked, key] {
        picked->avatar = key;
        body.renew();
    };
    // The chosen frame is tried on just the picked face; the others are drawn without one.
    Control& face = button->add(UI::avatar(key.text(), is_picked ? picked->frame.text() : "", FACE));
    face.place(Control::FULL);
    if (is_picked) {
        Control& ring = button->add<Control>();
        // The ring reaches 5 units past the face on each side, so that it goes around the picture
        // and does not cover its edge.
        ring.place(Control::FULL, {-5, -5, 5, 5});
        ring.set_drawing(
            [](Item& item, Vec2 size) { item.draw_ring(size / 2, size.x / 2 - 3, UI::GREEN, 6); });
    }
    if (!is_open) {
        // Grey and tint go on the face alone, so the lock added to the button afterwards keeps its
        // colours.
        face.item().set_subtree_material(Material::grey());
        face.item().set_tint({0.6F, 0.6F, 0.6F});
        button->add(emblems::lock_badge(38)).place(Control::BOTTOM_RIGHT, {-40, -40, -2, -2});
    }
    auto name = UI::label(std::string(hero.short_name()), 18, is_open ? UI::CREAM : UI::DIM);
    name->set_fit(Label::Fit::CLIPPED);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    return UI::expand(UI::vbox({std::move(button), std::move(name)}, 3));
}

void add_faces(Body& body, Picked& picked) {
    auto grid = std::make_unique<Grid>(COLUMNS, Vec2{8, 8});
    int open = 0, all = 0;
    for (const Hero& hero : data().heroes) {
        // Hidden heroes are skipped before counting, so they do not show up in the total either.
        if (hero.hidden()) continue;
        grid->add(face_cell(body, picked, hero));
        open += body.game.heroes.contains(hero.id);
        ++all;
    }
    // The heading needs the counts from the loop, yet must stand above the grid, so the grid is
    // filled first and added last.
    body.add(UI::label(text::filled("Аватар — открытые герои (%d из %d)", open, all), 23, UI::GOLD));
    body.add(std::move(grid));
}

std::unique_ptr<Control> frames(Body& body, Picked& picked) {
    const std::vector<Id> open = rules::frames_open(body.game);
    auto row = UI::hbox({UI::label("Рамка", 23, UI::GOLD)}, 14);
    for (const Frame& frame : FRAMES) {
        const Id id(frame.id);
        // A frame that is not open still gets its button, disabled and with a note on how to earn
        // it.
        const bool is_open = std::ranges::find(open, id) != open.end();
        Button& button = row->add(UI::button(
            frame.name + std::string(is_open ? "" : " · пропуск, ур. 10"),
            [&body, &picked, id] {
                picked->frame = id;
                body.renew();
            },
            22));
        button.set_enabled(is_open);
        if (picked->frame == id) UI::style_button(button, "gold");
    }
    return row;
}

void save(Body& body, Picked& picked) {
    // Takes the look out and empties the pick in one step, before the action runs. After a success
    // the next visit starts from the saved look; after a failure the renewed window goes back to
    // the stored one, and the player's choice is dropped.
    const RulerLook look = *std::exchange(picked, std::nullopt);
    const bool is_saved = static_cast<bool>(action::set_avatar(body.game, look.avatar, look.frame));
    body.shell.toasts.show(is_saved ? "Аватар сохранён" : "Не удалось сменить аватар");
    if (is_saved)
        show_own_profile(body.shell);
    else
        body.renew();
}

}  // namespace

void avatar_window(Body& body) {
    body.set_title("Аватар и рамка");
    Picked& picked = body.remember<Picked>("av_pick");
    // Filled only when empty; otherwise each renewal would wipe out the choice that had just
    // caused it.
    if (!picked) picked = rules::ruler_prof(body.game);
    add_faces(body, picked);
    auto row = frames(body, picked);
    row->add(UI::expand(UI::spacer()));
    row->add(UI::gold_button(
                 "Сохранить", [&body, &picked] { save(body, picked); }, 26, 240))
        .set_name("AvatarSave");
    body.add(std::move(row));
}
