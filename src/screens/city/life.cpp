/*
 * Draws what moves in the city from a clock `t` in seconds: glowing plots, people, cloud shadows,
 * building sites and birds. Nearly all motion is computed from `t` alone, so a frame needs nothing
 * from the one before. Walkers are the exception: `settle` copies them from the plan, `walk` moves
 * them on, and `draw` shows where they are. `settle` also fetches the pictures of the race, so it
 * has to come before people are drawn and again when the race changes. Building sites keep one
 * item for each queued building and reuse these items from frame to frame.
 */
#include "screens/city/life.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/hash.h"
#include "game/city/buildings.h"
#include "kit/sprites.h"
#include "screens/city/news.h"
#include "screens/city/pictures.h"

namespace {

using city::iso;
using city::PEOPLE;
using city::Slot;

constexpr double BELOW_FEET = 0.05;  ///< of a figure's picture

float part(double value) { return static_cast<float>(value); }

/// Invites the player to build here.
void draw_glow(Item& item, const Slot& slot, double t) {
    const auto corners = city::diamond(slot.at, slot.side - 0.1);
    // Runs between 0 and 1 about every 2.1 seconds. The hash shifts each plot by 0 to 6 radians,
    // so that they don't all pulse in step.
    const double pulse = 0.5 + 0.5 * std::sin(3 * t + hash_of(slot.key.text()) % 7);
    item.draw_colored_polygon(corners, {1, 0.9F, 0.5F, part(0.1 + 0.12 * pulse)});
    // The first corner comes again at the end to close the line.
    const Vec2 outline[] = {corners[0], corners[1], corners[2], corners[3], corners[0]};
    item.draw_polyline(outline, {1, 0.8F, 0.25F, part(0.25 + 0.25 * pulse)}, 16, true);
    item.draw_polyline(outline, {1, 0.97F, 0.75F, part(0.6 + 0.4 * pulse)}, 5, true);
}

void draw_spot(Item& item, Vec2 middle, Vec2 half, const Colour& colour) {
    item.draw_texture_rect(city::soft_spot(), Rect::around(middle - half, middle + half), false, colour);
}

/// Under somebody of that size, so that he stands on the ground.
void draw_foot_shadow(Item& item, Vec2 foot, double size) {
    // For a size of 34 the shadow reaches about 12 to each side and 5.5 up and down.
    draw_spot(item, foot + Vec2{0, 2}, Vec2{1, 0.45} * (0.36 * size), {0, 0, 0, 0.5F});
}

void draw_cloud(Item& item, const CityPlan::Cloud& cloud, double t) {
    // Wraps from -2000 to 2000 across and from -800 to 800 down. The two take about 286 and 320
    // seconds, so the path doesn't repeat soon.
    const Vec2 drift{std::fmod(14 * t, 4000) - 2000, std::fmod(5 * t, 1600) - 800};
    draw_spot(item, cloud.centre + drift, Vec2{1, 0.55} * cloud.radius, {0.05F, 0.1F, 0.2F, 0.1F});
}

/// A site is drawn from its front corner, which lies before its building.
Vec2 middle_of(const Slot& slot) { return {0, -slot.side * city::TH / 2}; }

void draw_dust(Item& item, const Slot& slot, double t) {
    for (int i = 0; i < 5; ++i) {
        // The five puffs are 0.21 of a life apart, and a life lasts about 1.7 seconds. A puff
        // grows from 24 to 74 while its alpha falls from 0.45 to 0, so its jump back to the start
        // can't be seen.
        const double age = std::fmod(0.6 * t + 0.21 * i, 1);
        const Vec2 middle = middle_of(slot) + Vec2{(i - 2) * slot.side * 22, slot.side * 6 - 70 * age};
        draw_spot(item, middle, Vec2{1, 0.8} * (24 + 50 * age),
                  {0.82F, 0.72F, 0.55F, part(0.45 * (1 - age))});
    }
}

/// On the left (-1) or right (1) of his building, with his face and his hammer towards it.
void draw_worker(Item& item, const Slot& slot, const Texture& picture, int side, double t) {
    constexpr double SIZE = 56;
    const Vec2 foot = middle_of(slot) + Vec2{side * slot.side * 34, slot.side * 18};
    // Cutting off the negative half lets the hammer rest for half of each cycle. The shift of 1.7
    // keeps the two workers from striking together.
    const double swing = std::max(0.0, std::sin(7 * t + (side < 0 ? 0 : 1.7)));
    // The feet are a little above the lower edge of the picture, here 2.8, and the shadow goes up
    // by as much.
    draw_foot_shadow(item, foot - Vec2{0, BELOW_FEET * SIZE}, SIZE);
    // With the origin at the foot, he leans around his feet and towards the building. The negative
    // scale mirrors him on the right side.
    item.draw_set_transform(foot, -side * 0.25 * swing, {side < 0 ? 1.0 : -1.0, 1});
    item.draw_texture_rect(picture, Rect::sized(-SIZE / 2, -SIZE, SIZE, SIZE));
    // Back to plain coordinates, in which the spark and the next worker are drawn.
    item.draw_set_transform({});
    // The spark appears only near the peak of the swing, 30 from the foot towards the building.
    if (swing > 0.95) item.draw_circle(foot + Vec2{-side * 30.0, -18}, 6, {1, 0.9F, 0.5F, 0.9F});
}

/// `flap` is how much lower the tips of its wings are than its back.
void draw_bird(Item& item, Vec2 p, double flap) {
    // Far from the bird, so that it seems to fly high; the wings of the shadow move half as much.
    const Vec2 shadow = p + Vec2{110, 260};
    item.draw_polyline(std::array{shadow + Vec2{-14, flap / 2}, shadow, shadow + Vec2{14, flap / 2}},
                       {0, 0, 0, 0.12F}, 4, true);
    item.draw_polyline(
        std::array{p + Vec2{-16, flap}, p + Vec2{-6, -2}, p, p + Vec2{6, -2}, p + Vec2{16, flap}},
        {0.12F, 0.12F, 0.16F, 0.9F}, 3.5, true);
}

}  // namespace

