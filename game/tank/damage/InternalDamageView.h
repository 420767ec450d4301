#pragma once
#include "game/core/ui/BaseView.h"
#include "game/gameplay/grab/IRepairable.h"

namespace gearlock {

class ChannelableComponent;
class FloatVariable;
class GameEvent;
class InternalDamageController;

class InternalDamageModel : public IBaseModel {
 public:
  InternalDamageModel(Vector2Int cell, Ref<FloatVariable> repairTime)
      : GridPos(cell), _repairTimeVariable(repairTime) {}

  /// One spot for each share of health, begun or whole, that was lost beyond the threshold.
  static int CalculateRepairTileCount(int health, int maxHealth, float threshold, float percentagePerTile);
  /// Seconds, before effects and difficulty.
  float RepairTime() const;

  Vector2Int GridPos;

 private:
  Ref<FloatVariable> _repairTimeVariable;
};

/// A damaged spot on the floor. Repairing it heals the tank.
class InternalDamageView : public View<InternalDamageModel>, public IRepairable {
  ENGINE_CLASS(InternalDamageView, BaseView)

 public:
  void Init(Shared<InternalDamageModel> model) { Bind(model); }
  /// A client's copy makes its own model, of the cell where the host has put it.
  void SetInit();
  void SetupEvent(Callback<void(Ref<InternalDamageView>)> onRepaired) { _onRepaired = std::move(onRepaired); }
  Vector2Int GridPos() const;
  void Invalidate() override;

  void OnFixed(Callback<void()> onFixFinished);
  void FinishRepaired();
  void FinishRepair() override { FinishRepaired(); }
  void OnPlayerEnterFixArea(Ref<SceneObject> player);
  void OnPlayerLeaveFixArea(Ref<SceneObject> player);

 private:
  void PostAwake() override;
  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;

  Ref<SceneObject> _particleOnStart, _particleOnEnd;  // while it is there; where it was
  Ref<SceneObject> _soundFixingGO;
  Ref<GameEvent> _eventOnRepairCompleted;

  Ref<ChannelableComponent> channelable;
  Ref<InternalDamageController> _mirrorCounter;  // only on a client
  Callback<void(Ref<InternalDamageView>)> _onRepaired;
};

}  // namespace gearlock
