#include "base/format.h"
#include "base/tagged.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/season/parts.h"

namespace {

constexpr Colour BLOOD = Colour::hex("e05040"), MEDAL_PLACE = Colour::hex("ffd34d");

std::unique_ptr<Control> head(Body& body, const EventView& event) {
    auto words = UI::expand(
        UI::vbox({UI::title(event.name, 30), UI::label(event.description, 22, UI::CREAM, true)}, 4));
    words->set_align(Align::FILL, Align::CENTER);
    return UI::card(
        UI::hbox({UI::image(UI::tex(live::row_of(event.kind).picture), {92, 92}), std::move(words),
                  body.countdown("до конца ", static_cast<double>(event.end), 24, UI::GOLD)},
                 18));
}

// The stages of an event, of which one runs.

/// The place of the one in which the fallen count; -1 without one.
int bloody_stage(const EventView& event) {
    const std::vector<EventStage>& stages = live::row_of(event.kind).stages;
    const auto found = std::ranges::find(stages, true, &EventStage::is_bloody);
    return found == stages.end() ? -1 : static_cast<int>(found - stages.begin());
}

std::unique_ptr<Control> stage_card(const EventView& event, int place) {
    constexpr std::array ROMAN{"I", "II", "III", "IV", "V"};
    const bool runs = place == event.stage;
    const auto number = std::min(static_cast<std::size_t>(place), ROMAN.size() - 1);
    auto card =
        UI::card(UI::vbox({UI::label(text::filled("Этап %s", ROMAN[number]), 20, runs ? UI::GOLD : UI::DIM),
                           UI::label(event.stages[static_cast<std::size_t>(place)].name, 24,
                                     !runs                          ? UI::DIM
                                     : place == bloody_stage(event) ? BLOOD
                                                                    : UI::CREAM)},
                          2));
    card->item().set_tint(runs ? Colour{1.08F, 1, 0.95F} : Colour{0.75F, 0.75F, 0.75F});
    return UI::expand(std::move(card));
}

std::unique_ptr<Control> stages(Body& body, const EventView& event) {
    const int count = static_cast<int>(event.stages.size());
    if (count == 0) return nullptr;
    auto cards = UI::hbox({}, 10);
    for (int i = 0; i < count; ++i) cards->add(stage_card(event, i));
    auto all = UI::vbox({std::move(cards)}, 6);
    if (event.stage < 0 || event.stage >= count) return all;
    const EventView::Stage& now = event.stages[static_cast<std::size_t>(event.stage)];
    all->add(UI::label(now.description, 22, UI::CREAM, true));
    auto times = UI::hbox({body.countdown("До конца этапа ", static_cast<double>(now.end), 22)}, 30);
    if (event.stage + 1 < count) {
        const EventView::Stage& next = event.stages[static_cast<std::size_t>(event.stage) + 1];
        times->add(body.countdown(text::filled("Этап «%s» начнётся через ", next.name),
                                  static_cast<double>(next.start), 22, UI::DIM));
    }
    all->add(std::move(times));
    return all;
}

std::unique_ptr<Control> blood(const EventView& event) {
    const BloodPoints& blood = event.blood;
    const int stage = bloody_stage(event);
    if (stage < 0 || (event.stage != stage && blood.pts <= 0)) return nullptr;
    const char* const name = live::row_of(event.kind).stages[static_cast<std::size_t>(stage)].name;
    const auto points = static_cast<int>(blood.pts);
    return UI::card(UI::hbox(
        {UI::label(text::filled("%s: %s", name, text::counted(points, "очко", "очка", "очков")), 24, BLOOD),
         UI::label(text::filled("убито врагов %d · ранено %d · разведок %d", blood.dead, blood.wounded,
                                blood.scout),
                   22, UI::DIM)},
        24));
}

// What the player has reached.

std::unique_ptr<Control> points(const EventView& event) {
    const std::int64_t top =
        event.milestones.empty() ? 1 : event.milestones[event.milestones.size() - 1].points;
    auto bar = UI::expand(UI::bar(static_cast<double>(std::min(event.pts, top)), static_cast<double>(top)));
    bar->set_align(Align::FILL, Align::CENTER);
    return UI::hbox({UI::label(event.stages.empty() ? text::filled("Ваши очки: %d", event.pts)
                                                    : text::filled("Всего за турнир: %d", event.pts),
                               26, UI::GOLD),
                     std::move(bar)},
                    18);
}

std::unique_ptr<Control> milestone(const GameState& game, const EventView& event, int place) {
    const auto& [needed, reward] = event.milestones[static_cast<std::size_t>(place)];
    const bool is_given = std::ranges::count(event.got, place) > 0;
    auto head = UI::hbox(
        {UI::expand(
             UI::label(text::filled("%d очков", needed), 24, event.pts >= needed ? UI::GREEN : UI::CREAM)),
         is_given ? UI::label("получено", 22, UI::GREEN)
                  : UI::label(text::filled("%d / %d", std::min(event.pts, needed), needed), 22, UI::DIM)},
        10);
    return UI::expand(UI::card(UI::vbox({std::move(head), UI::reward_icons(game, reward, is_given)}, 6)));
}

std::unique_ptr<Control> milestones(const GameState& game, const EventView& event) {
    auto row = UI::hbox({}, 12);
    for (int i = 0; i < std::ssize(event.milestones); ++i) row->add(milestone(game, event, i));
    return row;
}

// Who leads, and how to follow him.

std::unique_ptr<Control> leaders(const EventView& event) {
    constexpr int MEDALS = 3;
    auto all = UI::vbox(
        {UI::label(text::filled("Рейтинг · участников %d · ваше место: %s · 1–3 места получат медали в конце",
                                event.players, event.rank > 0 ? std::to_string(event.rank) : "—"),
                   22, UI::CREAM, true)},
        6);
    if (event.top.empty()) {
        all->add(UI::label("Пока никто не набрал очков — будьте первым.", 22, UI::DIM, true));
        return all;
    }
    auto table = std::make_unique<TextTable>(
        std::vector<TextTable::Column>{{"", 44}, {"", 0, Align::BEGIN, true}, {"", 0, Align::END}}, 22);
    for (int place = 1; const TopRow& row : event.top) {
        table->add_line({{text::filled("%d.", place), place <= MEDALS ? MEDAL_PLACE : UI::DIM},
                         {text::tagged(row.tag, row.name), row.me ? UI::GOLD : UI::CREAM},
                         {text::fmt(static_cast<double>(row.pts)), row.me ? UI::GOLD : UI::CREAM}});
        ++place;
    }
    all->add(std::move(table));
    return all;
}

std::unique_ptr<Control> deeds(const EventView& event) {
    if (event.deeds.empty()) return nullptr;
    auto table = std::make_unique<TextTable>(
        std::vector<TextTable::Column>{{"", 0, Align::BEGIN, true}, {"", 0, Align::END}}, 20);
    for (const EventDeed& deed : event.deeds) table->add_line({{deed.what}, {deed.points, UI::GOLD}});
    return UI::vbox({UI::title("За что очки", 24), std::move(table)}, 6);
}

}  // namespace

std::unique_ptr<Control> event_tab(Body& body) {
    const Net& net = body.shell.net;
    body.set_signature([&net] { return json::text(net.live().event, Form::wire); });
    const LiveView& live = net.live();
    if (!live.event && live.now > 0)  // the kingdom has told of one that this client doesn't know
        return UI::label("Обновите игру, чтобы увидеть это событие.", 24, UI::DIM, true);
    if (!live.event) return nullptr;
    const EventView& event = *live.event;
    auto below = UI::hbox({UI::expand(leaders(event))}, 30);
    if (auto how = deeds(event)) below->add(UI::expand(std::move(how)));
    auto tab = UI::vbox(
        {head(body, event), stages(body, event), blood(event), points(event),
         UI::title("Награды за очки — приходят сами", 24), milestones(body.game, event), std::move(below)},
        12);
    if (live.next)
        tab->add(body.countdown(text::filled("Следующее — «%s» через ", live.next->name),
                                static_cast<double>(live.next->start), 22, UI::DIM));
    return tab;
}
