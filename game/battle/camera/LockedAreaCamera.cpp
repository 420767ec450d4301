/*
 * Runs an arena from its trigger to its release. Entering the trigger leads through Welcome to
 * ActivateArena, which starts ArenaSetup as the one set-up routine. That routine moves the view,
 * brings in the heroes owned here, waits for the camera, measures the bounds and only then gives
 * each hero's movement a limit. DeactivateArena stops the routine, returns the view and removes
 * the limits. A battle with a camera manager must exist throughout.
 */
#include "game/battle/camera/LockedAreaCamera.h"

#include "engine/input/Input.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/battle/camera/CameraManager.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/character/control/CharacterActionController.h"
#include "game/core/events/GameEvent.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/rooms/PortalManager.h"

namespace gearlock {

DESCRIBE(LockedAreaCamera) {
  FIELDS(cameraPosition, cameraOrthographicSize, activateOnStageEnter, disableTransition);
  OPERATIONS(DeactivateArena);
}

namespace {

constexpr float CAMERA_PROJECTION_Y = 24.5f, CAMERA_PROJECTION_X_OFFSET = 5;
constexpr float CAMERA_BOUNDS_X_PADDING = 1, CAMERA_BOUNDS_Y_TOP_PADDING = 5;

CameraManager& Cameras() { return *GameplayManager::Instance()->cameraManager; }
float HalfViewWidth() { return Camera::Main()->orthographicSize * Camera::Main()->Aspect(); }

}  // namespace

void LockedAreaCamera::OnTriggerEntered(Collider& other) {
  if (const auto hero = other.Find<CharacterView>(); hero && !isActivated) StartRoutine(Welcome(hero));
}

/// During a change of rooms, another peer's hero still stands where they stood in the last one; and the change ends by
/// giving the view to the following camera, for which a set-up would wait in vain.
Routine LockedAreaCamera::Welcome(Ref<CharacterView> hero) {
  if (const Ref<PortalManager> portals = PortalManager::Current(); portals && portals->IsInTransition()) {
    while (portals->IsInTransition()) co_await NextFrame();
    // Things may have changed during the wait: the arena may have been started by someone else, or
    // the hero may have vanished or left the trigger.
    if (isActivated || !hero || !Find<Collider>()->Inside().Contains(hero->CharCollider())) co_return;
  }
  ActivateArena(hero);
}

void LockedAreaCamera::OnUpdate() {
  if (Application::Current().isDebugBuild && Input::Current().GetKeyDown(KeyCode::Alpha7)) DeactivateArena(true);
}

void LockedAreaCamera::ActivateArena(Ref<CharacterView> triggerer) {
  // A set-up still under way is stopped first, so that two never move the heroes at once.
  _setup.Stop();
  _setup = StartRoutine(ArenaSetup(triggerer));
}

Routine LockedAreaCamera::ArenaSetup(Ref<CharacterView> triggerer) {
  // Set before the first wait, so that a second hero entering the trigger does not start the
  // set-up again.
  isActivated = true;
  EnemyBehaviourManager::DeactivateAllEnemiesAggro();
  RaiseIfSet(Cameras().eventCameraLockAreaTransitionStart);
  Cameras().SwitchToStationary(cameraPosition,
                               cameraOrthographicSize > 0 ? std::optional(cameraOrthographicSize) : std::nullopt);

  const List<Ref<CharacterView>> crew = Crew();
  // Remembered now, because the triggerer may vanish during the waits below and the others must
  // still be walked in.
  const bool walksIn = static_cast<bool>(triggerer);
  for (const Ref<CharacterView>& hero : crew)
    if (disableTransition && hero->IsOwnedHere() && !IsInView(*hero)) WarpIn(*hero);
  // One hero after another, each awaited to the end. The list was copied before the waits, hence
  // the test for heroes who have gone.
  for (const Ref<CharacterView>& hero : crew)
    if (walksIn && hero && hero != triggerer && hero->IsOwnedHere()) co_await WalkIn(hero);
  while (Distance(Camera::Main()->Position(), cameraPosition) > 0.5f) co_await NextFrame();

  // The bounds come from the main camera's own place, so they are right only once it has arrived.
  MeasureBounds();
  onActivate();
  EnemyBehaviourManager::ActivateAllEnemiesAggro();
  RaiseIfSet(Cameras().eventCameraLockAreaTransitionEnd);
  for (const Ref<CharacterView>& hero : Crew()) LimitPlayerMovement(hero);
}

bool LockedAreaCamera::IsInView(const CharacterView& hero) const {
  const Vector3 apart = hero.Position() - Position();
  // Measured from this object and not from the camera. With an orthographic size of 9 and an
  // aspect of 16:9 the half width is 16, so a hero counts as in view up to 13.5 sideways and 12.25
  // in depth.
  return std::abs(apart.x) <= HalfViewWidth() - CAMERA_PROJECTION_X_OFFSET / 2 &&
         std::abs(apart.z) <= CAMERA_PROJECTION_Y / 2;
}

/// A hero who finds no way is warped.
Routine LockedAreaCamera::WalkIn(Ref<CharacterView> hero) {
  const Ref<CharacterActionController> legs = hero->CharacterActionController_;
  if (hero->IsDead()) hero->Health().Revive(true);
  if (!IsInView(*hero)) legs->CommandMoveTo(Position(), {}, 1);
  // Waits one frame before asking, so that the command to move can take effect.
  do co_await NextFrame();
  while (hero && !IsInView(*hero) && legs->IsAutoMoving());
  if (!hero) co_return;
  legs->InterruptCommand();
  if (!IsInView(*hero)) WarpIn(*hero);
}

void LockedAreaCamera::WarpIn(CharacterView& hero) const {
  // A random offset of up to 2 spreads the heroes. The point is then moved to walkable ground
  // within 10; if there is none, the hero stays put.
  const Vector3 offset = Random::Current().InUnitSphere() * 2;
  if (const NavMeshHit ground = NavMesh::SamplePosition(Position() + Vector3(offset.x, 0, offset.z), 10))
    hero.Warp(ground.position);
}

void LockedAreaCamera::MeasureBounds() {
  const Camera& camera = *Camera::Main();
  const Vector3 view = camera.GetObject().Forward();
  arenaCenter = Physics::RayCast(camera.Position(), view, 100, LayerMask::Of({"Ground"})).point;
  // A tilted view covers more floor than its own height. With a size of 10 and view.y of -0.5,
  // half the depth is 20, which gives bounds of 15 at the far side and -20 at the near one.
  const float halfDepth = camera.orthographicSize / -view.y;
  arenaBoundX = HalfViewWidth() - CAMERA_BOUNDS_X_PADDING;
  arenaBoundYUpper = halfDepth - CAMERA_BOUNDS_Y_TOP_PADDING;
  arenaBoundYLower = -halfDepth;
}

void LockedAreaCamera::LimitPlayerMovement(Ref<CharacterView> character) {
  character->Movement().movementLimitCorrection = {
      this, [this, character] { return std::optional(CorrectionAt(character->Position())); }};
}

Vector2 LockedAreaCamera::CorrectionAt(const Vector3& position) const {
  const Vector3 apart = position - arenaCenter;
  // Gives only the side on which the hero is out, as -1, 0 or 1 for each axis; the second value
  // stands for z. With a bound of 15, an x of 16 gives 1 and an x of 14 gives 0.
  return {std::abs(apart.x) > arenaBoundX ? Sign(apart.x) : 0,
          apart.z < arenaBoundYLower || apart.z > arenaBoundYUpper ? Sign(apart.z) : 0};
}

void LockedAreaCamera::DeactivateArena(bool isActivatable) {
  if (!isActivated) return;
  _setup.Stop();
  // Otherwise the flag stays set and the trigger ignores heroes, though a direct call of
  // ActivateArena still works.
  if (isActivatable) isActivated = false;
  Cameras().SwitchToFollow();
  for (const Ref<CharacterView>& hero : Crew()) hero->Movement().movementLimitCorrection = {};
}

}  // namespace gearlock
