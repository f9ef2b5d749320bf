#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/geometry.h"
#include "engine/colour.h"
#include "engine/texture.h"

struct MaterialData;

/// How drawn pixels become colours. Copies share one set of parameters; `copy()` gives a set of its own for
/// the same program.
///
/// The three ready ones cost nothing beside others, and also work together: a round picture greyed out by the
/// subtree in which it stands.
///
/// A program of its own is GLSL ES 3.00: declarations (`uniform float amp;`) and the function
///
///     vec4 fragment(vec4 colour, vec2 uv)      // straight alpha in and out
///
/// where `colour` is what would be drawn without it and `uv` the place in the item's own picture. It may use
/// `picture(uv)` (that picture elsewhere), `tint` (the colour without it), `time` (seconds), `world` (the
/// point in the world), `screen(offset)` (what is already drawn there, `offset` pixels away). A program that
/// moves corners also has
///
///     void vertex(inout vec2 position, inout vec4 colour, vec2 uv)
///
/// with the position in the item's coordinates; an `out` variable there is an `in` variable of `fragment`.
class Material {
  public:
    /// Plain: texture times colour.
    Material() = default;
    explicit Material(std::string fragment, std::string vertex = {});

    static Material circle();    ///< cut to the circle inside each textured rectangle, with a smooth rim
    static Material additive();  ///< added to what lies behind, as light is
    static Material grey();      ///< brightness without colour

    Material copy() const;

    /// They are 0 until they are set. In the program a number is a `float` or `bool`, a point a `vec2`, a
    /// colour a `vec4`, and a texture a `sampler2D`; it repeats, or draws out its edge.
    void set(const std::string& parameter, double value);
    void set(const std::string& parameter, Vec2 value);
    void set(const std::string& parameter, const Colour& value);
    void set(const std::string& parameter, const Texture& value, bool repeats = true);

    bool operator==(const Material&) const = default;

  private:
    friend struct MaterialData;
    std::shared_ptr<MaterialData> data_;
};
