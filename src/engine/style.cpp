/*
 * Draws a box or a stretched picture into a rectangle, and nothing for an empty look.
 */
#include "engine/style.h"

void Style::draw(Item& item, const Rect& rect) const {
    if (const Box* const box = std::get_if<Box>(&look)) item.draw_box(rect, *box);
    if (const Patch* const patch = std::get_if<Patch>(&look))
        item.draw_nine_patch(patch->texture, rect, patch->margins, patch->tint);
}
