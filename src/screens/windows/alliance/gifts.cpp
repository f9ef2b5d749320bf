/*
 * Fills the gifts page: the gift level, the chests that have not run out, and the news feed. The
 * data comes from alliance_affairs(), and while there is none the page stops early. Opening a
 * chest sends a request and then refreshes the affairs, whose news fills the page again.
 */
#include "base/format.h"
#include "kit/ui.h"
#include "screens/windows/alliance/affairs.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/city/pictures.h"

namespace {

void add_level(Body& body, const AllianceSocialView& affairs) {
    const auto exp = static_cast<double>(affairs.gift_exp), next = static_cast<double>(affairs.gift_next);
    // A gift_next of zero or less means there is no further level. The text then shows a dash, and
    // the bar gets 1 of 1, so it is full and is not measured against zero.
    const bool is_last = affairs.gift_next <= 0;
    auto words = UI::title(text::filled("Уровень подарков альянса: %d · %s / %s", affairs.gift_level,
                                        text::fmt(exp), is_last ? "—" : text::fmt(next)),
                           26);
    body.add(UI::hbox({std::move(words), UI::expand(UI::bar(is_last ? 1 : exp, is_last ? 1 : next, 200, 20))},
                      16));
}

std::unique_ptr<Control> gift_card(Body& body, const AllianceSocialView::Gift& gift) {
    constexpr double BUTTON = 190;
    // Levels below 3 get the plain chest, 3 and 4 the silver one, 5 and above the gold one.
    const char* const chest = gift.level < 3 ? "chest" : gift.level < 5 ? "chest_silver" : "chest_gold";
    auto picture = UI::image(UI::icon_tex(chest, UI::LATER), {72, 64});
    if (gift.opened) picture->item().set_tint(WHITE.with_alpha(0.5F));
    auto words = UI::expand(
        UI::vbox({UI::label(text::filled("Сундук %d ур. от %s: %s", gift.level, gift.who, gift.why), 23,
                            gift.opened ? UI::DIM : UI::CREAM, true),
                  body.countdown("исчезнет через ", static_cast<double>(gift.until), 20, UI::DIM)},
                 4));
    words->set_align(Align::FILL, Align::CENTER);
    auto row = UI::hbox({std::move(picture), std::move(words)}, 14);
    if (gift.opened) {
        Label& done = row->add(UI::label("открыт", 24, UI::GREEN));
        // As wide as the button that other cards have in this place, so the columns line up.
        done.set_min_size({BUTTON, 0});
        done.set_text_align(Align::CENTER, Align::CENTER);
    } else {
        auto open =
            affair_button(body, UI::gold_button("Открыть", {}, 24, BUTTON), request::open_gift, gift.id);
        open->set_align(Align::END, Align::CENTER);
        row->add(std::move(open));
    }
    return UI::card(std::move(row));
}

}  // namespace

void add_gifts(Body& body) {
    const AllianceSocialView* const affairs = alliance_affairs(body, "gifts");
    // The waiting line has already been added by the call above.
    if (!affairs) return;
    add_level(body, *affairs);
    body.add(UI::label(
        "Сундук получает каждый участник, когда кто-то из альянса разобьёт склеп нежити или выше, победит "
        "бегемота, возьмёт святилище или займёт призовое место арены. Не открыт за 24 часа — исчезает.",
        20, UI::DIM, true));
    bool has_gifts = false;
    for (const AllianceSocialView::Gift& gift : affairs->gifts) {
        // The view may be older than the end of a gift, so the time is checked here too. A gift
        // that ends exactly now counts as gone.
        if (static_cast<double>(gift.until) <= body.game.sys_time()) continue;
        has_gifts = true;
        body.add(gift_card(body, gift));
    }
    // Judged by what was shown: a list with nothing but expired gifts also gets this line.
    if (!has_gifts) body.add(UI::label("Подарков пока нет.", 24));
    // The feed comes last, so an empty one can end the page here.
    if (affairs->feed.empty()) return;
    body.add(UI::title("Лента альянса", 26));
    for (const NewsLine& line : affairs->feed) body.add(UI::label("• " + line.text, 21, UI::CREAM, true));
}
