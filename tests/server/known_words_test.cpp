#include <gtest/gtest.h>

#include <map>
#include <set>

#include "base/files.h"
#include "content/game.h"
#include "game/march/fight.h"
#include "protocol/messages.h"
#include "protocol/requests.h"
#include "server/keeper.h"

// Clients that the kingdom lets in can be older than its words. `known_words.json` holds those that the
// oldest of them knows, and tells whoever adds one whether that client still does.

namespace {

template <class>
struct Held {
    using Type = void;
};
template <class T>
struct Held<Written<T>> {
    using Type = T;
};
template <class T>
struct Held<SharedList<T>> {
    using Type = std::vector<T>;
};
template <>
struct Held<Reward> {
    using Type = OrderedMap<RewardKind, double>;
};
template <>
struct Held<LiveAnswer> {
    using Type = std::tuple<LiveView>;
};
template <>
struct Held<SiteAnswer> {
    using Type = std::tuple<GateStatus, HolyStatus>;
};
template <>
struct Held<Troop> {
    using Type = TroopType;
};
template <>
struct Held<TroopPair> {
    using Type = TroopType;
};

template <class T>
std::string name_of_type() {
    std::string text = __PRETTY_FUNCTION__;
    text.erase(0, text.find("T = ") + 4);
    return text.substr(0, text.find_first_of(";]"));
}

/// The enumerations whose words the kingdom's messages hold, and what a client does without for a word that
/// it doesn't know: an entry of a list, a part of a record, or else the whole message.
class Words {
  public:
    struct Enumeration {
        std::span<const char* const> words;
        std::set<std::string> losses;
    };
    std::map<std::string, Enumeration> all;

    template <class T>
    void find(const std::string& place = {}, const std::string& lost = {}) {
        if constexpr (NamedEnum<T>) {
            Enumeration& found = all[name_of_type<T>()];
            found.words = names_of<T>;
            found.losses.insert(lost.empty() ? "the whole message that has " + place : lost);
        } else if constexpr (!std::is_void_v<typename Held<T>::Type>) {
            find<typename Held<T>::Type>(place, lost);
        } else if constexpr (!std::is_arithmetic_v<T>) {
            if (seen_.insert(name_of_type<T>() + ' ' + lost).second) find_within<T>(place, lost);
        }
    }

  private:
    template <class T>
    void find_within(const std::string& place, const std::string& lost, bool can_lose = true) {
        const auto part = [&](const char* what) { return can_lose ? what + place : lost; };
        if constexpr (Record<T>) {
            T::fields.apply([&](const auto&... f) { (find_in_field<T>(f, lost), ...); });
        } else if constexpr (json::IsMap<T>::value) {
            find<typename T::key_type>(place, part("a row of "));
            find<typename T::mapped_type>(place, part("a row of "));
        } else if constexpr (requires(T value) { value.has_value(); }) {
            find<std::remove_cvref_t<decltype(*std::declval<T&>())>>(place, part(""));
        } else if constexpr (json::Word<T> || PlainRow<T>) {
            // Neither holds a word of ours.
        } else if constexpr (requires { std::tuple_size<T>::value; }) {
            [&]<std::size_t... I>(std::index_sequence<I...>) {
                (find<std::tuple_element_t<I, T>>(place, lost), ...);
            }
            (std::make_index_sequence<std::tuple_size_v<T>>{});
        } else if constexpr (requires { typename T::value_type; }) {
            find<typename T::value_type>(place, part("an entry of "));
        }
    }

    template <class T, class F>
    void find_in_field(const F& field, const std::string& lost) {
        if constexpr (std::is_member_object_pointer_v<decltype(field.member)>) {
            using Member = std::remove_cvref_t<decltype(std::declval<T&>().*field.member)>;
            const std::string place = name_of_type<T>() + '.' + std::string(field.key);
            if (field.traits.is_all_or_nothing)
                find_within<Member>(place, lost, false);
            else if (field.traits.in(Form::wire))
                find<Member>(place, lost);
        }
    }

    std::set<std::string> seen_;
};

Words words_of_the_kingdom() {
    Words words;
    words.find<WorldMessage>();
    words.find<StateMessage>();
    words.find<ObjectsMessage>();
    words.find<OthersMessage>();
    words.find<LiveView>();
    words.find<HeadsMessage>();
    words.find<ReportMessage>();
#define REQUEST(id, signature, ...) words.find<decltype(request::id)::Answer>();
#define QUESTION REQUEST
#include "protocol/requests.def"
#undef QUESTION
#undef REQUEST
    return words;
}

struct KnownWords {
    int build = 0;
    OrderedMap<std::string, std::vector<std::string>> known, left_out;

    static constexpr Fields fields{field("build", &KnownWords::build), field("known", &KnownWords::known),
                                   field("left_out", &KnownWords::left_out)};
};

constexpr const char* TABLE = "tests/server/known_words.json";

}  // namespace

TEST(KnownWords, are_all_that_the_kingdom_says_to_its_oldest_clients) {
    KnownWords table;
    const auto fault = json::parse(files::read(TABLE), table, {.known_keys_only = true});
    ASSERT_FALSE(fault) << fault->text();
    EXPECT_EQ(table.build, BUILD_MIN_CLIENT)
        << "The oldest clients are newer now. Move what they know from \"left_out\" to \"known\" in "
        << TABLE;
    EXPECT_GE(data().world.rings.size_min_client, BUILD_MIN_CLIENT) << "in data/world.json";

    const Words words = words_of_the_kingdom();
    for (const auto& [name, known] : table.known)
        EXPECT_TRUE(words.all.contains(name)) << name << " in " << TABLE;
    for (const auto& [name, enumeration] : words.all) {
        const std::vector<std::string>* const known = table.known.find(name);
        if (!known) continue;  // the key before such a word is new, too, and clients pass over it
        const std::vector<std::string> left_out = table.left_out.get(name, {});
        std::string losses;
        for (const std::string& loss : enumeration.losses) losses += "\n  " + loss;
        for (const std::string word : enumeration.words) {
            if (std::ranges::find(*known, word) != known->end()) continue;
            if (std::ranges::find(left_out, word) != left_out.end()) continue;
            ADD_FAILURE()
                << "Clients of build " << table.build << " don't know \"" << word << "\" of " << name
                << ". What has that word, they leave out:" << losses
                << "\nIf they can play without, add it to \"left_out\" in " << TABLE
                << ". If not, they have to be renewed: raise CLIENT_BUILD, BUILD_MIN_CLIENT and, in "
                   "data/world.json, size_min_client.";
        }
    }
}
