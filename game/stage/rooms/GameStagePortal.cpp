#include "game/stage/rooms/GameStagePortal.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/AssetPath.h"
#include "game/data/registry/SetQueries.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/rooms/PortalManager.h"

namespace gearlock {

DESCRIBE(GameStagePortal) {
  REQUIRES(BoxCollider);
  FIELDS(id, targetStageName, targetStage, targetPortalId, portalActiveFlag, isPortalActive, portalDots, onArrival);
  OPERATIONS(ActivatePortal, DeactivatePortal, FlagPortal, Teleport);
}

namespace {

constexpr float distanceBetweenDot = 0.6f, minDotDistanceToPlayer = 3, dotYHoverPos = 0.2f;

ASSET(SceneObject, DotTemplate, "/PortalDot");
ASSET(SceneObject, IndicatorTemplate, "/ChangeMapIndicator");

}  // namespace

void GameStagePortal::OnStart() {
  if (portalDots.IsEmpty()) BuildDots();
  GetObject().SetLayer("Detector");
}

void GameStagePortal::BuildDots() {
  const Vector3 size = Find<BoxCollider>()->Size();
  const int count = DotTemplate() ? FloorToInt(size.z / distanceBetweenDot) : 0;
  for (int i = 0; i < count; ++i)
    portalDots.Add(Copy(DotTemplate(), {.parent = &GetObject()}))
        ->SetLocalPosition({-size.x / 2 + 0.6f, dotYHoverPos, (i - count / 2.0f) * distanceBetweenDot});
}

Vector3 GameStagePortal::GetPlayerSpawnPosition(int place) const {
  constexpr float kRowSpacing = 1.8f;
  const Vector3 extents = Find<BoxCollider>()->Size() / 2;
  return GetObject().TransformPoint(
      {extents.x + (place / 2) * kRowSpacing, 0, extents.z * (place % 2 == 0 ? 0.5f : -0.5f)});
}

void GameStagePortal::Receive(Ref<CharacterView> hero) { members::AddOnce(_arrived, hero); }

/// Who is put here has not walked in and doesn't count, also when a blow renews their contacts.
void GameStagePortal::OnTriggerEntered(Collider& other) {
  const Ref<CharacterView> hero = other.Find<CharacterView>();
  if (hero && !_arrived.Contains(hero) && !IsCrewOnItsWay()) Welcome(hero);
}

bool GameStagePortal::IsCrewOnItsWay() const {
  return PortalManager::Current() && PortalManager::Current()->IsInTransition();
}

void GameStagePortal::Welcome(Ref<CharacterView> hero) {
  Forget(hero);
  Visitor& visitor = playerInsidePortal.Add({hero});
  if (!IsOpen() || !IndicatorTemplate()) return;
  visitor.indicator = Copy(IndicatorTemplate(), {.parent = &GetObject(), .position = Position()});
  visitor.indicator->SetForward(-GetObject().Right());
}

void GameStagePortal::OnTriggerLeft(Collider& other) {
  const Ref<CharacterView> hero = other.Find<CharacterView>();
  if (!hero) return;
  Forget(hero);
  ActivatePortal();
}

void GameStagePortal::Forget(Ref<CharacterView> hero) {
  for (const Visitor& visitor : playerInsidePortal)
    if (visitor.hero == hero && visitor.indicator) Destroy(visitor.indicator);
  playerInsidePortal.RemoveWhere([&](const Visitor& visitor) { return visitor.hero == hero; });
  _arrived.Remove(hero);
}

bool GameStagePortal::IsOpen() const {
  if (Role::IsClient()) return PortalManager::Current() && PortalManager::Current()->IsDoorwayOpen(id);
  return portalActiveFlag && LeadsSomewhere();
}

int GameStagePortal::CountVisitors() const {
  return static_cast<int>(std::ranges::count_if(
      playerInsidePortal, [](const Visitor& visitor) { return visitor.hero && !visitor.hero->IsDead(); }));
}

bool GameStagePortal::IsPortalReadyToTeleport() const {
  constexpr float kPatience = 12;
  return CountVisitors() >= (_waited < kPatience ? Clamp(Crew().Count(), 1, 2) : 1);
}

void GameStagePortal::OnUpdate() {
  // A hero whose player has left, or whose collider was off when they went, reports no leaving.
  for (const Visitor& visitor : List(playerInsidePortal))
    if (!visitor.hero || !Find<Collider>()->Inside().Contains(visitor.hero->CharCollider())) Forget(visitor.hero);
  ShowDots();
  _waited = IsPortalActive() && CountVisitors() > 0 ? _waited + Time::Delta() : 0;
  if (!IsPortalActive() || Role::IsClient() || !IsPortalReadyToTeleport()) return;
  DeactivatePortal();
  Teleport();
}

void GameStagePortal::ShowDots() {
  const bool isShown = isPortalActive && IsOpen();
  if (std::exchange(isPreviouslyPortalActive, isShown) != isShown)
    for (const Ref<SceneObject>& dot : portalDots)
      for (const auto& sprite : dot->FindAllBelow<SpriteRenderer>())
        sprite->SetColor(isShown ? Color::White() : Color(1, 0, 0, 0));
  if (!isShown) return;

  for (const Ref<SceneObject>& dot : portalDots) {
    float nearest = minDotDistanceToPlayer;
    for (const Visitor& visitor : playerInsidePortal)
      nearest = std::min(nearest, Distance(dot->Position(), visitor.hero->Position() + Vector3::Up() * dotYHoverPos));
    dot->SetLocalScale({1, 1 - nearest / minDotDistanceToPlayer, 1});
  }
}

void GameStagePortal::OnLateUpdate() {
  for (const Visitor& visitor : playerInsidePortal)
    if (visitor.hero && visitor.indicator) visitor.indicator->SetPosition(visitor.hero->Position());
}

void GameStagePortal::Teleport() {
  if (!LeadsSomewhere() || !PortalManager::Current()) return;
  PortalManager::Current()->Teleport(targetStage, targetPortalId, -(GetObject().LocalEulerAngles().y + 90),
                                     targetStageName, 0.5f);
}

DESCRIBE(ChangeMapIndicator) {
  FIELDS(arrow);
  REQUIRED(arrow);
}

void ChangeMapIndicator::OnStart() {
  Tween::LocalPositionY(arrow, arrow->GetObject().LocalPosition().y + 0.1f, 1)
      .SetEase(Ease::InOutSine)
      .SetLoops(Tween::Endless, Loop::BackAndForth);
}

}  // namespace gearlock
