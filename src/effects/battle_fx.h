#pragma once

#include "effects/signs.h"
#include "effects/skill_fx.h"
#include "effects/slow_frames.h"
#include "effects/warm_up.h"

/// Draws battles: their soldiers, who wins, what it costs, and what the heroes do. All lengths are in map
/// pixels. A battle looks the same whenever it is drawn for the same second.
///
///     fx.begin({.t = frame.t, .zoom = frame.zoom});
///     for (const Seen& battle : in_sight) fx.draw(item, battle.at, battle.view);
///     fx.end(item);
class BattleFx {
  public:
    static constexpr Colour GREEN = Colour::hex("4fd16a");   ///< the player
    static constexpr Colour BLUE = Colour::hex("5fb2ff");    ///< his allies
    static constexpr Colour RED = Colour::hex("e8483a");     ///< his enemies
    static constexpr Colour YELLOW = Colour::hex("e6c35a");  ///< strangers

    explicit BattleFx(FramePlaces& places) : places_(places) {}

    /// To be called in each frame from which on a battle could come into sight at that zoom. For about a
    /// millisecond it prepares letters and pictures, so that the first frame of the battle doesn't wait.
    void warm(double zoom) { warm_up_.work(zoom); }

    struct Frame {
        double t = 0;     ///< the clock by which figures move
        double zoom = 1;  ///< pixels of the canvas for one of the map
        bool fx_low = false;
        bool result_card = false;  ///< the screen tells the result itself
    };
    /// Before the first battle of every frame, and in frames without one.
    void begin(const Frame& frame);

    /// Around the target, whose centre is `T`.
    void draw(Item& item, Vec2 T, const BattleView& V);
    /// Two armies in the open field, whose middle is `M`. Side "b" stands in the direction `d` from it.
    void draw_field(Item& item, Vec2 M, Vec2 d, const BattleView& V);
    /// After the last one: bars, numbers and names of all battles, which keep clear of each other and cover
    /// everybody's soldiers. Into the same item, or one above it.
    void end(Item& item);

    // What the last `draw` has left.

    std::vector<BattleSquad> last_squads;
    std::vector<Rect> last_figs;  ///< what each figure covers

    /// What the last `draw_field` has left of each side.
    struct FieldSide {
        Vec2 mid;  ///< where it stands
        std::vector<BattleFigure> figs;
        double n = 0, n0 = 1;
    };
    std::array<FieldSide, 2> last_field;

    /// For developers: if it is there, `draw` adds how far from the wall each column of soldiers stands, in
    /// pixels of the screen.
    std::optional<std::vector<double>> wall_gaps;

    /// How strongly the camera trembles: battles raise it, who holds the camera lowers it.
    double shake = 0;

  private:
    double px() const { return 1 / std::max(frame_.zoom, 0.05); }
    void draw_ground(Item& item, Vec2 T, const BattleView& V);
    std::vector<BattleFigure> stand(Item& item, Vec2 T, const BattleView& V, const BattleMoment& moment);
    std::span<const BattleFigure> add_outer(std::vector<BattleFigure>& figures, BattleSquad& squad, Vec2 T,
                                            const BattleView& V, const BattleMoment& moment);
    void draw_struggle(Item& item, Vec2 T, const BattleView& V, std::span<const BattleFigure> figures);
    void draw_sorted(Item& item, std::vector<BattleFigure>& figures, Vec2 T, const BattleView& V);
    /// The skills that are seen; `place` says from where to where an event acts.
    template <class Place>
    std::vector<SkillFx::Cast> casts_of(const BattleView& V, Place place) const;
    std::pair<Vec2, Vec2> way_of(const BattleEvent& event, Vec2 T, const BattleView& V) const;
    void draw_clashes(Item& item);
    void draw_deeds(Item& item, Vec2 T, const BattleView& V);
    void line_up(SideKey key, const std::array<Vec2, 2>& centres, const BattleView& V,
                 const BattleMoment& moment);
    void draw_field_ground(Item& item, SideKey key, const BattleView& V);
    void fade(BattleBar& bar, std::uint64_t battle, std::size_t number);
    void shake_to(double strength) { shake = std::max(shake, strength); }

    FramePlaces& places_;
    Frame frame_;
    std::vector<BattleSigns> signs_;  ///< of the frame's battles
    std::vector<std::uint64_t> battles_;
    SlowFrames slow_;
    WarmUp warm_up_;

    /// A bar whose soldiers have all fallen.
    struct Gone {
        std::uint64_t battle = 0;
        std::size_t bar = 0;  ///< its number in the battle
        double start = 0, seen = 0;
    };
    std::vector<Gone> gone_;
};
