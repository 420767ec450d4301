#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;

/// An enemy aboard the tank.
/// Unfinished: it doesn't move, attack or die yet.
class EnemyBehaviour : public Component {
  ENGINE_CLASS(EnemyBehaviour, Component)

 public:
  /// The projectile that has turned into it.
  void SetEnemyItem(Shared<ItemResourceInstanceData> item);
  const Shared<ItemResourceInstanceData>& EnemyItem() const { return _enemyItem; }

  /// After its death: nothing hits it any more, and its agent is ready for its next life.
  void CleanScript();

  Chain<void(Ref<EnemyBehaviour>)> OnDie;

 private:
  Shared<ItemResourceInstanceData> _enemyItem;
};

}  // namespace gearlock
