#include "server/rate_limit.h"

#include <algorithm>

#include "game/defence/actions.h"
#include "game/progress/actions.h"
#include "protocol/messages.h"
#include "protocol/requests.h"

struct RateLimit::Rule {
    std::string_view what;
    int most;
    double seconds;
    const char* refusal;
};

const char* RateLimit::refusal(Id uid, std::string_view what, double now) {
    static constexpr Rule RULES[] = {
        {action::set_avatar.name, 1, 2, TOO_OFTEN}, {request::profile.name, 2, 1, TOO_OFTEN},
        {request::rename.name, 1, 10, TOO_OFTEN},   {request::set_alliance.name, 5, 5, TOO_OFTEN},
        {action::extinguish.name, 1, 2, "нельзя"},  {AuthMessage::KIND, 10, 10, TOO_OFTEN}};
    const auto rule = std::ranges::find(RULES, what, &Rule::what);
    if (rule == std::end(RULES)) return nullptr;
    std::erase_if(deeds_, [now](const Deed& deed) { return now - deed.at >= deed.rule->seconds; });
    const auto is_same = [&](const Deed& deed) { return deed.uid == uid && deed.rule == rule; };
    if (std::ranges::count_if(deeds_, is_same) >= rule->most) return rule->refusal;
    deeds_.push_back({uid, rule, now});
    return nullptr;
}
