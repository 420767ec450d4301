#include "game/tank/cannon/SkidMark.h"

#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(SkidMark) {
  FIELDS(midTemplate, left, right, sectionLength, spawnDuration, sustainDuration, fadeDuration, damage);
  REQUIRED(midTemplate, left, right);
  OPERATIONS(StartAnimation);
}

namespace {

constexpr Vector3 kAboveStrip{0, 0.01f, 0};  // which is painted on the floor all the time

}  // namespace

bool SkidMark::IsTileValidForSkidmark(Vector2Int cell) {
  return StageDataVariable::Get()->CurrentGameStageData() && !ItemGridPositionManager::IsPosColliding(cell);
}

void SkidMark::OnStart() {
  Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(Position()) + Vector2Int(3, 0);
  _initialPos = ItemGridPositionManager::GetWorldPositionByGrid(cell);
  while (IsTileValidForSkidmark(cell)) ++cell.x;
  _finalPos = ItemGridPositionManager::GetWorldPositionByGrid(cell);

  const float length = _finalPos.x - _initialPos.x;
  Lay(left, 0, true);
  Lay(right, length, true);
  for (int i = 0; i < CeilToInt(length / sectionLength); ++i) {
    const float middle = (static_cast<float>(i) + 0.5f) * sectionLength;
    Lay(midTemplate, middle, true);
    midSprites.Add(Lay(midTemplate, middle, false));
  }
  left->SetActive(false);
  right->SetActive(false);
}

Ref<SpriteRenderer> SkidMark::Lay(const Ref<SpriteRenderer>& picture, float distance, bool isShown) {
  return Copy(picture,
              {.parent = &GetObject(), .position = _initialPos + Vector3::Right() * distance, .active = isShown});
}

void SkidMark::StartAnimation() {
  if (!HasStarted()) return;
  StopAllRoutines();
  StartRoutine(Run());
}

Routine SkidMark::Run() {
  SetAlpha(1);
  if (Role::IsHostOrOffline()) Hurt();
  for (float share = 0; share < 1; share += Time::Delta() / spawnDuration) {
    Stretch(share);
    co_await NextFrame();
  }
  Stretch(1);
  co_await Seconds(sustainDuration);
  for (float faded = 0; faded < 1; faded += Time::Delta() * fadeDuration) {
    SetAlpha(1 - faded);
    co_await NextFrame();
  }
  SetAlpha(0);
}

void SkidMark::Hurt() {
  const float cell = GlobalConstant::instance()->gridSize;
  const Vector3 halfSize((_finalPos.x - _initialPos.x + cell) / 2, 1, cell * 0.2f);
  for (const Ref<Collider>& collider : Physics::OverlapBox((_initialPos + _finalPos) / 2, halfSize))
    if (const Ref<IDamageable> target = collider ? collider->Find<IDamageable>() : nullptr)
      target->TryGetDamaged(damage, this);
}

void SkidMark::Stretch(float share) {
  left->SetPosition(_initialPos + kAboveStrip);
  right->SetPosition(Lerp(_initialPos, _finalPos, share) + kAboveStrip);
  for (int i = 0; i < midSprites.Count(); ++i) {
    const auto place = static_cast<float>(i);
    const float shown = Clamp01(share * static_cast<float>(midSprites.Count()) - place);
    midSprites[i]->SetPosition(_initialPos + kAboveStrip + Vector3::Right() * ((place + shown / 2) * sectionLength));
    midSprites[i]->GetObject().SetLocalScale(Scale(midTemplate->GetObject().LocalScale(), Vector3(shown, 1, 1)));
  }
}

void SkidMark::SetAlpha(float alpha) {
  List<Ref<SpriteRenderer>> pictures{left, right};
  pictures.AddRange(midSprites);
  for (const Ref<SpriteRenderer>& picture : pictures) {
    picture->SetColor(Color::White().WithAlpha(alpha));
    picture->SetActive(alpha > 0);
  }
}

}  // namespace gearlock
