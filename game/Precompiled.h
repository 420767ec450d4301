// Compiled once for every game source. Only what seldom changes belongs here.
#pragma once
#include "engine/Precompiled.h"
#include "engine/data/Text.h"
#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/core/Core.h"
