#include "game/story/tutorial/TutorialMarkers.h"

#include "engine/navigation/NavMesh.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/devices/ModifierObjectProjectileUpgraderController.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/tiles/ConveyorChargingStation.h"
#include "game/tank/tiles/ConveyorScanStation.h"
#include "game/tank/tiles/HologramScanStationSet.h"
#include "game/tank/tiles/WeightLimitCounter.h"

namespace gearlock {

namespace {

Ref<SceneObject> ObjectOf(const Ref<Component>& component) { return component ? &component->GetObject() : nullptr; }

template <class T>
Ref<T> FirstOf(const List<Ref<T>>& candidates) {
  return candidates.IsEmpty() ? nullptr : candidates.First();
}

}  // namespace

DESCRIBE(TutorialPositionView) {
  FIELDS(_viewportOffset, _target);
  REQUIRES(Rectangle);
}

void TutorialPositionView::OnLateUpdate() {
  if (!_target || MayChange()) _target = GetTarget();
  const Ref<Camera> camera = Camera::Main();
  if (!_target || !camera) return;
  const Vector3 point = camera->WorldToViewportPoint(_target->Position());
  Rectangle& own = *Find<Rectangle>();
  const Vector2 anchor = point.XY() + _viewportOffset;
  own.SetAnchors(anchor, anchor);
  if (const Ref<CanvasGroup> group = Find<CanvasGroup>())
    group->alpha = !IsNeeded(_target) ? 0 : HidesSomething(anchor, *camera) ? 0.35f : 1;
}

/// A marker stands above its anchor.
bool TutorialPositionView::HidesSomething(const Vector2& anchor, const Camera& camera) const {
  constexpr Vector3 kHead{0, 2.2f, 0}, kMiddle{0, 0.85f, 0};
  constexpr Rect kMarker{-0.04f, -0.03f, 0.08f, 0.17f};
  const auto hides = [&](const Vector3& place) {
    return kMarker.Contains(camera.WorldToViewportPoint(place).XY() - anchor);
  };
  return Crew().Any([&](const Ref<CharacterView>& hero) { return hides(hero->Position() + kHead); }) ||
         ProjectileScrapSet::Variable()->scraps().Any([&](const Ref<ProjectileScrapController>& piece) {
           return piece && ObjectOf(piece) != _target && piece->IsValidAsTarget() && hides(piece->Position() + kMiddle);
         });
}

DESCRIBE(TutorialPositionByTagView) { FIELDS(_searchedTag); }

Ref<SceneObject> TutorialPositionByTagView::GetTarget() {
  if (_searchedTag == "Weight Counter") return ObjectOf(*WeightLimitCounter::Instance);
  if (_searchedTag == "Open Recycler") return ObjectOf(ScrapAbsorber::GetNearestActiveAbsorber({}));
  if (_searchedTag == "Upgrade Conveyor") return ObjectOf(*ModifierObjectProjectileUpgraderController::Instance);
  if (_searchedTag == "Portal") return ObjectOf(FirstOf(*Portal::activePortals));
  if (_searchedTag == "Hologram") return ObjectOf(FirstOf(HologramScanStationSet::GetActiveSet()->items));

  List<Ref<SceneObject>> found;
  if (_searchedTag == "Repair Station")
    for (const auto& station : ChargingStationSet::GetActiveStationSet()->Items()) found.Add(ObjectOf(station));
  else
    found = SceneManager::FindAllByTag(_searchedTag);
  const auto way = [](const Ref<SceneObject>& thing) {
    return VariableGetter::GetActiveGameCharacterSet()->GetNearestCharacterDistanceFrom(thing->Position());
  };
  const auto nearest = std::ranges::min_element(found, {}, way);
  return nearest == found.end() ? nullptr : *nearest;
}

DESCRIBE(TutorialPositionScrapWayView) {}

Ref<SceneObject> TutorialPositionScrapWayView::GetTarget() {
  const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber({});
  const List<Ref<CharacterView>> crew = Crew();
  if (!recycler || crew.IsEmpty()) return ObjectOf(recycler);
  const auto fits = [&](ProjectileScrapController& piece) { return recycler->FitsARecipe(piece.compGrabable()); };
  const auto lies = [&](ProjectileScrapController& piece) { return piece.IsValidAsTarget() && fits(piece); };
  // What has just left the hands is on its way there.
  constexpr float kLongestThrow = 1.2f;
  if (!members::Where(GrabableAbsorber::scrapSetOnHeld()->scraps(), fits).IsEmpty())
    _fedUntil = Time::Now() + kLongestThrow;
  if (Time::Now() < _fedUntil) return ObjectOf(recycler);
  if (_piece && lies(*_piece)) return ObjectOf(_piece);

  // By foot: what lies behind the belts is further away than it looks. Over a piece that lies right before a machine
  // the marker would seem to mean that.
  constexpr float kUnclear = 12;
  const Vector3 cellBehind(0, 0, 3);
  _piece = {};
  float least = std::numeric_limits<float>::infinity();
  for (const auto& piece : members::Where(ProjectileScrapSet::Variable()->scraps(), lies)) {
    const NavMeshPath way = NavMesh::CalculatePath(crew.First()->Position(), piece->Position());
    const bool isClear = !NavMesh::RayCast(piece->Position(), piece->Position() + cellBehind);
    const float effort = way.Length() + (isClear ? 0 : kUnclear);
    if (way.status != NavMeshPathStatus::Complete || effort >= least) continue;
    least = effort;
    _piece = piece;
  }
  return _piece ? ObjectOf(_piece) : ObjectOf(recycler);
}

DESCRIBE(TutorialPositionCannon) { FIELDS(_tag, _direction); }

Ref<SceneObject> TutorialPositionCannon::GetTarget() {
  const bool takesAny = TutorialExtension::GetPlayingTutorial() == "Tutorial_Opening_1";
  for (const Ref<SceneObject>& cannon : SceneManager::FindAllByTag(_tag)) {
    const auto intake = cannon->FindBelow<ItemResourceConsumer>(true);
    if (takesAny || (intake && intake->Direction() == _direction)) return cannon;
  }
  return {};
}

DESCRIBE(TutorialPositionBrokenConveyorView) { FIELDS(_conveyorTag); }

Ref<SceneObject> TutorialPositionBrokenConveyorView::GetTarget() {
  const Ref<SceneObject> belt = FirstOf(SceneManager::FindAllByTag(_conveyorTag));
  if (const auto piece = belt ? belt->FindBelow<PipeAssembler>() : nullptr) piece->ForceBreak();
  return belt;
}

bool TutorialPositionBrokenConveyorView::IsNeeded(const Ref<SceneObject>& belt) const {
  const auto piece = belt->FindBelow<PipeAssembler>();
  return piece && piece->IsWorn() && !piece->IsBeingMended();
}

DESCRIBE(TutorialArrowView) {
  FIELDS(_arrowTransform, _targetArrowMovement);
  REQUIRED(_arrowTransform);
}

void TutorialArrowView::OnWake() {
  Tween::AnchoredPosition(_arrowTransform, _targetArrowMovement, 1).SetLoops(Tween::Endless, Loop::BackAndForth);
}

DESCRIBE(TutorialListingScrap) {}

void TutorialListingScrap::OnEnabled() { StartRoutine(GlobalFunction::WaitAFrame({this, &Self::ListScrap})); }

void TutorialListingScrap::ListScrap() {
  if (_imageContainer.IsEmpty()) _imageContainer = GetObject().FindAllBelow<Image>();
  const List<Ref<ProjectileScrapController>>& scraps = ProjectileScrapSet::Variable()->scraps();
  for (int i = 0; i < _imageContainer.Count(); ++i) {
    const bool isShown = i < scraps.Count() && scraps[i];
    _imageContainer[i]->SetActive(isShown);
    if (isShown) _imageContainer[i]->SetSprite(scraps[i]->ScrapImages()[scraps[i]->ScrapType()]);
  }
}

}  // namespace gearlock
