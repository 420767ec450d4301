#include "engine/scene/Component.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/RoutineScheduler.h"
#include "engine/scene/Scenes.h"

namespace engine {

DESCRIBE(Component) {
  description.Field("enabled", _isEnabled);
  description.Operation("SetEnabled", &Component::SetEnabled);
  description.Operation("SetActive", &Component::SetActive);
}

std::string Component::DisplayName() const { return _object ? _object->Name() : std::string(); }

void Component::SetEnabled(bool enabled) {
  if (_isEnabled == enabled) return;
  _isEnabled = enabled;
  if (!_hasWoken || _isWaking || _isDying || !_object->IsActiveInHierarchy()) return;
  if (enabled)
    SceneManager::Current().SwitchOn({this});
  else
    SceneManager::Current().SwitchOff(*this);
}

Record& Component::EnabledSpan() {
  if (!_enabledSpan) _enabledSpan = Make<Record>();
  return *_enabledSpan;
}

Routine Component::StartRoutine(Routine routine) {
  if (!_object || !_object->IsActiveInHierarchy() || _isDying || _object->IsBeingDestroyed()) {
    LogWarning("A routine can't run on the inactive " + GetClass().name + " of \"" + DisplayName() + "\"");
    routine.Stop();
    return routine;
  }
  RoutineScheduler::Current().Start(routine, this);
  return routine;
}
void Component::StopAllRoutines() { RoutineScheduler::Current().StopAll(*this); }

static Routine Later(float seconds, Callback<void()> call) {
  co_await Seconds(seconds);
  call();
}
void Component::CallLater(float seconds, Callback<void()> call) { StartRoutine(Later(seconds, std::move(call))); }

void ComponentHooks::EnsureStarted(Component& component) {
  if (component._isSwitchedOn && !component._hasStarted) SceneManager::Current().RunStarts();
}

void ComponentHooks::Report(const Object& object, const char* hook) {
  std::string place =
      "Error in " + std::string(hook) + " of " + object.GetClass().name + " \"" + object.DisplayName() + "\": ";
  try {
    throw;
  } catch (const std::exception& error) {
    LogError(place + error.what());
  } catch (...) {
    LogError(place + "unknown error");
  }
}

}  // namespace engine
