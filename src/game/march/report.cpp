#include "game/march/report_head.h"

template bool json::read(json::Reader&, Report&);
template void json::write(json::Writer&, const Report&);
