#pragma once
#include <string>

#include "engine/scene/SceneObject.h"

namespace gearlock {

/// Somebody who can take part in a conversation.
class IConversationActor {
 public:
  virtual ~IConversationActor() = default;
  virtual std::string GetID() = 0;
  virtual void ConversationInvolveStart() {}
  virtual void ConversationInvolveEnd() {}
  virtual engine::Ref<engine::SceneObject> GetTransform() = 0;
};

}  // namespace gearlock
