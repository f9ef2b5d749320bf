#include "figure.h"

#include "shapes.h"

Body::Grip Body::grip(float side, const Pose& shaft) {
    constexpr float UPPER = 2.75F, LOWER = 2.45F;
    Arm& arm = side < 0 ? left : right;
    arm.wrist = shaft.out({side * 0.44F, -0.08F, -0.20F});
    const Vec joint = shoulder(side), way = arm.wrist - joint;
    const float far = clamp(length(way), 0.4F, UPPER + LOWER - 0.01F);
    const float along = (UPPER * UPPER - LOWER * LOWER + far * far) / (2 * far);
    const Vec ahead = unit(way), wanted{side * 0.8F, -1, -0.35F};
    const Vec bend = unit(wanted - ahead * dot(wanted, ahead));
    arm.elbow = joint + ahead * along + bend * std::sqrt(std::max(UPPER * UPPER - along * along, 0.F));
    return {side, shaft};
}

float Body::trunk(Vec p) const {
    const float x = p.x / broad;
    const Vec m{std::sqrt(x * x + 0.04F), p.y, p.z};  // no crease along the middle
    float d = limb(m, {0, -1.18F, -0.42F}, {1.32F, -1.68F, -0.46F}, 0.34F * bulk, 0.27F * bulk);
    d = blend(d, egg(m, {0, -2.85F, -0.42F}, {1.55F, 1.66F, 0.96F * bulk}), 0.35F);
    d = blend(d, egg(m, {0.60F, -2.60F, 0.02F}, {0.78F, 0.66F, 0.42F * bulk}), 0.45F);
    if (bust > 0) d = blend(d, egg(m, {0.50F, -3.05F, 0.22F}, {0.58F, 0.60F, 0.62F * bust}), 0.40F);
    d = blend(d, egg(m, {0, -4.9F, -0.40F}, {1.30F, 1.6F, 0.86F * bulk}), 0.5F);
    d = blend(d, egg(m, {0, -6.7F, -0.40F}, {1.58F, 1.35F, 1.02F}), 0.5F);
    return d;
}

float Body::arms(Vec p) const {
    float d = 1e9F;
    for (const float side : {-1.F, 1.F}) {
        const Arm& arm = side < 0 ? left : right;
        const Vec joint = shoulder(side);
        const Vec upper = arm.elbow - joint, lower = arm.wrist - arm.elbow;
        const Vec front{0, 0, 0.07F * bulk};
        float own = egg(p, joint + Vec{0.02F * side, -0.08F, 0}, Vec{0.45F, 0.56F, 0.47F} * bulk);
        own = blend(own, limb(p, joint, arm.elbow, 0.33F * bulk, 0.235F * bulk), 0.2F);
        own = blend(
            own,
            limb(p, joint + upper * 0.36F + front, joint + upper * 0.62F + front, 0.33F * bulk, 0.31F * bulk),
            0.2F);
        own = blend(own, limb(p, arm.elbow, arm.wrist, 0.25F * bulk, 0.165F * bulk), 0.08F);
        own = blend(own,
                    limb(p, arm.elbow + lower * 0.16F, arm.elbow + lower * 0.38F, 0.30F * bulk, 0.26F * bulk),
                    0.2F);
        d = std::min(d, own);
    }
    return d;
}

Material Figure::skin() const {
    return [own = colour(face.skin)](Vec p, Vec) -> Look {
        return {own * (0.86F + 0.16F * rough(p * 4)), Stuff::SKIN, 0.6F};
    };
}

Painting Figure::painted(int width, int height, int rays) {
    if (!faceless) add_face(scene_, face, head_);
    const bool upright = height > width;
    const Scene::Frame frame = upright ? Scene::Frame{width, height, 7.8F, 0.5F, 0.236F, rays}
                                       : Scene::Frame{width, height, 3.48F, 0.5F, 0.45F, rays};
    Painting picture{width, height, scene_.picture(frame, back)};
    develop(picture);
    return picture;
}
