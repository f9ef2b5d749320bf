#pragma once

#include "content/kinds.h"

/// What gates and holy sites share: a guard that gives way to an alliance.
namespace garrison {

std::int64_t troops_n(const Army& army);

/// What of a beaten guard stays for the new holder.
Army owner_guard(const Army& guard, double owner_share);

}  // namespace garrison
