#include "life/phone.h"

#include <stdexcept>

#include "game/save.h"

Phone::Phone(Office& office, GameState& player)
    : office(office), player(player), state(player.clock, GameState::Mode::predicting) {
    state.world = this;
    state.net = this;
    refresh();
}

void Phone::refresh() {
    if (state.kingdom != player.kingdom) state.settle_on(*player.kingdom, *player.nav);
    const auto fault = apply_state(state, state_text(player, Form::wire), Form::wire);
    if (fault) throw std::runtime_error(fault->text());
    state.fog = player.fog;  // it comes in messages of its own
    others_.clear();
    for (const GameState* const other : office.realm.players())
        for (const March& march : other->marches)
            if (other != &player && other->map_id == player.map_id)
                others_.push_back(rules::seen_by_others(*other, march));
    alliance_ = {};
    for (const auto& service : office.realm.services()) service->show(player, alliance_);
}

Task<json::Raw> Phone::k(std::string method, std::string arguments, double) {
    co_return office.request(player, method, arguments);
}

int Phone::send_call(std::string_view method, std::string arguments) {
    office.call(player, method, arguments);
    throw Sent{};
}
