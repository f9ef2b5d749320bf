/*
 * Checks how records are written as JSON and read back, driven by the fields they list. The
 * records at the top each bring some kinds of field: defaults, maps, optionals, words for enum
 * values, rows without keys, and keys that a record reads itself. The tests then go through the
 * rules of reading: a plain text, a table with strict keys, news on the wire that may contain
 * unknown words, and input from strangers. OrderedMap, which these records use, is tested at the
 * end.
 */
#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "base/json_reader.h"

enum class Colour { none, red, green };

struct Pair {
    Id what;
    int count = 0;
    // Reads one digit after the colon, so only counts from 0 to 9 come back as text wrote them.
    static std::optional<Pair> parse(std::string_view text) {
        const auto colon = text.find(':');
        if (colon == text.npos) return std::nullopt;
        return Pair{Id(text.substr(0, colon)), text[colon + 1] - '0'};
    }
    std::string text() const { return std::string(what.text()) + ':' + std::to_string(count); }
    friend bool operator==(const Pair&, const Pair&) = default;
};

template <>
inline constexpr auto names_of<Colour> = std::array{"", "red", "green"};

template <>
struct std::hash<Pair> {
    // Pairs that differ only in count share a hash, which is allowed; the comparison tells them
    // apart.
    std::size_t operator()(const Pair& pair) const { return std::hash<Id>{}(pair.what); }
};

struct Inner {
    Id key;
    double share = 0.5;
    static constexpr Fields fields{field("key", &Inner::key, required), field("share", &Inner::share)};
};

struct Outer {
    int level = 1;
    std::string name;
    std::vector<Inner> rows;
    OrderedMap<Pair, double> army;
    std::optional<double> arrive;
    Colour colour = Colour::none;
    std::vector<int> objects;
    double secret = 0;
    std::variant<double, Id> reward;
    std::array<int, 2> home{};
    std::vector<std::pair<double, std::string>> odds;
    static constexpr Fields fields{field("level", &Outer::level),
                                   field("name", &Outer::name, omit_empty),
                                   field("rows", &Outer::rows),
                                   field("army", &Outer::army, omit_empty),
                                   field("arrive", &Outer::arrive),
                                   field("colour", &Outer::colour, omit_empty),
                                   field("objs", &Outer::objects, keep, omit_empty),
                                   field("secret", &Outer::secret, only(Form::store), omit_empty),
                                   field("reward", &Outer::reward),
                                   field("home", &Outer::home),
                                   field("odds", &Outer::odds, omit_empty)};
};

struct Spot {
    double x = 0, y = 0;
    static constexpr auto row = std::tuple{&Spot::x, &Spot::y};
};

/// Only words that begin with a letter of their own.
struct KindId : Id {
    using Id::Id;
    // Hides Id::known, so that reading from strangers accepts words by their beginning instead of
    // asking whether they were met before.
    static std::optional<KindId> known(std::string_view text) {
        if (!text.starts_with("k_")) return std::nullopt;
        return KindId(text);
    }
};

struct Flag {
    Colour colour = Colour::red;
    std::vector<Colour> stripes;
    static constexpr Fields fields{field("colour", &Flag::colour),
                                   field("stripes", &Flag::stripes, all_or_nothing)};
};

struct Fleet {
    std::vector<Flag> flags;
    OrderedMap<Colour, std::vector<Colour>> seen;
    std::optional<Flag> own;
    int ships = 0;
    static constexpr Fields fields{field("flags", &Fleet::flags), field("seen", &Fleet::seen),
                                   field("own", &Fleet::own), field("ships", &Fleet::ships)};
};

struct Open {
    Spot spot;
    KindId kind;
    OrderedMap<Id, int> others;
    OrderedMap<Id, int> extras;
    // Worked out from others, so it is written but cannot be read back.
    std::size_t count() const { return others.size(); }
    static constexpr Fields fields{field("spot", &Open::spot), field("kind", &Open::kind),
                                   field("count", &Open::count, omit_empty),
                                   field("extras", &Open::extras, omit_empty, lenient)};
    static constexpr auto keyless = std::tuple{&Open::others};
    bool read_other(json::Reader& in, std::string_view key) {
        // Receives the keys that no field takes. count has to be skipped here, or it would land in
        // others as an entry of its own and change the next count.
        return key == "count" ? in.skip() : json::read(in, others[Id(key)]);
    }
    void write_other(json::Keys& keys) const {
        for (const auto& [key, value] : others) keys(key.text(), value);
    }
};

