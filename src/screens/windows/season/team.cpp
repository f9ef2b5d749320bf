#include "screens/windows/season/team.h"

#include "content/heroes.h"
#include "game/season/arena.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"

namespace {

std::unique_ptr<Control> hero_card(Body& body, std::vector<HeroId>& chosen, HeroId id) {
    const Hero* const hero = data().hero(id);
    if (!hero) return nullptr;
    const bool is_chosen = std::ranges::find(chosen, id) != chosen.end();
    auto name = UI::label(std::string(hero->short_name()), 20);
    name->set_align(Align::CENTER, Align::BEGIN);
    auto content = UI::vbox(
        {UI::portrait(UI::face_tex(id.text()), 80, body.game.heroes.at(id).level), std::move(name)}, 2);
    auto card = is_chosen ? UI::card(std::move(content), Colour::hex("4a3510"), Colour::hex("ffd65a"))
                          : UI::card(std::move(content));
    card->set_name("hero_" + std::string(id.text()));
    card->on_tap = [&body, &chosen, id](Vec2) {
        if (const auto known = std::ranges::find(chosen, id); known != chosen.end())
            chosen.erase(known);
        else if (std::ssize(chosen) < arena::SQUADS)
            chosen.push_back(id);
        else
            return body.shell.toasts.show("Можно взять не больше трёх героев — сначала уберите одного");
        body.renew();
    };
    return card;
}

}  // namespace

std::vector<HeroId>& chosen_heroes(Body& body, const std::vector<HeroId>& usual) {
    const GameState& game = body.game;
    auto& chosen = body.remember<std::vector<HeroId>>("team");
    const auto is_missing = [&game](HeroId hero) { return !game.heroes.contains(hero); };
    std::erase_if(chosen, is_missing);
    if (chosen.empty()) std::ranges::remove_copy_if(usual, std::back_inserter(chosen), is_missing);
    if (chosen.empty())
        for (const auto& [hero, record] : game.heroes)
            if (std::ssize(chosen) < arena::SQUADS) chosen.push_back(hero);
    return chosen;
}

std::unique_ptr<Control> hero_choice(Body& body, std::vector<HeroId>& chosen) {
    auto heroes = UI::expand(std::make_unique<Flow>());
    for (const auto& [id, record] : body.game.heroes)
        if (auto card = hero_card(body, chosen, id)) heroes->add(std::move(card));
    return heroes;
}
