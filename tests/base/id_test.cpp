/*
 * Checks that an Id gives back exactly the text it was made from, and that Id::known finds an Id
 * without making a new one. What is known depends on the simulation side whose Turn is running.
 */
#include "base/id.h"

#include <gtest/gtest.h>

#include <string>

#include "base/simulation.h"

namespace {

TEST(Id, gives_its_text_back) {
    // Many of these look like a letter with a number but would change if rewritten from it, as k01
    // would become k1, or are too large for one.
    for (const char* text :
         {"", "farm", "k", "k0", "k1", "k01", "k536870911", "k536870912", "k99999999999999999999", "af7",
          "f12", "e3", "e3x", "ae3", "1", "k-1", "k+1", "K1"}) {
        const Id id(text);
        EXPECT_EQ(id.text(), text);
        EXPECT_EQ(id, Id(std::string(text)));
        EXPECT_EQ(Id::known(text), id);
    }
}

TEST(Id, knows_objects_without_having_met_them) {
    EXPECT_TRUE(Id::known("k123456"));
    EXPECT_EQ(Id::known("k0123456"), std::nullopt);
    EXPECT_EQ(Id::known("march 9"), std::nullopt);
    const std::string_view first = Id("k1").text(), second = Id("f1").text();
    EXPECT_EQ(first, "k1") << "several can be used at once";
    EXPECT_EQ(second, "f1");
}

TEST(Id, is_known_only_to_the_side_that_has_met_it) {
    using simulation::Side, simulation::Turn;
    const Id old("before both");
    {
        const Turn clients(Side::clients);
        const Id seen("seen by clients");
        EXPECT_EQ(Id::known("seen by clients"), seen);
        EXPECT_EQ(Id::known("before both"), old);
    }
    const Turn kingdom(Side::kingdom);
    EXPECT_EQ(Id::known("seen by clients"), std::nullopt);
    EXPECT_EQ(Id::known("before both"), old);
    const Id met("seen by clients");
    EXPECT_EQ(Id::known("seen by clients"), met);
}

}  // namespace
