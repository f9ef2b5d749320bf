#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/material.h"

class Program;

/// What the copies of a material share.
struct MaterialData {
    struct Parameter {
        std::string name;
        int parts = 0;  ///< 1 to 4 numbers; 0 for a texture
        float values[4] = {};
        Texture texture;
        bool repeats = true;
    };

    static const MaterialData* of(const Material& material) { return material.data_.get(); }
    Parameter& parameter(const std::string& name);
    bool moves_corners() const;

    bool circle = false, additive = false, grey = false;
    std::shared_ptr<Program> program;  ///< none for the ready ones
    std::vector<Parameter> parameters;
};
