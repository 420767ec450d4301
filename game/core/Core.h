// What nearly every class of the game needs of the engine.
#pragma once
#include <string>
#include <string_view>

#include "engine/asset/Assets.h"
#include "engine/math/Color.h"
#include "engine/math/Random.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/Shared.h"
#include "engine/object/Struct.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/core/Logger.h"

namespace gearlock {
using namespace engine;
}
