/*
 * Turns the chosen level into limits for pictures, memory and canvas. gfx_level() reads the choice
 * from the settings; set_gfx() resolves "auto" through gfx_auto(), applies the result and writes
 * it back.
 */
#include "screens/shell/quality.h"

#include <algorithm>
#include <array>

#include "engine/device.h"
#include "engine/graphics_memory.h"
#include "kit/picture_detail.h"
#include "kit/settings.h"

namespace {

/// As the settings file calls them.
constexpr std::array<std::string_view, 4> NAMES{"auto", "low", "mid", "high"};

/// What pictures may take on a weak phone. A new window can go beyond it for some frames.
constexpr std::size_t PICTURE_BYTES = 72'000'000;

}  // namespace

// An unknown value of 0 counts as no objection, so 0 and 0 give mid. 3'000'000'000 bytes with 8
// cores give low, 4'000'000'000 with 8 give mid; high has to be chosen by hand.
Quality::Level gfx_auto(std::int64_t memory, int cores) {
    const bool little_memory = memory > 0 && memory<3'500'000'000, few_cores = cores> 0 && cores < 6;
    return little_memory || few_cores ? Quality::Level::low : Quality::Level::mid;
}

std::string gfx_name(Quality::Level level) {
    return std::array{"Авто", "Низкая", "Средняя", "Высокая"}[static_cast<std::size_t>(level)];
}

Quality::Level Quality::gfx_level() {
    const auto* const name = std::ranges::find(NAMES, settings::quality(settings::load()));
    // The position in NAMES is the value of Level, so both have to keep the same order. A name
    // that isn't listed counts as automatic.
    return name == NAMES.end() ? Level::automatic : static_cast<Level>(name - NAMES.begin());
}

void Quality::set_gfx(Level level, bool save) {
    const Device& phone = device();
    effective_ = level == Level::automatic ? gfx_auto(phone.memory, phone.cores) : level;
    const bool is_weak = phone.mobile() && effective_ == Level::low;
    picture_detail::set_screen(is_weak ? std::min(canvas_.scale(), 1.0) : 0);
    graphics_memory::set_limit(is_weak ? PICTURE_BYTES : 0);
    settings::change([&](SettingsFile& file) {
        // Stores the choice, not what follows from it: "auto" stays "auto" and is worked out anew
        // on another device. The two settings below follow the effective level and are written
        // even without `save`.
        if (save) settings::put_quality(file, NAMES[static_cast<std::size_t>(level)]);
        settings::SHARP.put(file, effective_ == Level::high);
        settings::FX_LOW.put(file, fx_low());
    });
    if (phone.mobile()) canvas_.set_sharp(effective_ == Level::high);
}
