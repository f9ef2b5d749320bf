/*
 * Draws a finished frame with OpenGL ES: one upload of all corners, then one indexed draw call per
 * batch. The constructor fixes everything that stays the same, such as vertex arrays, one shared
 * index buffer and a sampler for each way of reading. For each frame, draw() clears the target,
 * uploads the corners and walks through the batches in order, switching between the plain program
 * and the materials' own ones. The bound vertex array, the program in use and the active texture
 * unit are state that later steps rely on, so their order matters. A graphics context has to be
 * current from construction to destruction.
 */
#include "engine/drawing/renderer.h"

#include <cmath>
#include <numbers>

#include "engine/work_time.h"

namespace {

/// Materials see the time turn over after 500 rounds of a circle: small enough to stay exact, and waves whose
/// speed is a multiple of 0.002 go on without a jump.
double material_time(double seconds) { return std::fmod(seconds, 1000 * std::numbers::pi); }

// The values lie column by column, each axis filled up with 0 and the origin with 1, which is the
// order GL expects without transposing.
void set_matrix(GLint uniform, const Matrix& m) {
    const double values[] = {m.x.x, m.x.y, 0, m.y.x, m.y.y, 0, m.origin.x, m.origin.y, 1};
    GLfloat single[9];
    for (int i = 0; i < 9; ++i) single[i] = static_cast<GLfloat>(values[i]);
    glUniformMatrix3fv(uniform, 1, GL_FALSE, single);
}

// Records the layout in the vertex array that is bound now, for the buffer that is bound to
// GL_ARRAY_BUFFER now, so both have to be bound before. The numbers 0 to 4 have to agree with the
// inputs of the vertex shaders.
void point_at_corners() {
    const auto part = [](GLuint number, GLint count, GLenum type, GLboolean normalized, std::size_t offset) {
        glEnableVertexAttribArray(number);
        glVertexAttribPointer(number, count, type, normalized, sizeof(Corner),
                              reinterpret_cast<void*>(offset));
    };
    part(0, 2, GL_FLOAT, GL_FALSE, offsetof(Corner, place));
    part(1, 2, GL_FLOAT, GL_FALSE, offsetof(Corner, uv));
    // Four bytes in a row, starting at r; normalized, so 255 reaches the shader as 1.0.
    part(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Corner, r));
    part(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Corner, gain));
    part(4, 2, GL_SHORT, GL_TRUE, offsetof(Corner, across));
}

// Leaves this unit active, so whatever binds a texture next does it here. The sampler overrides
// the filter and wrapping of the texture itself.
void bind(int unit, GLuint texture, GLuint sampler) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, texture);
    glBindSampler(static_cast<GLuint>(unit), sampler);
}

}  // namespace

Renderer::Renderer() {
    glGenBuffers(1, &quads_);
    for (Buffer& buffer : buffers_) {
        glGenVertexArrays(1, &buffer.arrays);
        glGenBuffers(1, &buffer.corners);
        glBindVertexArray(buffer.arrays);
        glBindBuffer(GL_ARRAY_BUFFER, buffer.corners);
        point_at_corners();
        // The binding of the index buffer belongs to the vertex array, so it is made while each of
        // them is bound.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quads_);
    }
    glGenSamplers(Sheet::READINGS, samplers_);
    constexpr GLint SMALLER[] = {GL_NEAREST, GL_LINEAR, GL_LINEAR_MIPMAP_LINEAR};
    for (std::uint8_t filter = 0; filter < 3; ++filter)
        for (const bool repeat : {false, true}) {
            // Reading::number() gives the index: filter 2 with repeat is 2 * 2 + 1 = 5, the last
            // of the six.
            const GLuint sampler = samplers_[Sheet::Reading{filter, repeat}.number()];
            glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, SMALLER[filter]);
            // Enlarging knows no smaller copies: GL takes just nearest or linear here.
            glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, filter == 0 ? GL_NEAREST : GL_LINEAR);
            for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
                glSamplerParameteri(sampler, way, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
        }
}

