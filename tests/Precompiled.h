// Compiled once for every test source.
#pragma once
#include <gtest/gtest.h>

#include "game/Precompiled.h"
