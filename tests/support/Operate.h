#pragma once
#include "engine/object/Class.h"
#include "engine/scene/Scenes.h"

namespace engine {

/// Calls an operation of a named object's component as wiring does, which also reaches classes without a header. The
/// arguments must be of exactly the operation's types.
template <class... Arguments>
void Operate(std::string_view objectName, std::string_view operationName, Arguments... arguments) {
  void* const values[] = {&arguments..., nullptr};
  for (const Ref<Component>& component : SceneManager::FindByName(objectName, true)->FindAll<Component>())
    if (const Operation* operation = component->GetClass().FindOperation(operationName))
      return operation->Call(*component, values);
  throw std::runtime_error("nothing there can " + std::string(operationName));
}

}  // namespace engine
