// Compiled once for every game source.
#pragma once
#include "engine/Precompiled.h"
