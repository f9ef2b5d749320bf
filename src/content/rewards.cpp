/*
 * Reads, merges and writes rewards, kept as a list of parts in the order of arrival. When reading,
 * the key gives the kind, and the kind decides whether the value fills the amount, the id or the
 * troops of the part. Writing makes the same choice from the kind and from whether the id is
 * empty.
 */
#include "content/rewards.h"

#include <algorithm>

namespace {

using Value = json::Reader::Kind;

// Fewer than nine digits means at most 99999999, so std::stoi in read_hero can't overflow a 32-bit
// int.
bool is_whole_number(std::string_view text) {
    return !text.empty() && text.size() < 9 &&
           std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

/// A hero is named by its id, or by its place in the list of the player's race.
bool read_hero(json::Reader& in, RewardPart& part) {
    if (in.kind() == Value::number) return json::read(in, part.amount);
    std::string_view text;
    if (!in.text(text)) return false;
    // Digits in quotes count as a place too: "3" sets amount to 3 and leaves the id empty, while
    // other text is read as an id.
    if (!is_whole_number(text)) return json::from_text(in, text, part.id);
    part.amount = std::stoi(std::string(text));
    return true;
}

bool read_value(json::Reader& in, RewardPart& part) {
    switch (part.kind) {
        case RewardKind::second_queue:
        case RewardKind::hero_any:
            // The key alone grants one of these, so its value is skipped whatever it is.
            part.amount = 1;
            return in.skip();
        case RewardKind::hero:
            return read_hero(in, part);
        case RewardKind::artifact:
        case RewardKind::skill_card:
        case RewardKind::frame:
        case RewardKind::skin:
            return json::read(in, part.id);
        case RewardKind::troops:
            return json::read(in, part.troops);
        default:
            return json::read(in, part.amount);
    }
}

}  // namespace

const RewardPart* Reward::find(RewardKind kind) const {
    const auto found = std::ranges::find(parts_, kind, &RewardPart::kind);
    return found == parts_.end() ? nullptr : &*found;
}

void Reward::add(RewardKind kind, double amount) {
    // Joins the first part of that kind. The overload that takes a whole RewardPart appends
    // without this search.
    const auto found = std::ranges::find(parts_, kind, &RewardPart::kind);
    if (found == parts_.end())
        parts_.emplace_back(kind, amount);
    else
        found->amount += amount;
}

bool Reward::read_json(json::Reader& in) {
    parts_.clear();
    return in.object([&](std::string_view key) { return read_part(in, key); });
}

bool Reward::read_part(json::Reader& in, std::string_view key) {
    const auto kind = kind_named<RewardKind>(key);
    if (!kind) return in.rules().known_keys_only ? in.refuse_key(key) : in.skip();
    // Must come before emplace_back below, or find would meet the new part itself and refuse every
    // key.
    if (find(*kind)) return in.refuse_again(key);
    return read_value(in, parts_.emplace_back(*kind, 0.0));
}

void Reward::write_json(json::Writer& out) const {
    out.raw('{');
    for (const RewardPart& part : parts_) {
        if (&part != &parts_.front()) out.raw(',');
        out.text(name_of(part.kind));
        out.raw(':');
        if (part.kind == RewardKind::troops)
            json::write(out, part.troops);
        else if (!part.id.empty())
            json::write(out, part.id);
        else
            json::write(out, part.amount);
    }
    out.raw('}');
}
