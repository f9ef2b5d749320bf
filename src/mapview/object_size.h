#pragma once

#include "content/object_traits.h"

/// How large objects are drawn, in map pixels.
constexpr double object_size(ObjectKind kind) { return traits_of(kind).size; }
