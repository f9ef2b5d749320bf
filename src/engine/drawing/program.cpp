/*
 * Puts together the source of shaders and makes programs from it. One program is for common
 * drawing; that of a material wraps the material's `fragment` and `vertex` functions in fixed
 * parts that prepare their input and finish their result. Constructors only build text and make no
 * calls to the graphics chip. `make` compiles and links, either at the first `use` or earlier
 * through `make_next`, which works through the list of material programs not yet made. A program
 * that fails stays marked as broken and isn't tried again.
 */
#include "engine/drawing/program.h"

#include <algorithm>

#include "base/log.h"
#include "engine/work_time.h"

namespace {

// Must come first in each source, since `#version` may have nothing before it. The number has to
// equal `Corner::DISC`, which marks the corners of discs.
constexpr const char* HEAD = R"(#version 300 es
precision highp float;
precision highp int;
const int DISC = 254;
)";

// The parts of a `Corner`. `target` leads from pixels to the frame: scale and offset.
constexpr const char* CORNER = R"(
uniform vec4 target;
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 corner_uv;
layout(location = 2) in vec4 corner_colour;
layout(location = 3) in vec4 look;
layout(location = 4) in vec2 corner_round;
)";

// How much of a pixel a disc or ring covers: place and hole are parts of its radius.
constexpr const char* ROUND = R"(
float covered(vec2 place, float hole) {
    float from = length(place), pixel = length(vec2(dFdx(from), dFdy(from)));
    return clamp((1.0 - from) / pixel + 0.5, 0.0, 1.0) * clamp((from - hole) / pixel + 0.5, 0.0, 1.0);
}
)";

// Colours can be brighter than full: `look.x` counts in parts of 32, so 32 leaves a colour as it
// is and 64 doubles it. The slot is rounded by adding 0.5, as the division by 255 may leave it
// just below a whole number.
constexpr const char* PLAIN_VERTEX = R"(
out vec2 uv;
out vec2 round_place;
out vec4 colour;
flat out vec2 effects;
flat out int slot;

void main() {
    uv = corner_uv;
    round_place = corner_round;
    colour = vec4(corner_colour.rgb * (look.x * 255.0 / 32.0), corner_colour.a);
    effects = look.yz;
    slot = int(look.w * 255.0 + 0.5);
    gl_Position = vec4(place * target.xy + target.zw, 0.0, 1.0);
}
)";

// The switch is there because GLSL ES 3.00 allows only constant indices for an array of samplers.
// Slots without a picture, that of discs among them, give white. Colours are multiplied by their
// opacity; `effects.x` then lowers only the opacity, which makes the result add light, and
// `effects.y` turns it grey.
constexpr const char* PLAIN_FRAGMENT = R"(
uniform sampler2D pictures[8];
in vec2 uv;
in vec2 round_place;
in vec4 colour;
flat in vec2 effects;
flat in int slot;
out vec4 result;

vec4 texel() {
    switch (slot) {
        case 0: return texture(pictures[0], uv);
        case 1: return texture(pictures[1], uv);
        case 2: return texture(pictures[2], uv);
        case 3: return texture(pictures[3], uv);
        case 4: return texture(pictures[4], uv);
        case 5: return texture(pictures[5], uv);
        case 6: return texture(pictures[6], uv);
        case 7: return texture(pictures[7], uv);
    }
    return vec4(1.0);
}

void main() {
    vec4 seen = texel() * vec4(colour.rgb * colour.a, colour.a);
    seen *= slot == DISC ? covered(uv, round_place.x) : 1.0 - smoothstep(0.94, 1.0, length(round_place));
    seen.rgb = mix(seen.rgb, vec3(dot(seen.rgb, vec3(0.299, 0.587, 0.114))), effects.y);
    result = vec4(seen.rgb, seen.a * (1.0 - effects.x));
}
)";

// A material sees the picture's own coordinates; `areas` are where the pictures of a batch lie on their
// sheet, `item` leads from the corner's place to pixels, and `to_world` from there on.
constexpr const char* OWN_VERTEX = R"(
uniform mat3 item;
uniform mat3 to_world;
uniform vec4 areas[16];
uniform float time;
out vec2 own_uv;
out vec4 tint;
out vec2 world;
out vec2 disc;
flat out float hole;
flat out vec2 effects;
flat out vec4 area;
)";

// A slot beyond the areas gets an empty one, which `picture` takes as white. `disc` keeps the
// coordinates from -1 to 1 for the round edge, while the material sees 0 to 1. A hole of -2 marks
// what isn't a disc, as -1 is a disc without a hole.
constexpr const char* OWN_VERTEX_MAIN = R"(
void main() {
    vec2 position = place;
    own_uv = corner_uv;
    tint = vec4(corner_colour.rgb * (look.x * 255.0 / 32.0), corner_colour.a);
    effects = look.yz;
    int slot = int(look.w * 255.0 + 0.5);
    area = slot < areas.length() ? areas[slot] : vec4(0.0);
    disc = corner_uv;
    hole = slot == DISC ? corner_round.x : -2.0;
    if (slot == DISC) own_uv = corner_uv * 0.5 + 0.5;
    vertex(position, tint, own_uv);
    vec3 pixel = item * vec3(position, 1.0);
    world = (to_world * pixel).xy;
    gl_Position = vec4(pixel.xy * target.xy + target.zw, 0.0, 1.0);
}
)";

