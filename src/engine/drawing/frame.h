#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/drawing/item_node.h"
#include "engine/drawing/material_data.h"
#include "engine/drawing/mesh.h"
#include "engine/drawing/program.h"

/// All corners of one frame, in pixels and in the order of drawing, and what the graphics chip needs to know
/// about them: as few batches as possible.
class Frame {
  public:
    struct Batch {
        struct Picture {
            Sheet* sheet = nullptr;
            Sheet::Reading reading;
            bool operator==(const Picture&) const = default;
        };

        std::uint32_t first = 0, count = 0;  ///< quads
        std::uint32_t picture_count = 0;
        std::array<Picture, texture_unit::PICTURES> pictures;

        // Only for a material with a program, which reads a single sheet.
        const MaterialData* material = nullptr;
        Matrix item;  ///< from the corners' places to pixels
        std::uint32_t area_count = 0;
        std::array<TextureData::Place, AREAS> areas;  ///< of its pictures on the sheet

        bool operator==(const Batch&) const = default;
    };

    /// What is drawn, and where: `place` leads to pixels, `scale` pixels are one unit of the canvas.
    struct View {
        Matrix place;
        int width = 0, height = 0;
        double scale = 1;
        std::uint32_t mask = ~0U;
        bool operator==(const View&) const = default;
    };

    void build(ItemNode& root, const View& seen);

    /// Whether both look the same; neither may have pixels that changed meanwhile.
    bool same_as(const Frame& other) const;

    std::span<const Corner> corners() const { return {buffer_.get(), used_}; }
    std::span<const Batch> batches() const { return drawn_; }
    const View& view() const { return seen_; }
    int items() const { return item_count_; }  ///< that are seen
    bool moves() const { return sees_time_; }

  private:
    /// What an item takes over from those above it.
    struct Inherited {
        Matrix place;
        Colour tint;
        const MaterialData* material = nullptr;
        Area shown;                      ///< the part of the target on which it is seen
        Area clip = Area::everywhere();  ///< where it has to be cut: the target's edges do that by themselves
        bool zooms = false;
    };

    void visit(ItemNode& node, const Inherited& above);
    struct Look;
    void draw(ItemNode& node, const Inherited& here, const Placing& placing);
    Corner* draw_run(const ItemNode& node, const Mesh::Run& run, const Inherited& here, const Look& look,
                     Placing placing, bool far);
    void cut_off(Corner* first, const Area& area);
    float detail(double scale) const;
    Corner* reserve(std::size_t count);
    void end_batch();
    Batch& begin_batch();
    std::uint8_t plain_slot(Sheet* sheet, Sheet::Reading reading);
    std::uint8_t own_slot(const MaterialData* material, const TextureData::Place& picture,
                          Sheet::Reading reading, const Matrix& place);

    View seen_;
    struct Free {
        void operator()(Corner* corners) const { ::operator delete(corners); }
    };
    std::unique_ptr<Corner[], Free> buffer_;
    std::size_t used_ = 0, capacity_ = 0;
    int item_count_ = 0;
    std::vector<Batch> drawn_;
    static inline std::uint64_t batch_number = 0;  ///< never the same twice, since sheets remember it
    bool sees_time_ = false;
    std::vector<Corner> clipped_;
};
