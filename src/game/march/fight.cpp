#include "game/march/fight.h"

template void json::write(json::Writer&, const Fight&);

bool Fight::read_json(json::Reader& in) {
    if (in.rules().form == Form::wire) return json::read_fields(in, *this);
    std::string text;
    if (!in.raw(text)) return false;
    json::Reader stored(text, in.rules());
    if (json::read_fields(stored, *this) && !stored.finish()) return true;
    *this = {};
    return true;
}
