/*
 * Plays a building's clips by name and remembers the current clip, its follower and the animator's
 * state, so that they can be restored after hiding and told to clients who ask. LoopHere changes
 * only this copy, while the two public play methods also pass the change on where there is a
 * host's relay. The ending view builds on this: it moves the picture to its own camera, plays
 * numbered clips in a chain and hands the picture back.
 */
#include "game/worldmap/buildings/FactionBuildingView.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/worldmap/buildings/FactionBuildingRelay.h"

namespace gearlock {

DESCRIBE(FactionBuildingView) {
  FIELDS(_animator, _animations);
  REQUIRED(_animator);
}
DESCRIBE(FactionEndingView) {
  FIELDS(_targetCamera, _fader, _fadeLightTime);
  REQUIRED(_targetCamera, _fader);
}

// A one-time clip that was cut off by hiding is not played again; the building goes straight to
// the loop that was to follow it.
void FactionBuildingView::OnEnabled() {
  // The animator forgets everything while the map is hidden.
  ChangeState(_currentState);
  LoopHere(_isOneTime ? _following : _playing);
}

// The first clip is only a stand-by until the host answers, and is left out if something was
// already chosen before the start. LoopHere is used so that this default is not sent to anyone.
void FactionBuildingView::OnStart() {
  if (_playing.empty() && !_animations.IsEmpty()) LoopHere(_animations.First().Name);
  if (const auto relay = WorldMapTankBehaviorRPC::OnClient<FactionBuildingRelay>())
    relay->RPC_FactionBuildingAnimation(Position());
}

// An entry whose Anim is unset gives null just like an unknown name, so IsAnimationExist is false
// for both.
Ref<AnimationClip> FactionBuildingView::ClipOf(const std::string& name) const {
  const int index = _animations.FindIndex([&](const FactionBuildingAnimationData& each) { return each.Name == name; });
  return index < 0 ? nullptr : _animations[index].Anim;
}

void FactionBuildingView::ChangeState(int state) {
  _currentState = state;
  _animator->SetInteger("State", state);
}

// The name is taken by value because callers pass _following itself, which is cleared here before
// the clip is looked up. An unknown name changes nothing: after a one-time clip without a
// follower, _playing and _isOneTime stay as they were.
void FactionBuildingView::LoopHere(std::string name) {
  if (!IsAnimationExist(name)) return;
  _playing = name;
  _following.clear();
  _isOneTime = false;
  _animator->LoopClip(ClipOf(name));
}

void FactionBuildingView::PlayAnimationLoop(std::string name) {
  if (!IsAnimationExist(name)) return;
  LoopHere(name);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<FactionBuildingRelay>())
    relay->RPC_SetFactionBuildingAnimationLoop(Position(), name);
}

void FactionBuildingView::PlayAnimationOneTime(std::string name, std::string following, Callback<void()> onComplete) {
  if (!IsAnimationExist(name)) return onComplete();
  _playing = name;
  _following = following;
  _isOneTime = true;
  // The loop starts before onComplete is called, so a callback that starts another clip has the
  // last word. The other way round, the loop would replace that clip.
  _animator->PlayClip(ClipOf(name), {this, [this, following, onComplete] {
                                       LoopHere(following);
                                       onComplete();
                                     }});
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<FactionBuildingRelay>())
    relay->RPC_SetFactionBuildingAnimation(Position(), name, following);
}

// Endings

void FactionEndingView::TranslateMainCameraToCurrent(Callback<void()> onArrived) {
  constexpr float kSeconds = 0.5f;
  _mainCamera = Camera::Main();
  Tween::Position(_targetCamera, _targetCamera->Position(), kSeconds).SetFrom(_mainCamera->Position());
  Tween::OrthographicSize(_targetCamera, _targetCamera->GetOrthographicSize(), kSeconds)
      .SetFrom(_mainCamera->GetOrthographicSize())
      .OnEnd(onArrived);
  _targetCamera->SetActive(true);
  _mainCamera->SetEnabled(false);
}

// Calls itself again as each clip ends. The count starts at 1 and stays below the number of clips,
// which leaves one clip over for idling: with three clips, "Ending1" and "Ending2" play and the
// third call stops. A missing ending calls back at once, so the chain moves on to the next number.
void FactionEndingView::StartPlayEnding() {
  if (++_endingsPlayed < AnimationCount())
    PlayAnimationOneTime("Ending" + std::to_string(_endingsPlayed), {}, {this, &Self::StartPlayEnding});
}

void FactionEndingView::FaderFullScreenToTransparent() {
  _fader->SetActive(true);
  Tween::Alpha(_fader, 0, _fadeLightTime);
}

// _mainCamera is set only by TranslateMainCameraToCurrent, so it is empty when the picture was
// never moved.
void FactionEndingView::RevertToMainCamera() {
  if (_mainCamera) _mainCamera->SetEnabled(true);
  _targetCamera->SetActive(false);
}

}  // namespace gearlock
