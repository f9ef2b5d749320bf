/*
 * Cuts a long JSON text into pieces, packs these into parts of limited size and builds the text
 * again from them. cut() first sets an empty object or list, then fills it with chunks; Packer
 * gathers pieces into parts; Assembly applies them to a tree whose nodes stay plain text until
 * something goes into them. Pieces must be applied in the order they were cut, since a set wipes
 * out all below its path and an append adds at the end. The scanning checks nothing: it needs
 * valid JSON without spaces between its signs.
 */
#include "server/world_parts.h"

namespace {

/// The quote that ends a text, by the place of the one that begins it.
std::size_t closing_quote(std::string_view text, std::size_t at) {
    for (;;) {
        at = text.find('"', at + 1);
        std::size_t before = at;
        while (text[before - 1] == '\\') --before;
        // An even number of backslashes before the quote only escape each other. In "a\"b" the
        // inner quote has one before it and the search goes on; in "a\\" the last has two and ends
        // the text.
        if ((at - before) % 2 == 0) return at;  // else it belongs to the text
    }
}

/// Where a value ends that begins at a place of a text which we have written ourselves.
std::size_t end_of(std::string_view text, std::size_t at) {
    int depth = 0;
    for (; at < text.size(); ++at) switch (text[at]) {
            case '"':
                // Jumps over the whole string, so that brackets and commas inside it are not
                // counted.
                at = closing_quote(text, at);
                if (depth == 0) return at + 1;
                break;
            case '{':
            case '[':
                ++depth;
                break;
            case '}':
            case ']':
                // A bracket at depth 0 belongs to the container around the value, so a number or
                // word ends before it. From the start of 12,"b" the answer is 2, the place of the
                // comma.
                if (depth == 0) return at;
                if (--depth == 0) return at + 1;
                break;
            case ',':
                if (depth == 0) return at;
                break;
            default:
                break;
        }
    return at;
}

/// Calls `take(key, value)` for each member of an object or item of a list, both as they stand in the text.
template <class Take>
void each_element(std::string_view text, Take take) {
    const bool has_keys = text.front() == '{';
    for (std::size_t at = 1; at < text.size() - 1; ++at) {  // over the comma
        // In {"a":1,"b":2} the first key ends at 4, where the colon is, and its value runs from 5
        // to 6. Keys keep their quotes; in a list the key is empty.
        const std::size_t colon = has_keys ? end_of(text, at) : at;
        const std::size_t from = has_keys ? colon + 1 : at, to = end_of(text, from);
        take(text.substr(at, colon - at), text.substr(from, to - from));
        at = to;
    }
}

// Paths and the tree use keys without quotes and escapes, so a written key is decoded first.
std::string key_of(std::string_view written) {
    std::string key;
    static_cast<void>(json::parse(written, key));
    return key;
}

}  // namespace

void cut(const std::vector<std::string>& path, std::string_view value, std::vector<WorldPiece>& pieces) {
    const bool is_object = value.front() == '{', is_list = value.front() == '[';
    // Numbers, words and strings cannot be divided and go out whole, whatever their length.
    if (value.size() <= PART_LIMIT || (!is_object && !is_list)) {
        pieces.push_back({path, PieceMode::set, {std::string(value)}});
        return;
    }
    // Comes before all that goes into it, as a later set would wipe out the members already there.
    pieces.push_back({path, PieceMode::set, {is_object ? "{}" : "[]"}});

    const PieceMode mode = is_object ? PieceMode::merge : PieceMode::append;
    const std::string open = is_object ? "{" : "[", close = is_object ? "}" : "]";
    std::string chunk;
    const auto finish = [&] {
        if (!chunk.empty()) pieces.push_back({path, mode, {open + std::exchange(chunk, {}) + close}});
    };
    each_element(value, [&](std::string_view key, std::string_view element) {
        // Only members of objects can be cut further, as a path is made of keys. A long item of a
        // list goes out whole.
        if (is_object && element.size() > PART_LIMIT) {
            std::vector<std::string> longer = path;
            longer.push_back(key_of(key));
            return cut(longer, element, pieces);
        }
        // The 2 is for colon and comma. If the limit were 100, a chunk of 90 with a key of 3 and
        // an element of 6 would come to 101 and be closed first.
        if (!chunk.empty() && chunk.size() + key.size() + element.size() + 2 > PART_LIMIT) finish();
        if (!chunk.empty()) chunk += ',';
        if (is_object) chunk.append(key) += ':';
        chunk += element;
    });
    finish();
}

