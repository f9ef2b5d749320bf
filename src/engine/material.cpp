/*
 * Builds materials and fills in their parameters. A Material is a handle to shared MaterialData,
 * so set() on one handle shows in each copy that holds the same data, while copy() parts them. The
 * set() overloads find their entry through parameter() and then write its value and kind.
 */
#include "engine/material.h"

#include <algorithm>
#include <cassert>

#include "engine/drawing/changes.h"
#include "engine/drawing/material_data.h"
#include "engine/drawing/program.h"

namespace {

// `effect` picks by member pointer which flag of otherwise default data is switched on.
std::shared_ptr<MaterialData> ready(bool MaterialData::*effect) {
    auto data = std::make_shared<MaterialData>();
    (*data).*effect = true;
    return data;
}

}  // namespace

MaterialData::Parameter& MaterialData::parameter(const std::string& name) {
    // Whoever asks for a parameter here is about to write it, so the change is reported in this
    // one place for all set() overloads.
    changes.pixels();
    const auto known = std::find_if(parameters.begin(), parameters.end(),
                                    [&name](const Parameter& p) { return p.name == name; });
    return known != parameters.end() ? *known : parameters.emplace_back(Parameter{.name = name});
}

bool MaterialData::moves_corners() const { return program && program->moves_corners; }

Material::Material(std::string fragment, std::string vertex) : data_(std::make_shared<MaterialData>()) {
    data_->program = std::make_shared<Program>(std::move(fragment), std::move(vertex));
}

Material Material::circle() {
    // One data object serves all calls: equality compares the pointers, so two circle() materials
    // are equal.
    static const auto one = ready(&MaterialData::circle);
    Material material;
    material.data_ = one;
    return material;
}

Material Material::additive() {
    static const auto one = ready(&MaterialData::additive);
    Material material;
    material.data_ = one;
    return material;
}

Material Material::grey() {
    static const auto one = ready(&MaterialData::grey);
    Material material;
    material.data_ = one;
    return material;
}

Material Material::copy() const {
    Material result;
    // A plain material has no data, and its copy stays plain.
    if (data_) result.data_ = std::make_shared<MaterialData>(*data_);
    return result;
}

void Material::set(const std::string& parameter, double value) {
    MaterialData::Parameter& p = data_->parameter(parameter);
    p.parts = 1;
    p.values[0] = static_cast<float>(value);
}

void Material::set(const std::string& parameter, Vec2 value) {
    MaterialData::Parameter& p = data_->parameter(parameter);
    p.parts = 2;
    p.values[0] = static_cast<float>(value.x);
    p.values[1] = static_cast<float>(value.y);
}

void Material::set(const std::string& parameter, const Colour& value) {
    MaterialData::Parameter& p = data_->parameter(parameter);
    p.parts = 4;
    std::copy_n(&value.r, 4, p.values);
}

void Material::set(const std::string& parameter, const Texture& value, bool repeats) {
    MaterialData::Parameter& p = data_->parameter(parameter);
    // 0 parts mark a texture, where the other overloads store 1, 2 or 4 for their numbers.
    p.parts = 0;
    p.texture = value;
    p.repeats = repeats;
}