double city::along(double k, double speed, double seconds) {
    const double at = k + speed * seconds;
    // Subtracting the floor also wraps backwards: 0.02 - 0.05 gives -0.03 and then 0.97, where a
    // plain remainder would stay negative.
    return at - std::floor(at);
}

void CityLife::settle(const CityPlan& plan, Race race) {
    walkers_ = plan.walkers;
    for (const TroopType type : TROOP_TYPES) pictures_[type] = UI::unit_tex(race, type);
}

void CityLife::walk(double seconds) {
    for (CityPlan::Walker& walker : walkers_) walker.k = city::along(walker.k, walker.v, seconds);
}

void CityLife::draw(const GameState& game, const CityPlan& plan, const CityCut& cut, double t) {
    item.clear();
    for (const Slot& slot : city::SLOTS)
        if (rules::building_level(game, slot.key) == 0 && rules::unlocked(game, slot.key) &&
            !rules::building_queue_entry(game, slot.key))
            draw_glow(item, slot, t);
    for (const Slot& slot : city::SLOTS)
        if (rules::building_level(game, slot.key) > 0)
            draw_spot(item, iso(slot.at) + Vec2{0, slot.side * city::TH * 0.12},
                      Vec2{city::TW, city::TH} * (slot.side / 2), {0.02F, 0.05F, 0.02F, 0.38F});
    if (!cut.contains("people")) draw_people(plan, t);
    if (!cut.contains("clouds"))
        for (const CityPlan::Cloud& cloud : plan.clouds) draw_cloud(item, cloud, t);
}

