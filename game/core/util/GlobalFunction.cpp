#include "game/core/util/GlobalFunction.h"

namespace gearlock {

DESCRIBE(GlobalGameobject) {}

void GlobalGameobject::OnWake() {
  if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
}

Ref<GlobalGameobject> GlobalFunction::GetGlobalGameobject() {
  if (!_globalGameobject) _globalGameobject = NewObject("Global GO")->Add<GlobalGameobject>();
  return _globalGameobject;
}

Routine GlobalFunction::WaitAFrame(Callback<void()> afterFinished, int frameCount) {
  if (frameCount > 0) co_await Frames(frameCount);
  afterFinished();
}

Routine GlobalFunction::WaitASecond(Callback<void()> afterFinished, float waitSeconds) {
  co_await Seconds(waitSeconds);
  afterFinished();
}

Routine GlobalFunction::StartCoroutineWaitAFrame(Callback<void()> afterFinished, int frameCount) {
  return GetGlobalGameobject()->StartRoutine(WaitAFrame(std::move(afterFinished), frameCount));
}

Routine GlobalFunction::StartCoroutineWaitASecond(Callback<void()> afterFinished, float waitSeconds) {
  return GetGlobalGameobject()->StartRoutine(WaitASecond(std::move(afterFinished), waitSeconds));
}

}  // namespace gearlock
