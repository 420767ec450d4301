#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class BoolVariable;
class TankData;

/// One tank slot as its views see it. Turns dirty when the slot gets another tank.
class TankModel : public ChangeableBaseModel {
  ENGINE_CLASS(TankModel, ChangeableBaseModel)

 public:
  TankModel() = default;
  explicit TankModel(Ref<TankData> data);
  ~TankModel() override;
  /// A model that content has filled in hears of its slot only after this.
  void FollowSlot();

  /// A model without a slot gets one of its own.
  void ChangeTank(const std::string& tankName);
  /// None for an empty slot.
  Ref<SceneObject> TankPrefab() const;
  bool IsPlayer() const { return _isPlayer; }
  bool Result() const;
  bool IsWin() const { return Result() && _isPlayer; }

 private:
  bool _isPlayer = false;
  Ref<TankData> _data;
  Ref<TankData> _ownData;
  Ref<BoolVariable> _gameResult;
};

}  // namespace gearlock
