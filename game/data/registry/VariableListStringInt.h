/*
 * Keeps a list of string and number pairs as a shared asset, without any change notification.
 */
#pragma once
#include "game/core/Core.h"
#include "game/core/observable/IDynamicScriptable.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

/// Names with a count each.
class VariableListStringInt : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(VariableListStringInt, DataAsset)

 public:
  // Hands out the list itself, so edits through it change the asset.
  List<StringIntPair>& Value() { return _value; }
  // Replaces the whole list; nothing is merged.
  void SetValue(List<StringIntPair> value) { _value = std::move(value); }
  void Clear() override { _value.Clear(); }

 private:
  List<StringIntPair> _value;
};

}  // namespace gearlock
