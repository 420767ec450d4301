#include "game/stage/hazards/HazardBurn.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/ColliderHelper.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/stage/StageEffect.h"

namespace gearlock {

DESCRIBE(HazardBurn) {
  REQUIRES(ChannelableComponent);
  FIELDS(_debuffID, effectOnExtinguished, effectOnExplode, burnHazardDamage, repairTime, _burnSoundFixingGO,
         _onFixingFinished, _colliderHelper);
  OPERATIONS(Extenguish, OnBattleFinished, Explode, OnPlayerEnterFixArea, OnPlayerLeaveFixArea);
}

void HazardBurn::OnWake() {
  channelable = Find<ChannelableComponent>();
  channelable->onChanelling = {this, &Self::OnFixed};
  if (_colliderHelper) _colliderHelper->ActionOnTriggerEnter += {this, &Self::Scorch};
}

void HazardBurn::SetPosition(Vector2Int cell) {
  gridPosition = cell;
  GetObject().SetPosition(ItemGridPositionManager::GetWorldPositionByGrid(cell));
}

void HazardBurn::Scorch(Collider& other) {
  if (Role::IsClient()) return;
  if (const Ref<IDamageable> target = other.Find<IDamageable>()) target->TryGetDamaged(burnHazardDamage);
}

void HazardBurn::Explode() { PlayOnStage(effectOnExplode, Position()); }

void HazardBurn::OnPlayerEnterFixArea(Ref<SceneObject> player) { channelable->ShowHint(player, _debuffID); }

void HazardBurn::OnPlayerLeaveFixArea(Ref<SceneObject> player) { channelable->HideHint(player); }

void HazardBurn::OnFixed(Callback<void()> onFixFinished) {
  const float slowness = DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier;
  if (!channelable->Advance(repairTime * slowness)) return;
  onFixFinished();
  Extenguish();
}

void HazardBurn::OnLateUpdate() {
  if (_burnSoundFixingGO) _burnSoundFixingGO->SetActive(channelable->IsBeingWorkedOn());
}

void HazardBurn::OnConveyorEnter(Ref<PipeAssembler>) {
  onOverrideByConveyor();
  Extenguish();
}

void HazardBurn::Extenguish() {
  if (Role::IsClient() || !std::exchange(isBurnActive, false)) return;
  RaiseIfSet(_onFixingFinished);
  onExtinguished();
  Destroy(&GetObject());
}

void HazardBurn::OnDisabled() { PlayOnStage(effectOnExtinguished, Position()); }

}  // namespace gearlock
