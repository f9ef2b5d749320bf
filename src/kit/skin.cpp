/*
 * Makes a button's four looks from sprites: plain, brightened, darkened, and a grey one that is
 * the same for every kind.
 */
#include "kit/skin.h"

#include "kit/styles.h"

Theme::PerState<Style> UI::skin(const std::string& kind) {
    const std::string sprite = "btn_" + kind;
    return {tex_box(sprite), tex_box(sprite, {1.12F, 1.12F, 1.12F}), tex_box(sprite, {0.8F, 0.8F, 0.8F}),
            tex_box("btn_grey", {0.7F, 0.7F, 0.72F, 0.95F})};
}
