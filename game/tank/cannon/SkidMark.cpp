#include "game/tank/cannon/SkidMark.h"

#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/hud/FloorSights.h"
#include "game/battle/hud/Named.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(SkidMark) {
  FIELDS(midTemplate, left, right, sectionLength, spawnDuration, sustainDuration, fadeDuration, damage, _warningColor,
         _sign);
  REQUIRED(midTemplate, left, right);
  OPERATIONS(StartAnimation);
}

namespace {

constexpr Vector3 kAboveWarning{0, 0.01f, 0};
constexpr char kRecoil[] = "Recoil";

}  // namespace

bool SkidMark::IsTileValidForSkidmark(Vector2Int cell) { return !ItemGridPositionManager::IsPosColliding(cell); }

void SkidMark::OnStart() {
  Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(Position()) + Vector2Int(3, 0);
  _initialPos = ItemGridPositionManager::GetWorldPositionByGrid(cell);
  while (IsTileValidForSkidmark(cell)) ++cell.x;
  _finalPos = ItemGridPositionManager::GetWorldPositionByGrid(cell);

  const float length = _finalPos.x - _initialPos.x;
  _strip = {Lay(left, 0, true), Lay(right, length, true)};
  for (int i = 0; i < CeilToInt(length / sectionLength); ++i) {
    const float middle = (static_cast<float>(i) + 0.5f) * sectionLength;
    _strip.Add(Lay(midTemplate, middle, true));
    midSprites.Add(Lay(midTemplate, middle, false));
  }
  left->SetActive(false);
  right->SetActive(false);
}

Ref<SpriteRenderer> SkidMark::Lay(const Ref<SpriteRenderer>& picture, float distance, bool isShown) {
  return Copy(picture,
              {.parent = &GetObject(), .position = _initialPos + Vector3::Right() * distance, .active = isShown});
}

void SkidMark::Warn(float seconds) {
  if (HasStarted()) StartRoutine(Flash(seconds));
}

Routine SkidMark::Flash(float seconds) {
  constexpr float kFlashesASecond = 4, kUntilTheShot = 0.1f;  // it may come a little late
  Activity warning(*this);
  warning.AtEnd({this, [this] {
                   for (const Ref<SpriteRenderer>& piece : _strip) piece->SetColor(midTemplate->GetColor());
                 }});
  for (float time = 0; time < seconds; time += Time::Delta()) {
    const float glow = std::abs(std::sin(time * kFlashesASecond * Pi));
    for (const Ref<SpriteRenderer>& piece : _strip) piece->SetColor(Lerp(midTemplate->GetColor(), _warningColor, glow));
    WarnHero();
    co_await NextFrame();
  }
  co_await Seconds(kUntilTheShot);
  if (_sign) _sign->SetActive(false);
}

void SkidMark::StartAnimation() {
  if (!HasStarted()) return;
  StopAllRoutines();
  StartRoutine(Run());
}

Routine SkidMark::Run() {
  WarnHero();  // now it says what has hit them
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
  if (!_sign || !_sign->IsActiveSelf()) co_return;
  _sign->SetActive(false);
  constexpr int kTimesToRead = 3;
  if (++_timesRead == kTimesToRead) SetNamed(kRecoil);
}

Ref<CharacterView> SkidMark::FindHero() const {
  const float cell = GlobalConstant::instance()->gridSize;
  for (const Ref<CharacterView>& hero : Crew()) {
    const Vector3 way = hero->Position() - _initialPos;
    if (way.x > -cell / 2 && way.x < _finalPos.x - _initialPos.x && std::abs(way.z) < cell * 0.4f) return hero;
  }
  return {};
}

void SkidMark::WarnHero() {
  if (!_sign || _sign->IsActiveSelf()) return;
  const Ref<CharacterView> hero = FindHero();
  if (!hero && IsNamed(kRecoil)) return;
  const float middle = hero ? hero->Position().x : (_initialPos.x + _finalPos.x) / 2;
  constexpr float kBeside = 4.5f, kBeyondAThing = 7.5f;
  for (const float aside : {kBeside, -kBeside, kBeyondAThing, -kBeyondAThing})
    if (MoveSignTo({middle + aside, 0, _initialPos.z})) return _sign->SetActive(true);
}

/// False when it would hide something there.
bool SkidMark::MoveSignTo(const Vector3& place) {
  constexpr Vector3 kHalf{3.2f, 0.7f, 0.7f};
  _sign->SetPosition(place);
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return false;
  const Vector3 middle = _sign->Child(0)->Position();
  const Rect area = Rect::MinMax(camera->WorldToViewportPoint(middle - kHalf).XY(),
                                 camera->WorldToViewportPoint(middle + kHalf).XY());
  return area.x > FloorSights::kCounterOfHits && area.Max().x < 1 && !FloorSights::HasHero(area) &&
         !FloorSights::HasDanger(area) && FloorSights::FindThing(area) == FloorSights::Thing::None;
}

void SkidMark::Hurt() {
  const float cell = GlobalConstant::instance()->gridSize;
  const Vector3 halfSize((_finalPos.x - _initialPos.x + cell) / 2, 1, cell * 0.2f);
  for (const Ref<Collider>& collider : Physics::OverlapBox((_initialPos + _finalPos) / 2, halfSize)) {
    const Ref<IDamageable> target = collider ? collider->Find<IDamageable>() : nullptr;
    if (!target) continue;
    const Ref<CharacterView> hero = collider->Find<CharacterView>();
    const bool isHit = target->TryGetDamaged(damage, this) != DamageHitInfo::ignored;  // which may destroy it
    if (isHit && hero) ThrowOff(*hero);
  }
}

/// Aside, where there is floor, and a little the way that the recoil runs.
void SkidMark::ThrowOff(CharacterView& hero) {
  constexpr Vector3 kPush{6, 0, 22};
  const Vector2Int beside = ItemGridPositionManager::GetIntGridPositionAt(hero.Position()) + Vector2Int(0, 1);
  const float side = ItemGridPositionManager::IsPosColliding(beside) ? -1 : 1;
  hero.GetKnockbacked({kPush.x, 0, kPush.z * side});
  SpecialEffects::ShowAll(&SpecialEffects::Impact, hero.Position() + Vector3::Up(), 1);
}

void SkidMark::Stretch(float share) {
  left->SetPosition(_initialPos + kAboveWarning);
  right->SetPosition(Lerp(_initialPos, _finalPos, share) + kAboveWarning);
  for (int i = 0; i < midSprites.Count(); ++i) {
    const auto place = static_cast<float>(i);
    const float shown = Clamp01(share * static_cast<float>(midSprites.Count()) - place);
    midSprites[i]->SetPosition(_initialPos + kAboveWarning + Vector3::Right() * ((place + shown / 2) * sectionLength));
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
