#pragma once

#include <functional>
#include <memory>

#include "base/json_reader.h"

// The storage takes no large values. So the kingdom's world is cut into pieces, each of which says where its
// value belongs, and several of them make a part.

enum class PieceMode : std::uint8_t {
    set,
    merge,   ///< adds keys to an object
    append,  ///< adds items to a list
};
template <>
inline constexpr auto names_of<PieceMode> = std::array{"set", "merge", "append"};

struct WorldPiece {
    std::vector<std::string> path;  ///< the keys that lead there
    PieceMode mode = PieceMode::set;
    json::Raw value;

    static constexpr Fields fields{field("p", &WorldPiece::path, required),
                                   field("m", &WorldPiece::mode, required),
                                   field("v", &WorldPiece::value, required)};
};

struct WorldPart {
    std::int64_t generation = 0;  ///< all parts of one save have the same
    std::vector<WorldPiece> pieces;

    static constexpr Fields fields{field("gen", &WorldPart::generation, required),
                                   field("pieces", &WorldPart::pieces, required)};
};

/// The size of a part in bytes. Only a single value can be larger.
inline constexpr std::size_t PART_LIMIT = 150'000;

/// Adds the pieces of a value. They are to be applied in their order.
void cut(const std::vector<std::string>& path, std::string_view value, std::vector<WorldPiece>& pieces);

/// Puts pieces together to parts, in their order. It holds one part at a time: a kingdom can be large.
class Packer {
  public:
    explicit Packer(std::int64_t generation) : part_{.generation = generation} {}

    /// Answers the part that was full already, if there is one.
    std::optional<WorldPart> add(WorldPiece piece);
    std::optional<WorldPart> finish();

  private:
    WorldPart part_;
    std::size_t size_ = 0;
};

/// A value that is put together from its pieces.
class Assembly {
  public:
    void apply(WorldPiece piece);

    /// The value of a key at the top, as text; nothing when there is none.
    std::optional<std::string> text_of(const std::string& key) const;

    /// Takes the members of an object at the top out of it, one after the other, each as text.
    void take_members(const std::string& key,
                      const std::function<void(const std::string& key, const std::string& text)>& take);

  private:
    /// Only what pieces go into is taken apart, and everything else stays text.
    struct Node {
        enum class Kind { text, list, object } kind = Kind::text;
        std::string text;  ///< a value, or the items of a list
        OrderedMap<std::string, std::unique_ptr<Node>> members;

        void open(Kind wanted);
        Node& member(const std::string& key);
        void write_json(json::Writer& out) const;
        std::string as_text() const;
    };
    Node top_;
};
