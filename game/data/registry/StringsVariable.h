#pragma once
#include "game/core/Core.h"
#include "game/core/observable/IDynamicScriptable.h"

namespace gearlock {

/// An observable list of ids or names. It may hold one several times.
class StringsVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(StringsVariable, DataAsset)

 public:
  List<std::string> Values;
  Chain<void()> OnChanged;

  bool Exist(const std::string& value) const { return Values.Contains(value); }
  void Add(const std::string& newValue);
  void Remove(const std::string& removedValue);
  /// Tells the subscribers and keeps them.
  void Empty();
  /// Drops the subscribers too, without telling them.
  void Clear() override;
  void SortContent();
};

}  // namespace gearlock
