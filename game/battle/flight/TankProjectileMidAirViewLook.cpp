// How a flying projectile looks.
#include "engine/physics/Rigidbody2D.h"
#include "engine/tween/Tween.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileMidAirDamageParticleView.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

namespace {

/// By the durability that is left. Values above 1 make it glow.
constexpr Color kBlinkColors[] = {{6.1f, 0.9f, 2, 1}, {5.4f, 2.6f, 1.85f, 1}, {4.7f, 3.3f, 1.7f, 1},
                                  {4, 4, 1.5f, 1},    {3, 3, 3, 1},           {1.5f, 2, 3, 1},
                                  {0.7f, 1.3f, 3, 1}, {0.5f, 0.5f, 3, 1}};

}  // namespace

void TankProjectileMidAirView::ShowLaunchLook() {
  _visualAtlasPicker = FindBelow<AtlasPicker>();
  _spriteRenderer = FindBelow<SpriteRenderer>(true);
  _damageScaler = FindBelow<TankProjectileMidAirDamageParticleView>(true);
  _itemColorView = FindBelow<ItemColorView>();

  SetSprite(data->currentData->MidAirSpriteName);
  if (_itemColorView) _itemColorView->Init(Make<ItemResourceModel>(data, false));
  ClearDebuffEffects();
  for (const Ref<TankBuff>& debuff : data->CurrentDebuff())
    if (debuff->vfxTrailMidAir) debuffEffects.Add(AttachEffect(debuff->vfxTrailMidAir));

  const Ref<TankVariable> target = TankData::GetAllyTank()->TankVariable();
  if (isFromEnemy && target && target->IsWeakToProjectile(data->currentData))
    GetObject().FindChild("WeaknessWarning")->SetActive(true);
}

void TankProjectileMidAirView::SetSprite(const std::string& spriteName) {
  if (_visualAtlasPicker && _visualAtlasPicker->AssetName() != spriteName) _visualAtlasPicker->ChangeSprite(spriteName);
}

void TankProjectileMidAirView::SetSpriteDrawOrder(int drawOrder) { _spriteRenderer->sortingOrder = drawOrder; }

void TankProjectileMidAirView::SetOpacity(float alpha) {
  Color picture = _spriteRenderer->GetColor(), outline = data->currentData->GetColor();
  picture.a = outline.a = alpha;
  _spriteRenderer->SetColor(picture);
  if (_itemColorView) _itemColorView->SetItemColor(outline);
}

void TankProjectileMidAirView::OnDurabilityChange() {
  constexpr float kLargest = 2.5f;  // relics multiply durability without limit, and both lanes have to stay in sight
  if (_itemColorView) _itemColorView->SetItemDurability(data->CurrentDurability());
  const float size = std::min(std::sqrt(static_cast<float>(std::max(data->CurrentDurability(), 1)) * 0.5f), kLargest);
  _spriteRenderer->GetObject().Parent()->SetLocalScale({size, size, 1});
}

void TankProjectileMidAirView::OnDamageChange() {
  if (_damageScaler) _damageScaler->SetDamageVisual(data->CurrentDamage());
}

void TankProjectileMidAirView::Blink() {
  if (!_spriteRecolor) {
    _spriteRecolor = GetObject().Add<SpriteRecolor>();
    _spriteRecolor->ChangeMaterial = false;
  }
  _spriteRecolor->Blink(kBlinkColors[Clamp(data->CurrentDurability(), 0, 7)], 0.7f);
}

// Effects that go along with it.

Ref<SceneObject> TankProjectileMidAirView::AttachEffect(const Ref<SceneObject>& effectTemplate) {
  const Ref<SceneObject> effect = FlightEffects::On(effectTemplate, GetObject());
  FlightEffects::ShowClients(effect, effectTemplate);
  return effect;
}

void TankProjectileMidAirView::OnEffectAdded(std::string effectName) {
  AttachEffect(AssetStore::Load<SceneObject>("VFX/Projectile VFX/" + effectName));
}

void TankProjectileMidAirView::AddTrail(Ref<SceneObject> trailPrefab) {
  if (trailPrefab) _trailEffects.Add(AttachEffect(trailPrefab))->SetName(trailPrefab->Name());
}

void TankProjectileMidAirView::RemoveTrail(const std::string& trailRemoved) {
  for (int i = _trailEffects.Count() - 1; i >= 0; --i) {
    if (!_trailEffects[i] || _trailEffects[i]->Name() != trailRemoved) continue;
    Destroy(_trailEffects[i]);
    return _trailEffects.RemoveAt(i);
  }
}

void TankProjectileMidAirView::ClearDebuffEffects() {
  for (const Ref<SceneObject>& effect : std::exchange(debuffEffects, {})) Destroy(effect);
}

void TankProjectileMidAirView::ShowProjectileInfo(bool show) {
  if (!show) {
    if (_infoView) _infoView->Deactivate();
    return;
  }
  if (_isAlreadyDead || data->GetIsInfoHidden()) return;
  if (!_infoView) {
    ASSET(ProjectileDataView, Template, "/TankBattle/Prefab_Projectile_Info");
    _infoView = Copy(Template(), {.parent = GetObject().Parent()});
    _infoView->Init(Make<ProjectileDataModel>(&GetObject(), data));
  }
  _infoView->Activate();
}

// Its end.

void TankProjectileMidAirView::PlayTankHitEffects() const {
  const auto play = [this](const Ref<SceneObject>& effect) {
    SpecialEffects::SpawnGenericVFX(effect, Position() + Vector3(0, 0, -0.01f), 0.2f, 2);
  };
  for (const Ref<TankBuff>& debuff : data->Debuffs) play(debuff->vfxDamage);
  if (data->Debuffs.IsEmpty()) play(GlobalConstant::instance()->midAirDefaultItemCollision);
}

void TankProjectileMidAirView::PlayDeathAnimation() {
  constexpr float kSeconds = 1, kHop = 0.3f;
  rigidBody->SetIsKinematic(true);
  if (_itemColorView) _itemColorView->StopAnimation();
  ClearDebuffEffects();

  // The loser is pushed away from the winner, the further the stronger that was. Alone, it recoils.
  const Vector3 start = Position();
  const float velocity = rigidBody->Velocity().x;
  float push = -velocity * kSeconds;
  if (lastCollisionData) {
    const float odds = static_cast<float>(lastCollisionData->lastCollidedDurability) /
                       static_cast<float>(std::max(data->GetMaxDurability(), 1));
    const float away = start.x > lastCollisionData->lastCollidedPosition.x ? 1 : -1;
    push = away * odds * GlobalConstant::instance()->midAirReflectingSpeed;
  }
  Tween::PositionX(this, start.x + push, kSeconds).SetEase(Ease::Linear);
  Tween::PositionY(this, start.y + kHop, 0.4f * kSeconds).SetEase(Ease::OutCirc);
  Tween::PositionY(this, start.y, 0.6f * kSeconds).SetEase(Ease::InCirc).SetDelay(0.4f * kSeconds);
  Tween::Rotation(this, {0, 0, velocity * 500}, kSeconds, Turn::Full);
  Tween::Color(_spriteRenderer, {1, 1, 1, 0}, kSeconds).OnEnd(_onDeathCallback);
}

}  // namespace gearlock
