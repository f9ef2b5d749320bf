#pragma once

#include <functional>

#include "server/settings.h"

/// The kingdom's server from its start to its end: it loads the kingdom, lets players in, plays each second,
/// saves now and then, and once more at the end.
///
/// `told_to_stop` says why it has to end, as in "SIGTERM"; "" to go on. `add_services` brings what happens
/// between players. Answers the program's exit status: 0 when all is saved.
int run_server(const ServerSettings& settings, const std::function<std::string()>& told_to_stop,
               const std::function<void(Realm&)>& add_services);
