#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GrabableAbsorber;

/// Things that swallow what is thrown at them. One that is added twice is listed twice.
class GrabableAbsorberSet : public DataAsset {
  ENGINE_CLASS(GrabableAbsorberSet, DataAsset)

 public:
  WiredEvent<> onValueChange;

  const List<Ref<GrabableAbsorber>>& items() const { return _items; }
  void SetItems(const List<Ref<GrabableAbsorber>>& items);
  void AddItem(Ref<GrabableAbsorber> absorber);
  void RemoveItem(Ref<GrabableAbsorber> absorber);

 private:
  List<Ref<GrabableAbsorber>> _items;
};

}  // namespace gearlock
