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
}

int Phone::send_call(std::string_view method, std::string arguments) {
    office.call(player, method, arguments);
    throw Sent{};
}
