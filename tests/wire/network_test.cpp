#include "wire/network.h"

#include <gtest/gtest.h>

TEST(Network, is_one_address_of_ipv4_and_a_home_of_ipv6) {
    const struct {
        const char *address, *network;
    } cases[] = {
        {"203.0.113.7", "203.0.113.7"},
        {"::ffff:203.0.113.7", "203.0.113.7"},
        {"2001:db8:1:2a00::1", "2001:db8:1:2a00::/56"},
        {"2001:db8:1:2aff:1:2:3:4", "2001:db8:1:2a00::/56"},
        {"2001:DB8:1:2B00::1", "2001:db8:1:2b00::/56"},
        {"unknown", "unknown"},
        {"", ""},
    };
    for (const auto& [address, network] : cases) EXPECT_EQ(network::of(address), network) << address;
}

TEST(Network, of_whoever_asks_is_named_by_a_proxy_on_this_machine_alone) {
    const struct {
        const char *peer, *forwarded, *network;
    } cases[] = {
        {"127.0.0.1", "", "127.0.0.1"},
        {"127.0.0.1", "10.0.0.1, 203.0.113.7", "203.0.113.7"},
        {"::1", "2001:db8:1:2a00::1", "2001:db8:1:2a00::/56"},
        {"::ffff:127.0.0.1", "203.0.113.7", "203.0.113.7"},
        {"203.0.113.7", "10.0.0.1", "203.0.113.7"},
        {"2001:db8:1:2a00::1", "10.0.0.1", "2001:db8:1:2a00::/56"},
    };
    for (const auto& [peer, forwarded, network] : cases)
        EXPECT_EQ(network::of_asker(peer, forwarded), network) << peer << " " << forwarded;
}