namespace {

// Starts from a new Outer each time, so that cases do not influence one another. No fault gives an
// empty text.
std::string fault_of(std::string_view text, json::Rules rules = {}) {
    Outer outer;
    const auto fault = json::parse(text, outer, rules);
    return fault ? fault->text() : "";
}

}  // namespace

TEST(Json, a_record_comes_back_as_it_was) {
    Outer outer;
    outer.level = 7;
    outer.name = "Ёж \"колючий\"\n\x01\\";
    outer.rows = {{"farm", 0.1}, {"mine", 5.0}};
    // Infantry comes before archer in the expected text: the map keeps the order of insertion and
    // does not sort.
    outer.army[{"infantry", 2}] = 12.5;
    outer.army[{"archer", 1}] = 3;
    outer.arrive = 1.5e300;
    outer.colour = Colour::green;
    outer.reward = Id("hero");
    outer.home = {3, -4};
    outer.odds = {{0.25, "x"}};
    const std::string text = json::text(outer);
    EXPECT_EQ(
        text,
        "{\"level\":7,\"name\":\"Ёж "
        "\\\"колючий\\\"\\n\\u0001\\\\\",\"rows\":[{\"key\":\"farm\",\"share\":0.1},"
        "{\"key\":\"mine\",\"share\":5}],\"army\":{\"infantry:2\":12.5,\"archer:1\":3},\"arrive\":1.5e+300,"
        "\"colour\":\"green\",\"reward\":\"hero\",\"home\":[3,-4],\"odds\":[[0.25,\"x\"]]}");
    Outer back;
    EXPECT_EQ(json::parse(text, back), std::nullopt);
    EXPECT_TRUE(back == outer);
}

TEST(Json, absent_keys_take_defaults_and_kept_fields_stay) {
    Outer outer;
    outer.level = 9;
    outer.objects = {1, 2};
    outer.secret = 42;
    outer.arrive = 3;
    // Reading is no merging: level goes back to its default of 1 and arrive is emptied. Only
    // objects, marked keep, and secret, which the wire form does not carry, stay as they were,
    // even though the text names secret.
    ASSERT_EQ(json::parse(R"({"secret": 7, "unknown": [{}, null, "x"]})", outer, {.form = Form::wire}),
              std::nullopt);
    EXPECT_EQ(outer.level, 1);
    EXPECT_EQ(outer.arrive, std::nullopt);
    EXPECT_EQ(outer.objects, (std::vector{1, 2}));
    EXPECT_EQ(outer.secret, 42) << "a form that does not carry a field must not change it";
    EXPECT_EQ(json::text(outer, Form::wire).find("secret"), std::string::npos);
}

TEST(Json, reals_are_short_and_exact) {
    // The fixed start gives the same numbers in each run.
    std::mt19937_64 random(1);
    for (int i = 0; i < 20000; ++i) {
        // Random bits reach doubles of very different sizes, but also infinities and NaN, which
        // are left out. Odd rounds use ordinary numbers below a million with up to three decimals
        // instead.
        double value = std::bit_cast<double>(random());
        if (!std::isfinite(value)) continue;
        if (i % 2) value = static_cast<double>(random() % 1000000000) / 1000;
        double back = 0;
        ASSERT_EQ(json::parse(json::text(value), back), std::nullopt);
        ASSERT_EQ(back, value);
    }
    EXPECT_EQ(json::text(std::vector{5.0, 0.1, -0.0, 1e15, 123456789012345678.0}),
              "[5,0.1,0,1000000000000000,123456789012345680]");
}

