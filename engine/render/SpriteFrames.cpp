#include "engine/render/SpriteFrames.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"

namespace engine {

DESCRIBE(SpriteFrames) {
  FIELDS(frames, frame);
  OPERATIONS(SetFrame);
  REQUIRES(SpriteRenderer);
}

void SpriteFrames::SetFrame(int value) {
  frame = value;
  if (!frames.IsEmpty()) Find<SpriteRenderer>()->SetSprite(frames[std::clamp(value, 0, frames.Count() - 1)]);
}

}  // namespace engine