Renderer::~Renderer() {
    glDeleteSamplers(Sheet::READINGS, samplers_);
    for (const Buffer& buffer : buffers_) {
        glDeleteVertexArrays(1, &buffer.arrays);
        glDeleteBuffers(1, &buffer.corners);
    }
    glDeleteBuffers(1, &quads_);
}

// Leaves the vertex array of this turn bound, and the draw calls after it read from that one.
void Renderer::upload(std::span<const Corner> corners) {
    turn_ = (turn_ + 1) % BUFFERS;
    Buffer& buffer = buffers_[turn_];
    glBindVertexArray(buffer.arrays);
    glBindBuffer(GL_ARRAY_BUFFER, buffer.corners);
    if (corners.size_bytes() > buffer.size) {
        // Half as much again, so that a slowly growing frame doesn't need new storage each time:
        // 1000 bytes reserve 1500.
        buffer.size = corners.size_bytes() + corners.size_bytes() / 2;
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(buffer.size), nullptr, GL_STREAM_DRAW);
    }
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(corners.size_bytes()), corners.data());

    if (corners.size() / 4 <= quad_count_) return;
    // Counted in quads: 400 corners are 100 quads, and indices for 150 are made. They don't depend
    // on the frame, so they are written again only when a frame has more quads than that.
    quad_count_ = corners.size() / 4 * 3 / 2;
    std::vector<GLuint> order;
    order.reserve(quad_count_ * 6);
    // Two triangles for each quad: 0 1 2 and 0 2 3, then 4 5 6 and 4 6 7.
    for (GLuint first = 0; first < quad_count_ * 4; first += 4)
        order.insert(order.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    // Goes to quads_ through the vertex array bound above; the other arrays refer to the same
    // buffer and see the new indices too.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(order.size() * sizeof(GLuint)),
                 order.data(), GL_STATIC_DRAW);
}

// The program has to be in use already, since glUniform sets values of the current one. The four
// numbers are a scale and a shift from pixels to GL's range of -1 to 1: with a width of 800, pixel
// 800 gives 800 * 2 / 800 - 1 = 1. Without top_first y is turned over, so that pixel row 0 lands
// at 1, the top.
void Renderer::set_target(Program& program, const Target& target) {
    const float x = 2.0F / static_cast<float>(target.width), y = 2.0F / static_cast<float>(target.height);
    if (target.top_first)
        glUniform4f(program.uniform("target"), x, y, -1, -1);
    else
        glUniform4f(program.uniform("target"), x, -y, -1, 1);
}

void Renderer::draw(const Frame& frame, const Target& target, const Surroundings& around) {
    const RendererWork counted;
    glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
    glViewport(0, 0, target.width, target.height);
    const Colour& back = around.background;
    // Multiplied by alpha like all other colours here, to suit the blending below.
    glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
    glClear(GL_COLOR_BUFFER_BIT);
    // An empty frame still clears its target.
    if (frame.corners().empty()) return;

    upload(frame.corners());
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Spares consecutive plain batches from setting the same program again. It starts anew with
    // each call, as the target may be another one.
    bool plain_in_use = false;
    for (const Frame::Batch& batch : frame.batches()) {
        if (batch.count == 0) continue;
        for (std::uint32_t i = 0; i < batch.picture_count; ++i) {
            const auto& [sheet, reading] = batch.pictures[i];
            const int unit = static_cast<int>(i);
            bind(unit, sheet->name, samplers_[reading.number()]);
            // After bind(), because refresh() binds the sheet to the active unit, which then is
            // its own. Other filters don't read the smaller copies, so these may stay outdated.
            if (reading.filter == 2) sheet->refresh();
        }
        if (batch.material) {
            plain_in_use = false;
            // A batch whose program can't be used is left out; the others are still drawn.
            if (!batch.material->program->use()) continue;
            use_own(batch, target, around);
        } else if (!plain_in_use) {
            plain_in_use = plain_.use();
            set_target(plain_, target);
        }
        // Batches count in quads, GL wants indices and a byte offset: first = 10 starts at 10 * 6
        // * 4 = 240 bytes.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(std::size_t{batch.first} * 6 * sizeof(GLuint)));
    }
    // Sheets are filled without a sampler in mind.
    glActiveTexture(GL_TEXTURE0);
}

