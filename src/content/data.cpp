#include "content/data.h"
