/*
 * Holds the one instantiation of the JSON reader for ResourceTable.
 */
#include "content/resources.h"

template bool json::read(json::Reader&, ResourceTable&);
