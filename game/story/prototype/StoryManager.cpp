/*
 * Plays a list of story actions in sequence. Execute raises isActionRunning, calls an action and
 * waits until the flag drops. The operation called sets actionType, which decides who drops it:
 * for vn and bubble OnUpdate polls the manager concerned, while other actions end through
 * StopCurrentAction or at the end of FadeThrough.
 */
#include "game/story/prototype/StoryManager.h"

#include "game/character/control/IActionController.h"
#include "game/story/prototype/Cinemanager.h"
#include "game/story/prototype/ConversationManager.h"
#include "game/story/prototype/VNManager.h"

namespace gearlock {

DESCRIBE(StoryManager) {
  FIELDS(actions, _advanceButton);
  OPERATIONS(PlayConversation, RunVN, MoveMorvOut, Transition, ChangeScene, FreeRoam, StopCurrentAction);
}

void StoryManager::OnStart() {
  ConversationActorsList::ToggleAllActorsInput(false);
  StartRoutine(Execute());
}

Routine StoryManager::Execute() {
  co_await Seconds(1);
  for (int i = 0; i < actions.Count(); ++i) {
    LogInfo(FormatPattern("Story action {0}", i));
    // Takes back the input that an earlier FreeRoam may have handed out.
    ConversationActorsList::ToggleAllActorsInput(false);
    // Must come before the call, because an action can end within it, as MoveMorvOut does without
    // its actor. Raised afterwards, the flag would stay up and halt the story.
    isActionRunning = true;
    actions[i]();
    co_await While([this] { return isActionRunning; });
  }
}

void StoryManager::OnUpdate() {
  if (!isActionRunning) return;
  if (actionType == StoryActionType::vn) isActionRunning = VNManager::instance->IsRunning();
  if (actionType == StoryActionType::bubble) isActionRunning = ConversationManager::instance()->IsRunning();
}

void StoryManager::PlayConversation(Ref<ConversationData> data) {
  actionType = StoryActionType::bubble;
  ConversationManager::instance()->StartConversation(data, {_advanceButton}, {});
}

void StoryManager::RunVN(Ref<VNData> data) {
  actionType = StoryActionType::vn;
  VNManager::instance->Show(data);
}

void StoryManager::MoveMorvOut() {
  constexpr Vector3 kWayOut{6.5f, 0, 0};
  actionType = StoryActionType::other;
  const Ref<IConversationActor> actor = ConversationActorsList::GetCharacter("Morv");
  if (!actor) return StopCurrentAction();
  const Ref<SceneObject> morv = actor->GetTransform();
  morv->Find<IActionController>()->CommandMoveTo(morv->Position() + kWayOut, {this, &Self::StopCurrentAction}, 1);
}

void StoryManager::Transition(float duration) { StartRoutine(FadeThrough(duration, "")); }
void StoryManager::ChangeScene(std::string sceneName) { StartRoutine(FadeThrough(4, std::move(sceneName))); }

Routine StoryManager::FadeThrough(float duration, std::string sceneName) {
  actionType = StoryActionType::other;
  // A duration of 4 gives 1 second out, 2 dark and 1 in. A duration of 1 gives half a second each
  // way and no dark pause.
  const float fade = std::min(duration / 2, 1.0f);
  co_await VNManager::instance->Fade(false, fade);
  if (duration > 2) co_await Seconds(duration - 2);
  // Loads while the overlay covers the picture.
  if (!sceneName.empty()) SceneManager::Load(sceneName);
  co_await VNManager::instance->Fade(true, fade);
  isActionRunning = false;
}

// Nothing here ends the action; completing the lumber quest in QuestManager does, for one.
void StoryManager::FreeRoam() {
  actionType = StoryActionType::other;
  Cinemanager::instance->SwitchCam(VirtualCam::exploration);
  ConversationActorsList::ToggleAllActorsInput(true);
}

}  // namespace gearlock
