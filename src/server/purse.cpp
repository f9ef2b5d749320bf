#include "server/purse.h"

#include "game/march/actions.h"
#include "protocol/requests.h"

namespace {

/// Mere questions, and what brings armies home. Others are told no more of that than of what it ends.
constexpr std::string_view FREE[] = {
    action::recall.name, action::retreat.name,  action::halt.name,           request::gate_view.name,
    request::live.name,  request::war.name,     request::alliance_life.name, request::arena.name,
    request::rank.name,  request::profile.name, request::report.name,        request::report_heads.name};

}  // namespace

bool Purse::refuses(Id uid, std::string_view order, std::int64_t now) const {
    const auto found = paid_at_.find(uid);
    const bool is_empty =
        found != paid_at_.end() && found->second - static_cast<double>(now) > MOST / PER_SECOND;
    return is_empty && std::ranges::count(FREE, order) == 0;
}