TEST(Json, faults_name_their_place) {
    // Places count lines and columns from 1 and point at the start of the value at fault: 2:25 is
    // the brace that opens the second row. C0 80 is an overlong form of the zero character, which
    // UTF-8 forbids, and ud800 is half of a surrogate pair.
    const std::pair<const char*, const char*> cases[] = {
        {"{\n \"rows\": [{\"key\": \"a\"}, {\"share\": 1}]}", "2:25 rows[1]: нет ключа «key»"},
        {"{\"level\": \"x\"}", "1:11 level: здесь нужно число"},
        {"{\"level\": 1e400}", "1:11 level: число слишком велико или мало"},
        {"{\"level\": 3000000000}", "1:11 level: число слишком велико"},
        {"{\"home\": [1]}", "1:10 home: здесь нужно значений: 2"},
        {"{\"home\": [1, 2, 3]}", "1:10 home: здесь нужно значений: 2"},
        {"{\"colour\": \"blue\"}", "1:12 colour: неизвестное слово «blue»"},
        {"{\"level\": 1} x", "1:14: лишнее после конца"},
        {"{\"name\": \"\xC0\x80\"}", "1:10 name: текст не в UTF-8"},
        {"{\"name\": \"\\ud800\"}", "1:10 name: половина знака в тексте"},
        {"", "1:1: здесь нужен набор ключей"},
    };
    for (const auto& [text, fault] : cases) EXPECT_EQ(fault_of(text), fault) << text;
    // Spellings that many number parsers accept but JSON does not.
    for (const char* number : {"01", "1.", ".5", "+1", "-", "1e", "NaN", "Infinity", "--1", "0x10"})
        EXPECT_NE(fault_of("{\"level\": " + std::string(number) + "}"), "") << number;
    EXPECT_NE(fault_of("{\"extra\": 1}", {.known_keys_only = true}), "");
}

TEST(Json, tables_hold_no_key_twice) {
    const json::Rules table{.known_keys_only = true};
    EXPECT_EQ(fault_of(R"({"level": 1, "name": "", "level": 2})", table), "1:26: ключ «level» уже был");
    EXPECT_EQ(fault_of(R"({"army": {"a:1": 1, "a:1": 2}})", table), "1:21 army: ключ «a:1» уже был");
    // Without the strict rule the same repetitions are no fault.
    EXPECT_EQ(fault_of(R"({"level": 1, "level": 2, "army": {"a:1": 1, "a:1": 2}})"), "");
}

TEST(Json, rows_and_keys_of_ones_own) {
    Open open;
    const std::string text = R"({"spot":[3,-0.5],"kind":"any"})";
    ASSERT_EQ(json::parse(text, open), std::nullopt);
    EXPECT_EQ(open.spot, (Spot{3, -0.5}));
    EXPECT_EQ(json::text(open), text);
    // Even with known keys only, these two are no fault, since read_other takes them.
    ASSERT_EQ(json::parse(R"({"one": 1, "two": 2})", open, {.known_keys_only = true}), std::nullopt);
    EXPECT_EQ(open.others, (OrderedMap<Id, int>{{"one", 1}, {"two", 2}}));
    const std::string own_keys = json::text(open);
    EXPECT_NE(own_keys.find(R"("count":2,"one":1,"two":2})"), own_keys.npos) << own_keys;
    Open again;
    ASSERT_EQ(json::parse(own_keys, again), std::nullopt);
    EXPECT_EQ(json::text(again), own_keys);
    // extras is lenient, so something other than a map there does not spoil the record.
    for (const char* no_map : {"[]", "5", "null", "\"x\""})
        EXPECT_FALSE(json::parse(R"({"extras": )" + std::string(no_map) + "}", again)) << no_map;
    EXPECT_TRUE(json::parse(R"({"spot": [1]})", open));
    // "any" lacks the beginning that KindId::known asks for, while "k_1" passes without having
    // been met.
    EXPECT_TRUE(json::parse(R"({"kind": "any"})", open, {.foreign = true}));
    EXPECT_FALSE(json::parse(R"({"kind": "k_1"})", open, {.foreign = true}));
}

