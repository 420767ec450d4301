#include "game/tank/damage/InternalDamageView.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/stage/StageEffect.h"
#include "game/tank/damage/InternalDamageController.h"

namespace gearlock {

int InternalDamageModel::CalculateRepairTileCount(int health, int maxHealth, float threshold, float percentagePerTile) {
  if (maxHealth <= 0 || percentagePerTile <= 0) return 0;
  const float beyond = static_cast<float>(maxHealth - health) / static_cast<float>(maxHealth) - threshold;
  return beyond <= 0 ? 0 : CeilToInt(beyond / percentagePerTile);
}

float InternalDamageModel::RepairTime() const { return _repairTimeVariable ? _repairTimeVariable->Value() : 1; }

DESCRIBE(InternalDamageView) {
  REQUIRES(ChannelableComponent);
  FIELDS(_particleOnStart, _particleOnEnd, _soundFixingGO, _eventOnRepairCompleted);
  OPERATIONS(FinishRepaired, OnPlayerEnterFixArea, OnPlayerLeaveFixArea);
}

void InternalDamageView::PostAwake() {
  channelable = Find<ChannelableComponent>();
  channelable->onChanelling = {this, &Self::OnFixed};
  if (_particleOnStart) Copy(_particleOnStart, {.parent = &GetObject(), .position = Position()});
}

void InternalDamageView::OnEnabled() { SetInit(); }

void InternalDamageView::SetInit() {
  if (!Role::IsClient()) return;
  _mirrorCounter = SceneManager::FindFirst<InternalDamageController>();
  Init(Make<InternalDamageModel>(GridPos(), _mirrorCounter ? _mirrorCounter->RepairTimeVariable() : nullptr));
  if (_mirrorCounter) _mirrorCounter->OnMirrorAppeared(this);
}

Vector2Int InternalDamageView::GridPos() const { return ItemGridPositionManager::GetIntGridPositionAt(Position()); }

void InternalDamageView::Invalidate() {
  if (Model()) SetPosition(ItemGridPositionManager::GetWorldPositionByGrid(Model()->GridPos));
}

void InternalDamageView::OnPlayerEnterFixArea(Ref<SceneObject> player) {
  channelable->ShowHint(player, "Damaged_Tile");
}

void InternalDamageView::OnPlayerLeaveFixArea(Ref<SceneObject> player) { channelable->HideHint(player); }

void InternalDamageView::OnFixed(Callback<void()> onFixFinished) {
  const auto addition = static_cast<float>(ModifierExtension::GetValueSum("Internal Damage Repair Time Addition"));
  const float slowness = DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier;
  if (!channelable->Advance(Model() ? (Model()->RepairTime() + addition) * slowness : 1)) return;
  onFixFinished();
  FinishRepaired();
}

void InternalDamageView::FinishRepaired() {
  RaiseIfSet(_eventOnRepairCompleted);
  std::exchange(_onRepaired, {})(this);
}

void InternalDamageView::OnLateUpdate() {
  if (_soundFixingGO) _soundFixingGO->SetActive(channelable->IsBeingWorkedOn());
}

void InternalDamageView::OnDisabled() {
  PlayOnStage(_particleOnEnd, Position());
  if (_mirrorCounter && Role::IsClient()) _mirrorCounter->OnMirrorGone(this);
}

}  // namespace gearlock