// Expects the program to be in use and the batch's pictures to be bound.
void Renderer::use_own(const Frame::Batch& batch, const Target& target, const Surroundings& around) {
    Program& program = *batch.material->program;
    set_target(program, target);
    set_matrix(program.uniform("item"), batch.item);
    set_matrix(program.uniform("to_world"), around.to_world);
    glUniform1f(program.uniform("time"), static_cast<GLfloat>(material_time(around.time)));

    if (batch.picture_count > 0) {
        const auto& [sheet, reading] = batch.pictures[0];
        std::array<GLfloat, 4> areas[AREAS];
        for (std::uint32_t i = 0; i < batch.area_count; ++i) {
            const TextureData::Place& area = batch.areas[i];
            areas[i] = {area.u, area.v, area.width, area.height};
        }
        glUniform4fv(program.uniform("areas"), static_cast<GLsizei>(batch.area_count), areas[0].data());
        // What repeats has no borders.
        constexpr float ENDLESS = -1e9F;
        // Half a pixel as a share of the sheet: 0.5 / 1024 for one that is 1024 wide.
        glUniform2f(program.uniform("half_pixel"),
                    reading.repeat ? ENDLESS : 0.5F / static_cast<float>(sheet->width),
                    reading.repeat ? ENDLESS : 0.5F / static_cast<float>(sheet->height));
    }

    int unit = texture_unit::OWN;
    for (const MaterialData::Parameter& parameter : batch.material->parameters) {
        const GLint uniform = program.uniform(parameter.name.c_str());
        switch (parameter.parts) {
            case 0: {
                if (!parameter.texture) break;
                // Comes before place(), which may create or fill a sheet and bind it to the active
                // unit; otherwise that would replace one of the batch's pictures.
                glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
                // On a sheet of its own, because a sampler repeats the whole texture and not a
                // part of it.
                Sheet* const sheet = TextureData::of(parameter.texture)->place(true).sheet;
                const std::uint8_t filter = sheet->has_copies() ? 2 : 1;
                bind(unit, sheet->name, samplers_[Sheet::Reading{filter, parameter.repeats}.number()]);
                sheet->refresh();
                // Units are used up by parameters that have a texture; one without leaves its
                // uniform alone.
                glUniform1i(uniform, unit++);
                break;
            }
            case 1:
                glUniform1f(uniform, parameter.values[0]);
                break;
            case 2:
                glUniform2fv(uniform, 1, parameter.values);
                break;
            default:
                glUniform4fv(uniform, 1, parameter.values);
        }
    }

    if (program.sees_screen) {
        keep_screen(target);
        const float height = static_cast<float>(target.height);
        // The sign tells the shader which way the rows of the target run.
        glUniform2f(program.uniform("behind_size"), static_cast<float>(target.width),
                    target.top_first ? height : -height);
    }
}

void Renderer::keep_screen(const Target& target) {
    // Before the sheet is made, since its constructor binds it to the active unit.
    glActiveTexture(GL_TEXTURE0 + texture_unit::SCREEN);
    if (!screen_ || screen_->width != target.width || screen_->height != target.height) {
        screen_.reset();
        screen_.emplace(Sheet::Kind::SCREEN, target.width, target.height);
    }
    bind(texture_unit::SCREEN, screen_->name, samplers_[Sheet::Reading{1, false}.number()]);
    // Reads the framebuffer that draw() has bound, so the copy holds the batches drawn so far and
    // not this one.
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, target.width, target.height);
}