// Returns the part that was closed to make room, without this piece, which begins the next one.
// After the last piece the caller has to call finish() for the rest.
std::optional<WorldPart> Packer::add(WorldPiece piece) {
    constexpr std::size_t FRAME = 24;  // the signs around path, mode and value
    std::size_t size = piece.value.text.size() + FRAME;
    // An estimate: the path "a", "bc" with a value of 10 gives 10 + 24 + 4 + 5 = 43.
    for (const std::string& key : piece.path) size += key.size() + 3;
    std::optional<WorldPart> full;
    // A piece that is over the limit by itself goes into a part alone: with nothing gathered yet,
    // finish() returns nothing.
    if (size_ + size > PART_LIMIT) full = finish();
    size_ += size;
    part_.pieces.push_back(std::move(piece));
    return full;
}

std::optional<WorldPart> Packer::finish() {
    if (part_.pieces.empty()) return std::nullopt;
    size_ = 0;
    // The generation stays, so the following parts carry it too.
    return WorldPart{part_.generation, std::exchange(part_.pieces, {})};
}

void Assembly::apply(WorldPiece piece) {
    Node* node = &top_;
    // Missing nodes are made on the way; an empty path means the top itself.
    for (const std::string& key : piece.path) node = &node->member(key);
    std::string& value = piece.value.text;
    switch (piece.mode) {
        case PieceMode::set:
            *node = {.text = std::move(value)};
            return;
        case PieceMode::append:
            node->open(Node::Kind::list);
            // An empty list would leave a comma with nothing after it.
            if (value.size() <= 2) return;
            if (!node->text.empty()) node->text += ',';
            // The node keeps its items without brackets: 1,2 and a piece [3] become 1,2,3.
            node->text.append(value, 1, value.size() - 2);
            return;
        case PieceMode::merge:
            each_element(value, [node](std::string_view key, std::string_view element) {
                // Replaces the member as a whole; members that the piece does not name stay.
                node->member(key_of(key)) = {.text = std::string(element)};
            });
    }
}

std::optional<std::string> Assembly::text_of(const std::string& key) const {
    const auto* const found = top_.members.find(key);
    if (!found) return std::nullopt;
    return (*found)->as_text();
}

void Assembly::take_members(
    const std::string& key,
    const std::function<void(const std::string& key, const std::string& text)>& take) {
    auto* const found = top_.members.find(key);
    if (!found) return;
    (*found)->open(Node::Kind::object);
    // Each node is freed once `take` returns, so the texts never all exist twice. Until the loop
    // ends the members hold null pointers, so `take` must not read this assembly. An empty object
    // stays behind under the key.
    for (auto& [name, member] : (*found)->members) take(name, std::exchange(member, nullptr)->as_text());
    (*found)->members.clear();
}

/// Takes a text apart, once something goes into it. What is of another kind gives way.
void Assembly::Node::open(Kind wanted) {
    if (kind == wanted) return;
    const std::string before = std::exchange(text, {});
    // Two signs or fewer, such as [] or {}, have nothing inside to keep.
    const bool fits =
        kind == Kind::text && before.size() > 2 && before[0] == (wanted == Kind::list ? '[' : '{');
    // Must be set before elements go in: member() calls open() again, which returns at once only
    // if the kind is already right.
    kind = wanted;
    members.clear();
    if (!fits) return;
    if (kind == Kind::list)
        text = before.substr(1, before.size() - 2);
    else
        each_element(before, [this](std::string_view key, std::string_view element) {
            // Just one level is taken apart: {"a":[1,2]} gives a member a that still has the text
            // [1,2].
            member(key_of(key)).text = element;
        });
}

Assembly::Node& Assembly::Node::member(const std::string& key) {
    open(Kind::object);
    std::unique_ptr<Node>& found = members[key];
    if (!found) found = std::make_unique<Node>();
    // Nodes are held by pointer, so this reference stays good when more members are added.
    return *found;
}

void Assembly::Node::write_json(json::Writer& out) const {
    switch (kind) {
        case Kind::text:
            // A node that was made but never given a value is written as null.
            out.raw(text.empty() ? "null" : text);
            return;
        case Kind::list:
            out.raw('[');
            out.raw(text);
            out.raw(']');
            return;
        case Kind::object: {
            json::Keys keys(out);
            for (const auto& [key, node] : members) keys(key, *node);
            keys.close();
        }
    }
}

std::string Assembly::Node::as_text() const {
    json::Writer out(Form::store);
    write_json(out);
    return out.take();
}
