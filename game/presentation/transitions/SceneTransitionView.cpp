/*
 * Takes requests for a scene and runs them one at a time for each view. TransitionTo numbers the
 * request, Begin activates the view and starts the virtual Transition, and derived views put their
 * cover around ChangeScene. Each Transition has to call trip.onComplete at its end, because only
 * the callback that Begin wraps there clears the running state and starts a waiting trip. Two
 * counters shared by all views let ChangeScene drop a trip that a later one has overtaken.
 */
#include "game/presentation/transitions/SceneTransitionView.h"

#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/ui/BaseController.h"
#include "game/core/util/GlobalFunction.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(SceneTransitionView) {
  FIELDS(_transitionBeginEvent, _transitionEndEvent, IgnoreGarbageCollectionOnLoad);
  OPERATIONS(GCCollected, SetTransitionIsFalse);
}

Ref<Component> SceneTransitionView::instance() { return GlobalFunction::GetGlobalGameobject(); }

void SceneTransitionView::OnWake() {
  // A view that content leaves inactive wakes only when its first transition activates it.
  if (!isOnTransition) Deactivate();
}

// The number given out last, and the number of the trip that last got past the check in
// ChangeScene.
static GameLocal<int> tripsAsked, latestUnderWay;

void SceneTransitionView::TransitionTo(Shared<SceneRegistry> registry, const std::string& sceneName,
                                       Callback<void()> onComplete, Callback<void()> onLoading) {
  // The host doesn't wait for a guest whose device takes long.
  if (isOnTransition && (!Role::IsClient() || sceneName == _lastAsked)) return;
  _lastAsked = sceneName;
  const Trip trip{registry, sceneName, onComplete, onLoading, ++*tripsAsked};
  // A trip that waits already is replaced, so a guest skips the stops in between.
  if (isOnTransition)
    _next = {this, [=, this] { Begin(trip); }};
  else
    Begin(trip);
}

void SceneTransitionView::Begin(Trip trip) {
  PreAnimate();
  // Set before Activate, since a view that wakes for the first time there would deactivate itself
  // in OnWake.
  isOnTransition = true;
  Activate();
  trip.onComplete = {this, [this, onComplete = trip.onComplete] {
                       // Before the caller's callback, so that it may begin the next transition.
                       isOnTransition = false;
                       Deactivate();
                       onComplete();
                       // Emptied before it is called, so that the trip runs once and a new one can
                       // be stored. When the connection is gone, it is dropped.
                       if (const Callback<void()> next = std::exchange(_next, {}); Role::IsConnected()) next();
                     }};
  StartRoutine(Transition(trip));
}

void SceneTransitionView::TransitionTo(Shared<SceneRegistry> registry, int buildIndex, Callback<void()> onComplete,
                                       Callback<void()> onLoading) {
  TransitionTo(registry, SceneManager::NameOf(buildIndex), onComplete, onLoading);
}

void SceneTransitionView::TransitionByModel(Shared<SceneRegistry> registry, Callback<void()> onComplete,
                                            Callback<void()> onLoading) {
  TransitionTo(registry, _model->GetSceneTarget(), onComplete, onLoading);
}

// The plain version has no cover and loads the scene directly, without the check for later trips.
Routine SceneTransitionView::Transition(Trip trip) {
  SceneLoad load = SceneManager::LoadAsync(trip.sceneName);
  Attempt(trip.onLoading);
  co_await load;
  Attempt(trip.onComplete);
  PostAnimate();
}

void SceneTransitionView::PostAnimate() {
  if (_model) Attempt([this] { _model->ClearSceneTarget(); });
}

// If trip 3 has got under way while trip 2 was still covering the screen, 2 < 3 holds and trip 2
// changes nothing.
bool SceneTransitionView::Trip::IsOvertaken() const { return number < *latestUnderWay; }

Routine SceneTransitionView::ChangeScene(Trip trip) {
  if (!trip.LeadsSomewhere()) {
    LogError("There is no scene \"" + trip.sceneName + "\"");
    co_return;
  }
  if (trip.IsOvertaken()) co_return;
  latestUnderWay = trip.number;
  // Comes before onLoading, whose callers count on the old scene being gone.
  if (!IgnoreGarbageCollectionOnLoad) co_await ClearScene();
  Attempt(trip.onLoading);
  Announce(_transitionBeginEvent);
  // A scene whose controller stands in the registry is just switched on; others are loaded by
  // name.
  if (Ref<BaseControllerScenebound> controller = trip.registry->Find(trip.sceneName))
    controller->SetActive(true);
  else
    co_await SceneManager::LoadAsync(trip.sceneName);
}

Routine SceneTransitionView::ClearScene() {
  constexpr char kEmptyScene[] = "EmptyScene";
  // Set before the load starts, so that a report through GCCollected can't be overwritten. Without
  // an empty scene it is false, and the wait below ends at once.
  _waitClearScene = SceneManager::Exists(kEmptyScene);
  const SceneLoad load = SceneManager::LoadAsync(kEmptyScene);
  // Somebody else's load may replace it before its collector has reported.
  co_await While([=, this] { return _waitClearScene && (!load.IsDone() || SceneManager::IsLoaded(kEmptyScene)); });
}

bool SceneTransitionView::ConfirmToContinue() {
  return MenuInput::TakePress(InputButtons::UISubmit);  // at home nobody holds a controller yet
}

void SceneTransitionView::Announce(const Ref<GameEvent>& event) {
  if (event) Attempt([&] { event->Raise(); });
}

void SceneTransitionView::Attempt(const Callback<void()>& call) { ComponentHooks::Guard(*this, "a transition", call); }

}  // namespace gearlock
