/*
 * Marks a terrain so that a saved mark can tell later whether the terrain still fits it. geo_sig()
 * digests everything as text with two decimals, so a small shift can change it. The stamp keeps
 * the shape apart from the coordinates, which lets geo_ok() compare those one by one and forgive
 * small shifts. of() writes both, and a mark without a stamp is judged by its signature.
 */
#include "kingdom/geography.h"

#include <fmt/core.h>

#include <cmath>
#include <cstring>

#include "base/base64.h"
#include "base/digest.h"
#include "base/text.h"

namespace {

std::string point_text(Vec2 p) { return fmt::format("{:.2f},{:.2f}", p.x, p.y); }

std::string_view kind_text(const Bridge& bridge) { return bridge.kind ? name_of(*bridge.kind) : "bridge"; }

std::string digest_of(const std::vector<std::string>& lines) {
    return digest::hex(digest::md5(text::join(lines, "\n")));
}

/// The terrain's shape in words, and all its coordinates beside it.
struct Stamp {
    std::vector<std::string> shape;
    std::vector<float> values;

    void add(Vec2 p) { values.insert(values.end(), {static_cast<float>(p.x), static_cast<float>(p.y)}); }
};

// Values of two terrains pair up by index, which holds because both come from the same walk and
// the shape includes the counts of points, bridges and gaps. Another order here would make saved
// marks fail.
Stamp stamp_of(const Terrain& terrain) {
    Stamp stamp;
    for (const WaterLine& line : terrain.lines()) {
        stamp.shape.push_back(fmt::format("L {} {} {} {} {} {}", line.ridge, line.wall, line.closed,
                                          line.points.size(), line.bridges.size(), line.gaps.size()));
        for (const Vec2 point : line.points) stamp.add(point);
        for (const Bridge& bridge : line.bridges) {
            stamp.shape.push_back(fmt::format("b{}", kind_text(bridge)));
            for (const Vec2 point : {bridge.p, bridge.a, bridge.b}) stamp.add(point);
        }
        for (const Vec2 gap : line.gaps) stamp.add(gap);
    }
    for (const GateSpec& gate : terrain.gates) {
        stamp.shape.push_back(fmt::format("G{} {}", gate.id.text(), name_of(gate.sub)));
        for (const Vec2 point : {gate.p, gate.a, gate.b}) stamp.add(point);
    }
    return stamp;
}

}  // namespace

// The exact wording is part of the result: changing it, or moving a point from 12.34 to 12.35,
// gives another signature.
std::string geography::geo_sig(const Terrain& terrain) {
    std::vector<std::string> parts;
    for (const WaterLine& line : terrain.lines()) {
        std::string& part = parts.emplace_back(fmt::format("L;{};{};{}", line.ridge, line.wall, line.closed));
        for (const Vec2 point : line.points) part += ";" + point_text(point);
        for (const Bridge& bridge : line.bridges)
            part += fmt::format(";b{}{}{}{}", point_text(bridge.p), point_text(bridge.a),
                                point_text(bridge.b), kind_text(bridge));
        for (const Vec2 gap : line.gaps) part += ";g" + point_text(gap);
    }
    for (const GateSpec& gate : terrain.gates)
        parts.push_back(fmt::format("G{} {} {} {} {}", gate.id.text(), name_of(gate.sub), point_text(gate.p),
                                    point_text(gate.a), point_text(gate.b)));
    return digest_of(parts);
}

Geography geography::of(const Terrain& terrain) {
    const Stamp stamp = stamp_of(terrain);
    // Raw floats in the machine's byte order, two to a point; geo_ok() copies them back the same
    // way.
    std::string bytes(stamp.values.size() * sizeof(float), '\0');
    std::memcpy(bytes.data(), stamp.values.data(), bytes.size());
    return {geo_sig(terrain), digest_of(stamp.shape), base64::encode(bytes)};
}

bool geography::geo_ok(const Geography& marks, const Terrain& terrain) {
    // A saved 12.34 still fits 12.37, but not 12.40.
    constexpr float TOLERANCE = 0.05F;
    if (marks.geo_v.empty() || marks.geo_shape.empty()) return marks.geo == geo_sig(terrain);
    const Stamp stamp = stamp_of(terrain);
    const auto bytes = base64::decode(marks.geo_v);
    if (marks.geo_shape != digest_of(stamp.shape)) return false;
    // Must come before the loop, which takes its length from the new stamp and would read past
    // shorter bytes.
    if (!bytes || bytes->size() != stamp.values.size() * sizeof(float)) return false;
    for (std::size_t i = 0; i < stamp.values.size(); ++i) {
        float value = 0;
        // Copied, since decoded bytes need not be aligned for a float.
        std::memcpy(&value, bytes->data() + i * sizeof value, sizeof value);
        // Turned round so that a broken number fits nothing.
        if (!(std::abs(value - stamp.values[i]) <= TOLERANCE)) return false;
    }
    return true;
}
