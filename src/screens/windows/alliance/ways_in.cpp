#include <algorithm>

#include "base/format.h"
#include "engine/text_field.h"
#include "kit/ui.h"
#include "screens/shell/errand.h"
#include "screens/shell/waiting.h"
#include "screens/windows/alliance/parts.h"

namespace {

struct Offer {
    enum class State : std::uint8_t { unknown, asked, failed, known } state = State::unknown;
    std::vector<AllianceRow> alliances;
};

Task<> ask_for(Body& body, Offer& offer) {
    offer.state = Offer::State::asked;
    std::optional<std::vector<AllianceRow>> all = co_await body.shell.net.alliance_list();
    offer.state = all ? Offer::State::known : Offer::State::failed;
    if (all) offer.alliances = best_first(std::move(*all));
    body.renew();
}

void add_alliance(Body& body, const AllianceRow& alliance, bool is_recommended) {
    constexpr double PICTURE = 64;
    const bool is_full = alliance.count >= alliance.max;
    auto join = UI::gold_button(is_full ? "Мест нет" : "Вступить", {}, 24, 200);
    join->set_name("join_" + std::string(alliance.id.text()));
    join->set_align(Align::END, Align::CENTER);
    make_errand(
        body, *join, [&net = body.shell.net, id = alliance.id] { return net.alliance_join(id); },
        [&body](const ActionResult&) { body.renew(); }, is_full ? "В этом альянсе нет мест" : "");
    auto words = UI::expand(UI::vbox(
        {UI::label(
             text::filled("[%s] %s%s", alliance.tag, alliance.name, is_recommended ? "  · рекомендуем" : ""),
             24, is_recommended ? UI::GOLD : UI::CREAM, true),
         UI::label(text::filled("Участников %d из %d · язык: русский · вступление свободное", alliance.count,
                                alliance.max),
                   20, UI::DIM, true)},
        4));
    words->set_align(Align::FILL, Align::CENTER);
    body.add(UI::card(UI::hbox({UI::image(UI::tex("assets/sprites/ui/m_alliance.png"), {PICTURE, PICTURE}),
                                std::move(words), std::move(join)},
                               14)));
}

void add_offer(Body& body, const Offer& offer) {
    constexpr std::size_t RECOMMENDED = 3;
    for (std::size_t i = 0; i < offer.alliances.size(); ++i) {
        const AllianceRow& alliance = offer.alliances[i];
        add_alliance(body, alliance, i < RECOMMENDED && alliance.count < alliance.max);
    }
    if (offer.alliances.empty())
        body.add(UI::label("Альянсов пока нет — создайте первый.", 22, UI::DIM, true));
}

std::unique_ptr<TextField> field(const char* name, const char* hint, int limit) {
    auto made = std::make_unique<TextField>();
    made->set_name(name);
    made->set_hint(hint);
    made->set_limit(limit);
    made->set_font_size(24);
    made->set_min_size({200, 60});
    return made;
}

void add_founding(Body& body) {
    auto name = UI::expand(field("alliance_name", "Название (3–24 буквы)", LONGEST_ALLIANCE_NAME));
    auto tag = field("alliance_tag", "Тег (2–4)", LONGEST_ALLIANCE_TAG);
    auto found = UI::gold_button("Создать", {}, 24, 200);
    found->set_name("found");
    make_errand(
        body, *found,
        [&net = body.shell.net, &name = *name, &tag = *tag] {
            return net.alliance_create(name.text(), tag.text());
        },
        [&body](const ActionResult&) { body.renew(); });
    body.add(UI::card(UI::vbox({UI::title("Или создать свой", 26),
                                UI::hbox({std::move(name), std::move(tag), std::move(found)}, 12)},
                               10)));
}

}  // namespace

std::vector<AllianceRow> best_first(std::vector<AllianceRow> alliances) {
    std::ranges::stable_sort(alliances, {}, [](const AllianceRow& alliance) {
        return std::pair(alliance.count >= alliance.max, -alliance.count);
    });
    return alliances;
}

void add_ways_in(Body& body) {
    Offer& offer = body.keep<Offer>("offer");
    if (offer.state == Offer::State::unknown) body.tasks().add(ask_for(body, offer));
    body.add(
        UI::label("Альянс — это помощь в стройке, общий чат, общие сборы на бегемотов и дракона и своя земля "
                  "с флагами.",
                  22, UI::CREAM, true));
    body.add(UI::title("Рекомендуем вступить", 26));
    if (offer.state == Offer::State::known)
        add_offer(body, offer);
    else
        body.add(waiting_for("Загрузка списка альянсов…",
                             offer.state == Offer::State::failed ? "Список альянсов не загрузился" : "",
                             [&body, &offer] {
                                 body.tasks().add(ask_for(body, offer));
                                 body.renew();
                             }));
    add_founding(body);
}
