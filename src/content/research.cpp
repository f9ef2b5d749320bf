#include "content/research.h"

template bool json::read(json::Reader&, ResearchTable&);