TEST(Json, leaves_out_what_only_a_newer_kingdom_knows) {
    constexpr json::Rules TOLD{.form = Form::wire};
    Fleet fleet;
    const auto text_after = [&](std::string_view text) {
        const auto fault = json::parse(text, fleet, TOLD);
        return fault ? fault->text() : json::text(fleet);
    };
    // An unknown word removes the nearest thing that can be left out: a list entry, a map entry or
    // an optional. In seen only "blue" is dropped from the list, but stripes is all_or_nothing, so
    // there the whole flag goes.
    EXPECT_EQ(text_after(R"({"flags": [{"colour": "green"}, {"colour": "blue", "stripes": ["red"]},
                                       {"stripes": ["red", "blue"]}, {"colour": "red"}],
                             "seen": {"blue": ["red", {"a": []}], "red": ["green", "blue", "red"]},
                             "own": {"colour": "blue"}, "ships": 3})"),
              R"({"flags":[{"colour":"green","stripes":[]},{"colour":"red","stripes":[]}],)"
              R"("seen":{"red":["green","red"]},"ships":3})");

    Outer outer;
    // On the wire a longer row is read up to the length known here, whereas the plain rules above
    // call it a fault.
    EXPECT_FALSE(json::parse(R"({"home": [3, -4, {"a": 5}]})", outer, TOLD));
    EXPECT_EQ(outer.home, (std::array{3, -4}));

    Flag flag;
    EXPECT_TRUE(json::parse(R"({"colour": "blue"})", flag, TOLD)) << "nothing to leave out";
    EXPECT_TRUE(json::parse(R"({"flags": [{"colour": 5}]})", fleet, TOLD)) << "no word at all";
    // What is left out still has to be valid JSON, or damage behind an unknown word would pass
    // unnoticed.
    EXPECT_TRUE(json::parse(R"({"flags": [{"colour": "blue", "x": }]})", fleet, TOLD)) << "broken behind it";
    for (const json::Rules& rules :
         {json::Rules{}, json::Rules{.form = Form::store}, json::Rules{.form = Form::wire, .foreign = true}})
        EXPECT_TRUE(json::parse(R"({"flags": [{"colour": "blue"}]})", fleet, rules))
            << "what is kept has to stay whole";
}

TEST(Json, bounds_on_strangers) {
    // A thousand nested lists under a key that would be skipped anyway: skipping has a limit of
    // depth too.
    EXPECT_NE(fault_of(std::string("{\"x\":") + std::string(1000, '[') + std::string(1000, ']') + "}"), "");
    EXPECT_NE(fault_of("{\"level\": 1}", {.size = 5}), "");
    const json::Rules foreign{.foreign = true};
    for (const char* number : {"1.5", "-1"})
        EXPECT_NE(fault_of("{\"level\": " + std::string(number) + "}", foreign), "") << number;
    EXPECT_NE(fault_of(R"({"army": {"farm:1": -0.5}})", foreign), "") << "an amount";
    EXPECT_NE(fault_of(R"({"rows": [{"key": "never seen before"}]})", foreign), "");
    // Refusing the word must not have made an Id of it, or strangers could fill the table of known
    // words.
    EXPECT_EQ(Id::known("never seen before"), std::nullopt);
    // 2.0 is a whole number in spite of its point, and farm is a word that has already been made
    // into an Id.
    EXPECT_EQ(fault_of(R"({"level": 2.0, "rows": [{"key": "farm"}]})", foreign), "");
}

TEST(OrderedMap, keeps_the_order_when_it_grows_and_shrinks) {
    OrderedMap<int, int> map;
    // 101 is prime, so i * 7 % 101 gives 100 different keys in a scattered order. Erasing those of
    // even i leaves the values 1, 3, 5 and so on, which have to come out in that order.
    for (int i = 0; i < 100; ++i) map[i * 7 % 101] = i;
    for (int i = 0; i < 100; i += 2) map.erase(i * 7 % 101);
    EXPECT_EQ(map.size(), 50u);
    int expected = 1;
    for (const auto& [key, value] : map) {
        EXPECT_EQ(value, expected);
        EXPECT_EQ(map.get(key, -1), value);
        expected += 2;
    }
    // Key 0 belonged to i = 0 and was erased.
    EXPECT_EQ(map.find(0), nullptr);
}