void CityLife::draw_people(const CityPlan& plan, double t) {
    // Refilled for each drawing; as a member the list keeps its memory.
    figures_.clear();
    for (const CityPlan::Walker& w : walkers_) {
        const Vec2 way = w.road.way();
        // The plan may start a walker beyond 1, for example at 1.004, and this holds until `walk`
        // wraps him. So the whole part is taken off here too. The second term sets him beside the
        // middle line of the road.
        const Vec2 at = w.road.from.lerp(w.road.to, w.k - std::floor(w.k)) + Vec2{-way.y, way.x} * w.side;
        // His place on the road enters the step, so members of a group bob out of time. He faces
        // left when the road's direction on screen and his speed have opposite signs.
        figures_.push_back({w.type, iso(at), std::abs(std::sin(8 * t + 40 * w.k)) * 2, iso(way).x * w.v < 0});
    }
    // Those who stand bob less and more slowly; the phase also decides which way they look.
    for (const CityPlan::Person& p : plan.crowd)
        figures_.push_back(
            {p.type, iso(p.at), std::abs(std::sin(2 * t + p.phase)) * 1.2, std::sin(p.phase) <= 0});
    // Those of one picture together, which draws faster; people of different kinds seldom meet.
    std::ranges::sort(figures_, {}, [](const Figure& f) { return std::pair(f.type, f.at.y); });

    // All shadows come before the first figure, so that no shadow falls on somebody's picture.
    for (const Figure& f : figures_) draw_foot_shadow(item, f.at, PEOPLE);
    for (const Figure& f : figures_) {
        // The bob lifts the picture only. The shadow stays at the foot point.
        Rect rect =
            Rect::sized(f.at.x - PEOPLE / 2, f.at.y - PEOPLE * (1 - BELOW_FEET) - f.bob, PEOPLE, PEOPLE);
        // A rectangle with its left and right swapped shows the picture mirrored.
        if (f.faces_left) std::swap(rect.left, rect.right);
        item.draw_texture_rect(pictures_[f.type], rect);
    }
}

void CitySites::draw(const GameState& game, double t) {
    std::size_t count = 0;
    for (const BuildEntry& entry : game.build_queue) {
        // An entry without a slot takes no item, which is why `count` is kept apart from the place
        // in the queue.
        const Slot* const slot = city::slot_of(entry.key);
        if (!slot) continue;
        if (count == sites_.size()) sites_.emplace_back(&layer_);
        // Taken only after the list may have grown, because growing moves the items and would
        // leave an earlier reference dangling.
        Item& site = sites_[count++];
        site.clear();
        // Puts the item at the front corner of the plot, half a plot below its middle. The helpers
        // go back up by `middle_of`.
        site.set_position(iso(slot->at) - middle_of(*slot));
        draw_dust(site, *slot, t);
        const Texture worker = UI::unit_tex(game.race, TroopType::infantry);
        for (const int side : {-1, 1}) draw_worker(site, *slot, worker, side, t);
    }
    // Drops the items left over from buildings that are no longer in the queue.
    sites_.erase(sites_.begin() + static_cast<std::ptrdiff_t>(count), sites_.end());
}

void city::draw_birds(Item& item, const std::vector<CityPlan::Bird>& birds, double t) {
    const double angle = 0.09 * t + 0.6, c = std::cos(angle), s = std::sin(angle);
    // An ellipse of 800 by 330 whose middle is 180 above the city's; one round takes about 70
    // seconds.
    const Vec2 middle = iso(CENTRE) + Vec2{800 * c, 330 * s - 180};
    constexpr double FLAT = 0.41;
    // The direction of flight along that ellipse, with `FLAT` as its height over its width, 330 /
    // 800. Each bird slides up to 18 forward and back along it, in its own phase.
    const Vec2 heading = Vec2{-s, FLAT * c}.normalised();
    for (const CityPlan::Bird& bird : birds) {
        const Vec2 p = middle + bird.offset * 2.2 + heading * (18 * std::sin(0.8 * t + bird.phase));
        draw_bird(item, p, 9 * std::sin(11 * t + bird.phase));
    }
}
