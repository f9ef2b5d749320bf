#include "vec.h"

#include <numbers>

namespace {

float corner(int x, int y, int z) {
    std::uint32_t h = static_cast<std::uint32_t>(x) * 0x8da6b343U ^
                      static_cast<std::uint32_t>(y) * 0xd8163841U ^
                      static_cast<std::uint32_t>(z) * 0xcb1ab31fU;
    h = (h ^ h >> 15U) * 0x2c1b3c6dU;
    return static_cast<float>((h ^ h >> 13U) >> 8U & 0xffffU) / 65535;
}

}  // namespace

float noise(Vec p) {
    const Vec low{std::floor(p.x), std::floor(p.y), std::floor(p.z)};
    const Vec part = p - low;
    const Vec t = part * part * (Vec{3, 3, 3} - part * 2);
    const int x = static_cast<int>(low.x), y = static_cast<int>(low.y), z = static_cast<int>(low.z);
    const auto row = [&](int dy, int dz) {
        return mix(corner(x, y + dy, z + dz), corner(x + 1, y + dy, z + dz), t.x);
    };
    return mix(mix(row(0, 0), row(1, 0), t.y), mix(row(0, 1), row(1, 1), t.y), t.z);
}

float rough(Vec p) {
    return 0.53F * noise(p) + 0.27F * noise(p * 2.03F + Vec{3, 7, 1}) +
           0.13F * noise(p * 4.1F + Vec{9, 2, 5}) + 0.07F * noise(p * 8.3F);
}

Pose::Pose(Vec place, float nod, float turn, float lean) : place_(place) {
    constexpr float DEGREE = std::numbers::pi_v<float> / 180;
    const float cn = std::cos(nod * DEGREE), sn = std::sin(nod * DEGREE);
    const float ct = std::cos(turn * DEGREE), st = std::sin(turn * DEGREE);
    const float cl = std::cos(lean * DEGREE), sl = std::sin(lean * DEGREE);
    const auto turned = [&](Vec p) {
        p = {p.x, p.y * cn - p.z * sn, p.y * sn + p.z * cn};
        p = {p.x * ct + p.z * st, p.y, p.z * ct - p.x * st};
        return Vec{p.x * cl + p.y * sl, p.y * cl - p.x * sl, p.z};
    };
    x_ = turned({1, 0, 0});
    y_ = turned({0, 1, 0});
    z_ = turned({0, 0, 1});
}
