#include "base/format.h"
#include "kit/ui.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/alliance/affairs.h"
#include "screens/windows/alliance/parts.h"

namespace {

constexpr std::size_t COLUMNS = 3;
constexpr double PICTURE = 84;

std::unique_ptr<Control> offer(Body& body, const AllianceSocialView::Item& item, std::int64_t points) {
    auto goods = UI::hbox({}, 12);
    goods->set_content_align(Align::CENTER);
    for (const ShownReward& part : reward_parts(body.game, item.reward))
        goods->add(UI::image(part.icon, {PICTURE, PICTURE}));
    auto name = UI::label(item.name, 23, UI::GOLD, true);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    const std::string refusal =
        points < item.price ? text::filled("Нужно %d очков альянса, у вас %d", item.price, points) : "";
    return UI::expand(UI::card(
        UI::vbox({std::move(name), std::move(goods),
                  affair_button(body, UI::gold_button(text::filled("Купить · %d", item.price), {}, 24),
                                request::alliance_buy, item.id, refusal)},
                 10)));
}

}  // namespace

void add_shop(Body& body) {
    const AllianceSocialView* const affairs = alliance_affairs(body, "shop");
    if (!affairs) return;
    body.add(UI::label(text::filled("Ваши очки альянса: %d — копятся за вклады в исследования", affairs->pts),
                       24, UI::GOLD));
    Grid& grid = body.add<Grid>(COLUMNS, Vec2{14, 12});
    for (const AllianceSocialView::Item& item : affairs->shop) grid.add(offer(body, item, affairs->pts));
}
