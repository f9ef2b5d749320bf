/*
 * Shrinks arena replays for storage and restores them. `pack()` replaces the soldiers in each
 * frame by what each group lost in that second, keeps extras only for seconds that have some, then
 * writes JSON, compresses it and encodes it as base64. `unpack()` takes these steps backwards and
 * rebuilds the frames from each group's initial count. A restored frame has its second, group
 * counts, side totals and extras filled in.
 */
#include "server/social/duel_tape.h"

#include "base/base64.h"
#include "base/zip.h"

namespace {

/// Second by second, a replay says again how many soldiers there are. What each group has lost is shorter by
/// half, once it is packed.
struct Tape {
    /// What a side did in a second besides plain blows.
    struct Deeds {
        // Written from the frame's own second but used by `unpack()` as an index, so frames have
        // to be numbered 0, 1, 2 and so on.
        int second = 0;
        BattleExtras a, b;

        static constexpr Fields fields{field("t", &Deeds::second), field("a", &Deeds::a, omit_empty),
                                       field("b", &Deeds::b, omit_empty)};
    };
    using Losses = std::vector<std::vector<int>>;  ///< of each group in each second

    ArenaReplay replay;  ///< without its frames
    std::size_t seconds = 0;
    Losses lost_a, lost_b;
    std::vector<Deeds> deeds;

    static constexpr Fields fields{field("replay", &Tape::replay), field("n", &Tape::seconds),
                                   field("a", &Tape::lost_a), field("b", &Tape::lost_b),
                                   field("deeds", &Tape::deeds)};
};

using Counts = std::vector<int> BattleFrame::*;

Tape::Losses losses(const std::vector<ReplayGroup>& groups, const std::vector<BattleFrame>& frames,
                    Counts counts) {
    Tape::Losses losses;
    for (std::size_t i = 0; i < groups.size(); ++i) {
        int left = groups[i].initial;
        std::vector<int>& lost = losses.emplace_back();
        for (const BattleFrame& frame : frames) {
            const std::vector<int>& now = frame.*counts;
            // Each loss is the drop since the second before: a group of 100 with counts 90, 90, 70
            // gives 10, 0, 20. A group that a frame does not list counts as 0 there.
            const int before = std::exchange(left, i < now.size() ? now[i] : 0);
            lost.push_back(before - left);
        }
    }
    return losses;
}

void replay_losses(const std::vector<ReplayGroup>& groups, const Tape::Losses& losses,
                   std::vector<BattleFrame>& frames, Counts counts, double BattleFrame::*total) {
    // Groups are the outer loop, so that each `push_back` below puts the counts into a frame in
    // the order of the groups.
    for (std::size_t i = 0; i < std::min(groups.size(), losses.size()); ++i) {
        int left = groups[i].initial;
        for (std::size_t second = 0; second < std::min(frames.size(), losses[i].size()); ++second) {
            // The reverse of `losses()`: 100 with losses 10, 0, 20 gives 90, 90, 70 again.
            left -= losses[i][second];
            (frames[second].*counts).push_back(left);
            // Totals are not on the tape but summed up here, so each side may be replayed only
            // once into the same frames.
            frames[second].*total += left;
        }
    }
}

}  // namespace

Written<std::string> duel_tape::pack(ArenaReplay replay) {
    // Takes the frames out first, so that the replay on the tape does not carry them as well.
    const std::vector<BattleFrame> frames = std::exchange(replay.frames, {});
    Tape tape{.replay = std::move(replay), .seconds = frames.size()};
    tape.lost_a = losses(tape.replay.groups_a, frames, &BattleFrame::groups_a);
    tape.lost_b = losses(tape.replay.groups_b, frames, &BattleFrame::groups_b);
    for (const BattleFrame& frame : frames)
        if (frame.extras_a != BattleExtras() || frame.extras_b != BattleExtras())
            tape.deeds.push_back({frame.second, frame.extras_a, frame.extras_b});
    return Written<std::string>(base64::encode(zip::pack(json::text(tape, Form::store))));
}

ArenaReplay duel_tape::unpack(const Written<std::string>& packed) {
    constexpr std::size_t LARGEST = 1 << 20;
    std::string written;
    // `read()` and `json::parse()` answer something true on a fault. A failure at any step leaves
    // `text` empty or stops at the parse, and the caller gets an empty replay.
    const auto bytes = packed.read(written) ? std::nullopt : base64::decode(written);
    const auto text = bytes ? zip::unpack(*bytes, LARGEST) : std::nullopt;
    Tape tape;
    if (!text || json::parse(*text, tape, {.form = Form::store})) return {};
    std::vector<BattleFrame> frames(tape.seconds);
    for (int second = 0; BattleFrame & frame : frames) frame.second = second++;
    const ArenaReplay& replay = tape.replay;
    replay_losses(replay.groups_a, tape.lost_a, frames, &BattleFrame::groups_a, &BattleFrame::troops_a);
    replay_losses(replay.groups_b, tape.lost_b, frames, &BattleFrame::groups_b, &BattleFrame::troops_b);
    for (const Tape::Deeds& deeds : tape.deeds)
        if (deeds.second >= 0 && deeds.second < std::ssize(frames)) {
            BattleFrame& frame = frames[static_cast<std::size_t>(deeds.second)];
            frame.extras_a = deeds.a;
            frame.extras_b = deeds.b;
        }
    tape.replay.frames = std::move(frames);
    return std::move(tape.replay);
}
