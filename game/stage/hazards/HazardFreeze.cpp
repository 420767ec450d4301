#include "game/stage/hazards/HazardFreeze.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/session/Role.h"
#include "game/stage/StageEffect.h"

namespace gearlock {

DESCRIBE(HazardFreeze) {
  REQUIRES(ChannelableComponent);
  FIELDS(_debuffID, maxHealth, changellingDamagingSpeed, shakeDuration, shakePower, fallDuration, delays,
         healthThresholds, thresholdSprites, targetRenderer, boxCollider, walkmapObstacle);
  FIELDS(effectOnHit, effectOnDead, eventDamaged, eventDestroyed, eventSpawned, eventSpawnAnimationFinish,
         _soundFixingGO);
  REQUIRED(targetRenderer, boxCollider, walkmapObstacle);
  OPERATIONS(GetDamaged, TestDamage, OnPlayerEnterFixArea, OnPlayerLeaveFixArea);
  REMOTE(RPC_GetDamaged, Host, Clients);
  REMOTE(RPC_GetDestroyed, Host, Clients);
}

void HazardFreeze::OnWake() {
  channelable = Find<ChannelableComponent>();
  channelable->onChanelling = {this, &Self::OnChanelling};
  const float toughness = DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier;
  currentHealth = _startHealth = std::max(1, RoundToInt(static_cast<float>(maxHealth) * toughness));
  SetSolid(false);
  targetRenderer->GetObject().SetLocalScale({});
}

void HazardFreeze::OnStart() {
  // By the place and not by chance: the host's landing hurts, so it has to be everybody's.
  const float delay = delays * Repeat(Position().x * 0.37f + Position().z * 0.61f, 1);
  targetRenderer->GetObject().SetLocalPosition({0, 6, 0});
  Tween::LocalPosition(targetRenderer, {}, fallDuration)
      .SetEase(Ease::InSine)
      .SetDelay(delay)
      .OnStart({this,
                [this] {
                  RaiseIfSet(eventSpawned);
                  Tween::Scale(targetRenderer, 1, fallDuration * 0.3f).SetEase(Ease::OutBack);
                }})
      .OnEnd({this, &Self::Land});
}

void HazardFreeze::SetSolid(bool isSolid) {
  boxCollider->SetEnabled(isSolid);
  walkmapObstacle->SetEnabled(isSolid);
}

void HazardFreeze::Land() {
  SetSolid(true);
  RaiseIfSet(eventSpawnAnimationFinish);
  ShowHit();
  SpecialEffects::Poof(Position(), 2);
  if (Role::IsClient()) return;
  for (const Ref<Collider>& collider : Physics::OverlapBox(Position(), boxCollider->Size() / 2))
    if (const Ref<IDamageable> target = collider ? collider->Find<IDamageable>() : nullptr)
      target->TryGetDamaged(1, this);
}

void HazardFreeze::OnPlayerEnterFixArea(Ref<SceneObject> player) { channelable->ShowHint(player, _debuffID); }

void HazardFreeze::OnPlayerLeaveFixArea(Ref<SceneObject> player) { channelable->HideHint(player); }

void HazardFreeze::OnChanelling(Callback<void()> onComplete) {
  channelable->NoteWork();
  changellingDamageCounter -= Time::Delta() * changellingDamagingSpeed;
  if (changellingDamageCounter >= 0) return;
  changellingDamageCounter += 1;
  if (currentHealth == 1) onComplete();
  GetDamaged(1);
}

/// What other peers have chipped off comes as the repair's progress.
void HazardFreeze::OnLateUpdate() {
  if (_soundFixingGO) _soundFixingGO->SetActive(channelable->IsBeingWorkedOn());
  const int left = std::max(1, RoundToInt(static_cast<float>(_startHealth) * (1 - channelable->ChannelProgress())));
  if (left >= currentHealth) return;
  if (Role::IsClient())
    SetHealth(left);
  else
    GetDamaged(currentHealth - left);
}

void HazardFreeze::GetDamaged(int damageReceived) {
  if (!isFreezeActive) return;
  SetHealth(std::max(0, currentHealth - damageReceived));
  channelable->SetChanellingProgress(1 - static_cast<float>(currentHealth) / static_cast<float>(_startHealth));
  ShowHit();
  RaiseIfSet(eventDamaged);
  if (Role::IsClient()) return;
  if (IsSpawned()) RPC_GetDamaged();
  if (currentHealth < 1) Break();
}

void HazardFreeze::SetHealth(int health) {
  currentHealth = health;
  int look = 0;
  for (int i = 0; i < healthThresholds.Count(); ++i)
    if (healthThresholds[i] >= health) look = i;
  if (look < thresholdSprites.Count()) targetRenderer->SetSprite(thresholdSprites[look]);
}

void HazardFreeze::ShowHit() {
  PlayOnStage(effectOnHit, Position());
  shakeTween.Kill();
  targetRenderer->GetObject().SetLocalPosition({});
  shakeTween = Tween::ShakePosition(targetRenderer, shakeDuration, {shakePower, 0, shakePower});
}

void HazardFreeze::ShowBreak() {
  PlayOnStage(effectOnDead, Position());
  SpecialEffects::Poof(Position(), 2);
}

void HazardFreeze::Break() {
  isFreezeActive = false;
  if (IsSpawned()) RPC_GetDestroyed();
  ShowBreak();
  _onDestroyed();
  RaiseIfSet(eventDestroyed);
  Destroy(&GetObject());
}

void HazardFreeze::RPC_GetDamaged() {
  REMOTE_CALL(RPC_GetDamaged);
  if (!channelable->IsCurrentlyInteracted() || !shakeTween.IsActive()) ShowHit();  // or it is this peer's own hit
}

void HazardFreeze::RPC_GetDestroyed() {
  REMOTE_CALL(RPC_GetDestroyed);
  ShowBreak();
}

}  // namespace gearlock
