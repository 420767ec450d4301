/*
 * Assets that hold what a debug panel has chosen, so that other code can read the choice without
 * knowing the panel. The template does the work, and the classes below fix its type.
 */
#pragma once
#include "engine/object/Describe.h"
#include "game/core/Core.h"

namespace gearlock {

class NPCData;

/// What a list of the debug panels has chosen; empty for nothing.
template <class T>
class DebuggerData : public DataAsset {
  ENGINE_TEMPLATE(DebuggerData, DataAsset) { FIELDS(_currentSelected); }

 public:
  const T& CurrentSelected() const { return _currentSelected; }
  void SetCurrentSelected(T value) { _currentSelected = std::move(value); }
  // Leaves an empty string, or a null reference for a hero.
  void ClearSelected() { _currentSelected = {}; }

 private:
  T _currentSelected;
};

class DebuggerEnemyData : public DebuggerData<std::string> {
  ENGINE_CLASS(DebuggerEnemyData, DebuggerData)
};

class DebuggerHeroData : public DebuggerData<Ref<NPCData>> {
  ENGINE_CLASS(DebuggerHeroData, DebuggerData)
};

class DebuggerStringData : public DebuggerData<std::string> {
  ENGINE_CLASS(DebuggerStringData, DebuggerData)
};

}  // namespace gearlock
