#include "tintmill.h"
