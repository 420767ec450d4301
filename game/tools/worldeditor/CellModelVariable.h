#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WorldMapCellModel;

/// A cell of the world map that several editor panels follow. It notifies of real changes only.
class CellModelVariable : public DataAsset {
  ENGINE_CLASS(CellModelVariable, DataAsset)

 public:
  const Shared<WorldMapCellModel>& Value() const { return _value; }
  void SetValue(const Shared<WorldMapCellModel>& cell);

  /// A callback that is there already moves to the end.
  void SetOnValueChange(const Callback<void()>& listener);
  void RemoveOnValueChange(const Callback<void()>& listener) { onValueChanged -= listener; }
  void InvokeValueChange() { onValueChanged(); }

 private:
  Chain<void()> onValueChanged;
  Shared<WorldMapCellModel> _value;
};

}  // namespace gearlock
