/*
 * Keeps screen elements over objects in the tank, moves the tutorial arrow and fills a row of
 * images with the scrap at hand. The base view holds the target that a subclass's GetTarget
 * returns and, on each late update, turns its world position into anchors. The subclasses differ
 * only in how they look for that target. The arrow and the scrap list work on their own.
 */
#include "game/story/tutorial/TutorialMarkers.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TutorialExtension.h"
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
  // The lookup repeats only while no target is held, so a GetTarget with a side effect does not
  // act again on every frame.
  if (!_target) _target = GetTarget();
  const Ref<Camera> camera = Camera::Main();
  if (!_target || !camera) return;
  const Vector3 point = camera->WorldToViewportPoint(_target->Position());
  Rectangle& own = *Find<Rectangle>();
  // Both are shares of the picture: a target at (0.5, 0.5) with an offset of (0, 0.1) puts both
  // anchors at (0.5, 0.6).
  const Vector2 anchor = point.XY() + _viewportOffset;
  own.SetAnchors(anchor, anchor);
}

DESCRIBE(TutorialPositionByTagView) { FIELDS(_searchedTag); }

Ref<SceneObject> TutorialPositionByTagView::GetTarget() {
  if (_searchedTag == "Weight Counter") return ObjectOf(*WeightLimitCounter::Instance);
  if (_searchedTag == "Open Recycler") return ObjectOf(ScrapAbsorber::GetNearestActiveAbsorber({}));
  if (_searchedTag == "Upgrade Conveyor") return ObjectOf(*ModifierObjectProjectileUpgraderController::Instance);
  if (_searchedTag == "Portal") return ObjectOf(FirstOf(*Portal::activePortals));
  if (_searchedTag == "Hologram") return ObjectOf(FirstOf(HologramScanStationSet::GetActiveSet()->items));
  if (_searchedTag == "Repair Station") return ObjectOf(FirstOf(ChargingStationSet::GetActiveStationSet()->Items()));
  return FirstOf(SceneManager::FindAllByTag(_searchedTag));
}

DESCRIBE(TutorialPositionCannon) { FIELDS(_tag, _direction); }

Ref<SceneObject> TutorialPositionCannon::GetTarget() {
  const bool takesAny = TutorialExtension::GetPlayingTutorial() == "Tutorial_Opening_1";
  for (const Ref<SceneObject>& cannon : SceneManager::FindAllByTag(_tag)) {
    const auto intake = cannon->FindBelow<ItemResourceConsumer>(true);
    // Outside that one tutorial, a cannon with no intake below it is passed over, since its
    // direction can't be told.
    if (takesAny || (intake && intake->Direction() == _direction)) return cannon;
  }
  return {};
}

DESCRIBE(TutorialPositionBrokenConveyorView) { FIELDS(_conveyorTag); }

Ref<SceneObject> TutorialPositionBrokenConveyorView::GetTarget() {
  const Ref<SceneObject> belt = FirstOf(SceneManager::FindAllByTag(_conveyorTag));
  // Breaking is part of the search, so it happens when the view first finds its belt. A belt
  // without an assembler is still pointed at, but stays whole.
  if (const auto piece = belt ? belt->FindBelow<PipeAssembler>() : nullptr) piece->ForceBreak();
  return belt;
}

DESCRIBE(TutorialArrowView) {
  FIELDS(_arrowTransform, _targetArrowMovement);
  REQUIRED(_arrowTransform);
}

void TutorialArrowView::OnWake() {
  Tween::AnchoredPosition(_arrowTransform, _targetArrowMovement, 1).SetLoops(Tween::Endless, Loop::BackAndForth);
}

DESCRIBE(TutorialListingScrap) {}

// Runs anew at each enabling, one frame later; scrap that comes or goes while this stays enabled
// does not change the images.
void TutorialListingScrap::OnEnabled() { StartRoutine(GlobalFunction::WaitAFrame({this, &Self::ListScrap})); }

void TutorialListingScrap::ListScrap() {
  if (_imageContainer.IsEmpty()) _imageContainer = GetObject().FindAllBelow<Image>();
  const List<Ref<ProjectileScrapController>>& scraps = ProjectileScrapSet::Variable()->scraps();
  for (int i = 0; i < _imageContainer.Count(); ++i) {
    // With 3 scraps and 5 images the last 2 images are hidden; with more scraps than images the
    // rest go unshown. An empty entry hides its image and leaves a hole in the row.
    const bool isShown = i < scraps.Count() && scraps[i];
    _imageContainer[i]->SetActive(isShown);
    // The scrap's type is the index of its picture, so ScrapImages needs an entry for each type
    // that can lie here.
    if (isShown) _imageContainer[i]->SetSprite(scraps[i]->ScrapImages()[scraps[i]->ScrapType()]);
  }
}

}  // namespace gearlock
