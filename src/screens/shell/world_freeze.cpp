/*
 * Swaps the live world for a still picture while at least one cover is shown. A cover either lets
 * the picture be seen or, through hide_behind(), needs none. On each passed frame pass() drops the
 * covers that have gone and then thaws, or takes a picture that is still missing. on_freeze tells
 * the owner to hide the world or show it.
 */
#include "screens/shell/world_freeze.h"

#include "engine/frames.h"

WorldFreeze::WorldFreeze(Canvas& canvas, Controls& controls, Control& hud)
    : canvas_(canvas), controls_(controls), still_(hud.add<Image>(Texture(), Image::Fit::STRETCH)) {
    still_.place(Control::FULL);
    still_.move_to(0);
    still_.set_visible(false);
    passed_ = frames::passed().connect([this](double) { pass(); });
    resized_ = controls.resized.connect([this] {
        if (still_.visible()) take_picture();
    });
}

void WorldFreeze::cover(Control& by) {
    covers_.emplace_back(by);
    if (!still_.visible()) take_picture();
}

void WorldFreeze::hide_behind(Control& by) {
    covers_.emplace_back(by);
    hides_all_ = by;
    // No picture is needed here; pass() takes one later if this cover goes while another stays.
    if (!std::exchange(is_on_, true)) on_freeze(true);
}

void WorldFreeze::pass() {
    std::erase_if(covers_, [](const Handle<Control>& cover) { return !cover || !cover->shown(); });
    if (covers_.empty())
        thaw();
    else if (!still_.visible() && (!hides_all_ || !hides_all_->shown()))
        take_picture();
}

/// Between two frames, so nobody sees the world without its HUD.
void WorldFreeze::take_picture() {
    // The world is hidden while frozen, so it has to come back before a new snapshot.
    thaw();
    // Returning here leaves the world live, and a later pass() tries again.
    if (Texture::any_loading() || Texture::any_arriving())
        return;  // what is missing now would be missing until the cover goes
    std::vector<Control*> hidden;
    for (Control* const layer : controls_.layers()) {
        if (!layer->visible()) continue;
        if (layer->has_tag("world"))
            layer->size();  // it may have to be laid out anew
        else
            hidden.push_back(layer);
    }
    // Only layers that were visible are in the list, so bringing them back reveals nothing else.
    for (Control* const layer : hidden) layer->item().set_visible(false);
    still_.set_texture(canvas_.snapshot());
    for (Control* const layer : hidden) layer->item().set_visible(true);
    still_.set_visible(true);
    is_on_ = true;
    on_freeze(true);
}

void WorldFreeze::thaw() {
    if (!std::exchange(is_on_, false)) return;
    still_.set_visible(false);
    still_.set_texture({});
    on_freeze(false);
}
