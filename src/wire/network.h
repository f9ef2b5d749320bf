#pragma once

#include <string>
#include <string_view>

// Who asks, where it counts how much one asks: nobody knows people, only where they are.

namespace network {

/// The network in which an address lies. Of IPv4 a home has one address. Of IPv6 it has all that begin alike,
/// and could take another for each request.
std::string of(std::string_view address);

/// The network of whoever asks over a connection from `peer`. Behind a proxy on this machine all have its
/// address, so it names theirs at the end of `forwarded`.
std::string of_asker(const std::string& peer, std::string_view forwarded);

}  // namespace network