// `picture` stays half a pixel inside its area, or filtering would mix in neighbours on the sheet.
// `straight` undoes the multiplication by opacity, so materials work with plain colours.
constexpr const char* OWN_FRAGMENT = R"(
uniform sampler2D pictures[1];
uniform sampler2D behind;
uniform vec2 half_pixel;
uniform vec2 behind_size;
uniform float time;
in vec2 own_uv;
in vec4 tint;
in vec2 world;
in vec2 disc;
flat in float hole;
flat in vec2 effects;
flat in vec4 area;
out vec4 result;

vec4 straight(vec4 c) { return c.a > 0.0 ? vec4(c.rgb / c.a, c.a) : vec4(0.0); }
vec4 picture(vec2 uv) {
    vec2 first = area.xy + half_pixel, last = area.xy + area.zw - half_pixel;
    return area.z == 0.0 ? vec4(1.0)
                         : straight(texture(pictures[0], clamp(uv * area.zw + area.xy, first, last)));
}
vec4 screen(vec2 offset) {
    return texture(behind, (gl_FragCoord.xy + offset * vec2(1.0, sign(behind_size.y))) / abs(behind_size));
}
)";

// The opacity is multiplied in only at the end, after the round edge has lowered it.
constexpr const char* OWN_FRAGMENT_MAIN = R"(
void main() {
    vec4 seen = fragment(picture(own_uv) * tint, own_uv);
    if (hole >= -1.0) seen.a *= covered(disc, hole);
    seen.rgb = mix(seen.rgb, vec3(dot(seen.rgb, vec3(0.299, 0.587, 0.114))), effects.y) * seen.a;
    result = vec4(seen.rgb, seen.a * (1.0 - effects.x));
}
)";

/// Whether the word stands in the source as a word of its own.
bool uses(const std::string& source, const std::string& word) {
    // "time" is found in "time * 2.0" but not in "lifetime" or "time_left". A mention in a comment
    // counts too.
    const auto letter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (std::size_t at = source.find(word); at != std::string::npos; at = source.find(word, at + 1)) {
        const std::size_t end = at + word.size();
        if ((at == 0 || !letter(source[at - 1])) && (end == source.size() || !letter(source[end])))
            return true;
    }
    return false;
}

/// Programs of materials that nobody has used yet.
std::vector<Program*>& unused() {
    static std::vector<Program*> programs;
    return programs;
}

GLuint compile(GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* const text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint fine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
    if (!fine) {
        char reason[2000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        logs::error("a program for drawing does not compile: {}", static_cast<const char*>(reason));
    }
    // Also returned after a failure: linking then fails as well, and `make` marks the program as
    // broken.
    return shader;
}

}  // namespace

Program::Program()
    : fragment_(std::string(HEAD) + ROUND + PLAIN_FRAGMENT),
      vertex_(std::string(HEAD) + CORNER + PLAIN_VERTEX) {}

// `moves_corners` has to be read before the body replaces an empty `own_vertex`. The fixed parts
// stand on both sides of the material's code, so it can use what is declared before it and must
// define what is called after it.
Program::Program(std::string own_fragment, std::string own_vertex)
    : moves_corners(!own_vertex.empty()),
      sees_time(uses(own_fragment, "time") || uses(own_vertex, "time")),
      sees_screen(uses(own_fragment, "screen")),
      fragment_(std::string(HEAD) + ROUND + OWN_FRAGMENT + own_fragment + OWN_FRAGMENT_MAIN) {
    // The fixed main part calls `vertex` in any case, so a material without one gets one that does
    // nothing.
    if (own_vertex.empty()) own_vertex = "void vertex(inout vec2 position, inout vec4 colour, vec2 uv) {}";
    vertex_ = std::string(HEAD) + CORNER + OWN_VERTEX + own_vertex + OWN_VERTEX_MAIN;
    unused().push_back(this);
}

Program::~Program() {
    // Otherwise `make_next` could reach a program that is gone.
    std::erase(unused(), this);
    if (name_ != 0) glDeleteProgram(name_);
}

void Program::make() {
    const RendererWork counted;
    // Taken off the list before anything can fail, so a broken program doesn't hold up
    // `make_next`.
    std::erase(unused(), this);
    name_ = glCreateProgram();
    for (const GLuint shader : {compile(GL_VERTEX_SHADER, vertex_), compile(GL_FRAGMENT_SHADER, fragment_)}) {
        glAttachShader(name_, shader);
        // An attached shader is only marked here; it goes away with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(name_);
    GLint fine = 0;
    glGetProgramiv(name_, GL_LINK_STATUS, &fine);
    broken_ = !fine;
    if (broken_) return;
    // `glUniform1i` sets values of the program in use. Names that a program lacks have the
    // location -1, which is ignored, so one loop serves programs with eight pictures and with one.
    glUseProgram(name_);
    for (int i = 0; i < texture_unit::PICTURES; ++i)
        glUniform1i(uniform(("pictures[" + std::to_string(i) + "]").c_str()), i);
    glUniform1i(uniform("behind"), texture_unit::SCREEN);
}

void Program::make_next() {
    // Leaves the new program in use, so drawing has to call `use` afterwards.
    if (!unused().empty()) unused().front()->make();
}

bool Program::use() {
    if (name_ == 0) make();
    if (broken_) return false;
    glUseProgram(name_);
    return true;
}

GLint Program::uniform(const char* wanted) {
    const auto known = std::find_if(uniforms_.begin(), uniforms_.end(),
                                    [wanted](const auto& u) { return u.first == wanted; });
    if (known != uniforms_.end()) return known->second;
    // Missing names are kept as well, with -1. Ask only after `use` has succeeded: before that, -1
    // would be noted for good.
    return uniforms_.emplace_back(wanted, glGetUniformLocation(name_, wanted)).second;
}
