#include "wire/network.h"

#include <algorithm>
#include <boost/asio/ip/address.hpp>

#include "base/text.h"

namespace ip = boost::asio::ip;

/// Homes get 56 bits of their own, or more; each of the networks in it has 64.
constexpr unsigned HOME = 56;

/// As a server of both kinds sees them, those of IPv4 have the form of the others.
static ip::address plain(const ip::address& address) {
    if (!address.is_v6() || !address.to_v6().is_v4_mapped()) return address;
    return ip::make_address_v4(ip::v4_mapped, address.to_v6());
}

std::string network::of(std::string_view address) {
    boost::system::error_code fault;
    const ip::address whole = plain(ip::make_address(std::string(address), fault));
    if (fault) return std::string(address);
    if (whole.is_v4()) return whole.to_string();
    auto bytes = whole.to_v6().to_bytes();
    std::fill(bytes.begin() + HOME / 8, bytes.end(), 0);
    return ip::address_v6(bytes).to_string() + "/" + std::to_string(HOME);
}

std::string network::of_asker(const std::string& peer, std::string_view forwarded) {
    boost::system::error_code fault;
    const bool is_here = plain(ip::make_address(peer, fault)).is_loopback() && !fault;
    if (!is_here || forwarded.empty()) return of(peer);
    return of(text::trim(forwarded.substr(forwarded.rfind(',') + 1)));
}
