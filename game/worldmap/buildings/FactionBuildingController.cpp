/*
 * Runs the faction buildings of the world map, including those that stand for an item, a tank or
 * an ending. The base class hands states and animations to a view that may be absent, and its
 * mission calls act only while _missionBuilding is set. Item and tank buildings remember what they
 * show in _visualUsed. On a client they ask for it through a relay at start, passing their
 * position, and a host sends item changes and flights the same way. An ending moves the camera to
 * its view and raises the final trigger after a delay.
 */
#include "game/worldmap/buildings/FactionBuildingController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/GlobalFunction.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/definitions/TankVariable.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiator.h"
#include "game/worldmap/buildings/FactionBuildingRelay.h"
#include "game/worldmap/buildings/FactionBuildingView.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

DESCRIBE(FactionBuildingController) {
  FIELDS(_view);
  OPERATIONS(ChangeState, MissionChangeState, MissionChangeToDestroyed, MissionChangeChangeToPrebuild,
             MissionChangeChangeToIdle, WaitMissionComplete);
}
DESCRIBE(FactionBuildingAsItemController) {
  FIELDS(_visualUsed, _atlasPicker, _jumpCurve, _scaleCurve);
  REQUIRED(_atlasPicker);
}
DESCRIBE(FactionBuildingAsTankController) {
  FIELDS(_defaultTankId, _tankContainer, _isFacingRight, _resetVisualOnEnable);
  REQUIRED(_tankContainer);
}
DESCRIBE(FactionEndingController) {
  // The base class can do without a view, but StartEnding uses it unchecked.
  REQUIRED(_view);
  OPERATIONS(StartEnding);
}

void FactionBuildingController::OnDisabled() {
  // Entries whose controller is already gone are dropped along with this one.
  ActiveBuildingControllers->RemoveWhere(
      [this](const Ref<FactionBuildingController>& each) { return !each || each == this; });
}

bool FactionBuildingController::IsAnimationValid(const std::string& name) const {
  return _view && _view->IsAnimationExist(name);
}

void FactionBuildingController::SetBuildingAnimation(const std::string& loop, const std::string& oneTime,
                                                     Callback<void()> onComplete) {
  // The view takes over onComplete only when there is a one-time animation to play. Otherwise
  // nothing needs waiting for and it is called at once, even without a view, so the caller's
  // sequence goes on.
  if (_view && !oneTime.empty()) return _view->PlayAnimationOneTime(oneTime, loop, onComplete);
  if (_view) _view->PlayAnimationLoop(loop);
  onComplete();
}

void FactionBuildingController::SetAsMissionBuilding(EFactionBuildingState state) {
  // Set this way, the building also obeys MissionChangeState and WaitMissionComplete, which ignore
  // a building without the flag.
  _missionBuilding = true;
  ChangeState(static_cast<int>(state));
}

void FactionBuildingController::ChangeState(int state) {
  if (_view) _view->ChangeState(state);
}

void FactionBuildingController::MissionChangeState(int state) {
  if (_missionBuilding) ChangeState(state);
}

void FactionBuildingController::WaitMissionComplete(float seconds) {
  if (_missionBuilding)
    StartRoutine(
        GlobalFunction::WaitASecond([] { WorldMapExtension::GetEndAnimationFinishTrigger()->Raise(); }, seconds));
}

// Items

Ref<FactionBuildingAsItemController> FactionBuildingAsItemController::NewFlyingItem(const std::string& itemName,
                                                                                    Vector3 position,
                                                                                    Ref<SceneObject> parent) {
  const Ref<SceneObject> original = WorldmapAssetManager::PreloadedPassItemPrefab();
  if (!original) return {};
  // The copy stays inactive until its instantiator is gone, so that component gets no chance to
  // run.
  const Ref<SceneObject> object = Copy(original, {.parent = parent, .position = position, .active = false});
  // Clients make their own, and must not get a second one among the decorations.
  DestroyNow(Ref<Component>(object->Find<BatchedPrefabNetworkInstantiator>()));
  object->SetActive(true);
  const auto item = object->Find<FactionBuildingAsItemController>();
  // Sets the picture without going through the relay, so no message is sent for it.
  item->SetItemVisualFromRPC(itemName);
  return item;
}

