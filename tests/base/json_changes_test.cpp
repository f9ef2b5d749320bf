/*
 * Checks the difference between two records written as JSON: changes compares the texts and change
 * applies the result to a record. Applied to the older record, it has to give the newer one.
 */
#include "base/json_changes.h"

#include <gtest/gtest.h>

namespace {

struct City {
    std::string name;
    int power = 0;
    double x = 0;
    std::vector<int> path;
    std::optional<int> wall;

    static constexpr Fields fields{field("name", &City::name), field("power", &City::power),
                                   field("x", &City::x), field("path", &City::path, omit_empty),
                                   field("wall", &City::wall)};
    friend bool operator==(const City&, const City&) = default;
};

}  // namespace

TEST(JsonChanges, bring_one_record_to_another) {
    // The quotes and the comma inside the name must not be taken for the end of a value when texts
    // are compared.
    const City plain{.name = "Ясный, \"Брод\"", .power = 5, .x = 0.1};
    City strong = plain, besieged = plain;
    strong.power = 6;
    besieged.path = {1, 2};
    besieged.wall = 7;
    // In pairs from besieged to another city, path and wall have to be emptied again, so a key
    // that is gone must be told too.
    const City all[] = {plain, strong, besieged, City()};
    for (const City& before : all)
        for (const City& now : all) {
            City known = before;
            ASSERT_TRUE(json::change(
                known, json::changes(json::text(before, Form::wire), json::text(now, Form::wire))));
            EXPECT_EQ(known, now);
        }
    EXPECT_EQ(json::changes(json::text(plain, Form::wire), json::text(strong, Form::wire)), R"({"power":6})");
}

TEST(JsonChanges, of_damaged_news_are_told) {
    City city;
    EXPECT_FALSE(json::change(city, R"({"power":"much"})"));
}
