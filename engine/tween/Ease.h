#pragma once
#include "engine/object/Enum.h"

namespace engine {

/// How a change spreads over its time.
ENGINE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InExpo,
            OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic,
            InOutElastic, InBounce, OutBounce, InOutBounce);

/// Share of the way at a share of the time. 0 gives 0 and 1 gives 1; back and elastic leave that range between.
float Evaluate(Ease ease, float share);

}  // namespace engine