void FactionBuildingAsItemController::OnStart() {
  _atlasPicker->ChangeSprite(_visualUsed);
  // A client asks only while it has no name. One that was configured or has already arrived is
  // kept.
  if (const auto relay = WorldMapTankBehaviorRPC::OnClient<FactionBuildingRelay>(); relay && _visualUsed.empty())
    relay->RPC_GetMissionBuilding(Position());
}

void FactionBuildingAsItemController::SetItemVisual(std::string name) {
  // The change is made here first and then sent, if this is the host. The method called here sends
  // nothing itself, so a client can use it for a received name without echoing it.
  SetItemVisualFromRPC(name);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<FactionBuildingRelay>())
    relay->RPC_SetMissionBuilding(Position(), name);
}

void FactionBuildingAsItemController::SetItemVisualFromRPC(std::string name) {
  _visualUsed = std::move(name);
  _atlasPicker->ChangeSprite(_visualUsed);
}

void FactionBuildingAsItemController::PassItem(Vector3 start, Vector3 target, float duration,
                                               Callback<void()> onLanded) {
  // The flight below runs here in any case. The callback is not part of the message, so only the
  // local flight calls onLanded.
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<FactionBuildingRelay>())
    relay->RPC_SetMissionBuildingPassItem(Position(), start, target, duration);
  Fly(start, target, duration, onLanded);
}

// The parameters are taken by value because the routine outlives the call: references to the
// caller's temporaries would dangle after the first NextFrame.
Routine FactionBuildingAsItemController::Flight(Vector3 start, Vector3 target, float duration,
                                                Callback<void()> onLanded) {
  const auto show = [&](float share) {
    // A straight path plus a lift: halfway from x 0 to x 10, with a curve value of 2, the item is
    // at x 5 and raised by 2.
    SetPosition(Lerp(start, target, share) + Vector3::Up() * _jumpCurve.Evaluate(share));
    GetObject().SetLocalScale({_scaleCurve.Evaluate(share), _scaleCurve.Evaluate(share), 1});
  };
  // A duration of 0 skips the loop, and with it the division, and the item lands at once.
  for (float time = 0; time < duration; time += Time::Delta()) {
    show(time / duration);
    co_await NextFrame();
  }
  // Frame times seldom add up to the exact duration, so the end position is shown explicitly.
  show(1);
  // Called before the item is destroyed, so the callback can still use it.
  onLanded();
  Destroy(&GetObject());
}

// Tanks

void FactionBuildingAsTankController::OnStart() {
  // The default fills in only while no tank is set, so it does not replace one given earlier.
  if (_resetVisualOnEnable && _visualUsed.empty()) SetTankVisual(_defaultTankId);
  // Unlike an item, a tank building asks even when it has a name, which may be just the default
  // from the line above.
  if (const auto relay = WorldMapTankBehaviorRPC::OnClient<FactionBuildingRelay>())
    relay->RPC_GetTankBuilding(Position());
}

void FactionBuildingAsTankController::SetTankVisual(std::string tankName) {
  // Stores the new name and compares the old one in a single step. Setting the same tank again
  // keeps the existing model.
  if (std::exchange(_visualUsed, tankName) == tankName) return;
  DestroyChildren(_tankContainer);
  const Ref<TankVariable> tank = TankVariable::Get(tankName);
  // A name without a TankVariable is tried as a prefab under "Tanks/". If there is none, the
  // container stays empty. A scale of -1 on x mirrors a tank that should face left.
  if (const Ref<SceneObject> original = tank ? tank->LoadPrefab() : AssetStore::Load<SceneObject>("Tanks/" + tankName))
    Copy(original, {.parent = _tankContainer})->SetLocalScale({_isFacingRight ? 1.0f : -1.0f, 1, 1});
}

// Endings

void FactionEndingController::StartEnding(float seconds) {
  const Ref<FactionEndingView> view = _view.As<FactionEndingView>();
  view->TranslateMainCameraToCurrent({view.Get(), &FactionEndingView::StartPlayEnding});
  // The wait starts right after the camera move is requested, not when it ends, so the seconds
  // have to cover the move as well as the ending.
  StartRoutine(GlobalFunction::WaitASecond(
      [view] {
        view->FaderFullScreenToTransparent();
        view->RevertToMainCamera();
        WorldMapExtension::GetFinalEndingTrigger()->Raise();
      },
      seconds));
}

}  // namespace gearlock
