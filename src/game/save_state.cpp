#include "game/save_state.h"

bool SaveState::read_other(json::Reader& in, std::string_view key) {
    return key.starts_with("fog") ? fog.read_key(in, key) : in.skip();
}
