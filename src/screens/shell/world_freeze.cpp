#include "screens/shell/world_freeze.h"

#include "engine/frames.h"

WorldFreeze::WorldFreeze(Canvas& canvas, Controls& controls, Control& hud)
    : canvas(canvas), controls(controls), still(hud.add<Image>(Texture(), Image::Fit::STRETCH)) {
    still.place(Control::FULL);
    still.move_to(0);
    still.set_visible(false);
    passed = frames::passed().connect([this](double) { pass(); });
    resized = controls.resized.connect([this] {
        if (still.visible()) take_picture();
    });
}

void WorldFreeze::cover(Control& by) {
    covers.emplace_back(by);
    if (!still.visible()) take_picture();
}

void WorldFreeze::hide_behind(Control& by) {
    covers.emplace_back(by);
    hides_all = by;
    if (!std::exchange(is_on, true)) on_freeze(true);
}

void WorldFreeze::pass() {
    std::erase_if(covers, [](const Handle<Control>& cover) { return !cover || !cover->shown(); });
    if (covers.empty())
        thaw();
    else if (!still.visible() && (!hides_all || !hides_all->shown()))
        take_picture();
}

/// Between two frames, so nobody sees the world without its HUD.
void WorldFreeze::take_picture() {
    thaw();
    if (Texture::any_loading() || Texture::any_arriving())
        return;  // what is missing now would be missing until the cover goes
    std::vector<Control*> hidden;
    for (Control* const layer : controls.layers()) {
        if (!layer->visible()) continue;
        if (layer->has_tag("world"))
            layer->size();  // it may have to be laid out anew
        else
            hidden.push_back(layer);
    }
    for (Control* const layer : hidden) layer->item().set_visible(false);
    still.set_texture(canvas.snapshot());
    for (Control* const layer : hidden) layer->item().set_visible(true);
    still.set_visible(true);
    is_on = true;
    on_freeze(true);
}

void WorldFreeze::thaw() {
    if (!std::exchange(is_on, false)) return;
    still.set_visible(false);
    still.set_texture({});
    on_freeze(false);
}
