#include "game/story/cutscene/commands/ActorCommands.h"

#include "engine/animation/AnimationClip.h"
#include "engine/navigation/NavMeshAgent.h"
#include "game/character/control/IActionController.h"
#include "game/stage/GameCharacterManager.h"
#include "game/stage/GameStageManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/dialogue/ConversationBubble.h"

namespace gearlock {

namespace {

void Place(SceneObject& actor, const Vector3& position) {
  const Ref<NavMeshAgent> agent = actor.Find<NavMeshAgent>();
  if (!agent || !agent->Warp(position)) actor.SetPosition(position);
}

}  // namespace

bool ActorCommands::Execute(const Command& command, bool isPreview) {
  using enum CutsceneCommandType;
  switch (command->_commandType) {
    case charTalk:
      Talk(command);
      return true;
    case charMove:
      Move(command, isPreview);
      return true;
    case charAnimate:
      Animate(command, isPreview);
      return true;
    case charAnimateCustom:
      AnimateCustom(command, isPreview);
      return true;
    case charLookAt:
      LookAt(command);
      break;
    case charSetActive:
      if (const Ref<SceneObject> actor = Resolve(command).object) actor->SetActive(command->isActive());
      break;
    case spawnObject:
      if (const Ref<SceneObject> actor = Resolve(command).object) Place(*actor, command->objPosition());
      break;
    case playVFX:
      if (const Ref<SceneObject> stage = GameStageManager::ActiveStageObject(); stage && command->characterObj())
        Copy(command->characterObj(), {.parent = stage, .position = command->objPosition(), .active = true});
      break;
    default:
      return false;
  }
  Complete(command);
  return true;
}

ActorCommands::Actor ActorCommands::Resolve(const Command& command) {
  Actor actor;
  actor.wasThere =
      GameCharacterManager::TryGetCharacter(command->characterObj(), actor.object, command->uniqueObjectID());
  if (actor.object && actor.object->IsActiveInHierarchy()) actor.controller = actor.object->Find<IActionController>();
  if (actor.object && !_directed.Contains(actor.object)) _directed.Add(actor.object);
  return actor;
}

void ActorCommands::Talk(const Command& command) {
  Resolve(command);
  const auto bubble = ConversationBubbleManager::Instance()->ShowCharacterTalk(*command, _player.CompletionOf(command));
  if (!bubble) return Complete(command);
  _bubbles.Add(bubble);
  _player.StartRoutine(Watch(&bubble->GetObject(), command));
}

void ActorCommands::FinishTalk() {
  for (const Ref<ConversationBubble>& bubble : std::exchange(_bubbles, {}))
    if (bubble) bubble->NoteRead();
}

void ActorCommands::Move(const Command& command, bool isPreview) {
  const Actor actor = Resolve(command);
  if (!actor.controller || !actor.wasThere || isPreview) {
    if (actor.object) Place(*actor.object, command->objPosition());
    return Complete(command);
  }
  actor.controller->CommandMoveTo(command->objPosition(), _player.CompletionOf(command), 1);
  if (command->DurationInSeconds() > 0)
    _player.StartRoutine(actor.controller->SetDurationBasedSpeed(command->DurationInSeconds()));
  _player.StartRoutine(Watch(actor.object, command));
}

void ActorCommands::LookAt(const Command& command) {
  const Actor actor = Resolve(command);
  if (!actor.controller) return;
  const Vector3 way = command->objPosition() - actor.object->Position();
  actor.controller->SetRotationLock(false);
  actor.controller->CommandLookAt({way.x, way.z});
  actor.controller->SetRotationLock(command->isRotationLocked());
}

void ActorCommands::Animate(const Command& command, bool isPreview) {
  const Actor actor = Resolve(command);
  const auto action = static_cast<CharacterExternalAction>(command->charAction() - 1);
  if (isPreview || !actor.controller || !actor.controller->HasExternalAction(action)) return Complete(command);
  actor.controller->CommandExternalAction(action, _player.CompletionOf(command));
  _player.StartRoutine(Watch(actor.object, command));
}

void ActorCommands::AnimateCustom(const Command& command, bool isPreview) {
  const Actor actor = Resolve(command);
  if (isPreview || !actor.controller) return Complete(command);
  actor.controller->CommandCustomAnimation(static_cast<CutsceneAnimationType>(command->charAnimType()),
                                           command->customAnimClip().As<AnimationClip>(),
                                           _player.CompletionOf(command));
  _player.StartRoutine(Watch(actor.object, command));
}

Routine ActorCommands::Watch(Ref<SceneObject> actor, Command command) {
  while (!command->IsCompleted() && actor && actor->IsActiveInHierarchy()) co_await NextFrame();
  Complete(command);
}

void ActorCommands::Reset() {
  for (const Ref<ConversationBubble>& bubble : std::exchange(_bubbles, {}))
    if (bubble) Destroy(&bubble->GetObject());
  for (const Ref<SceneObject>& object : std::exchange(_directed, {})) {
    if (!object) continue;
    GameCharacterManager::ReleaseCharacter(*object);
    const Ref<IActionController> actor = object->Find<IActionController>();
    if (!actor) continue;
    actor->InterruptCommand();
    actor->ResetCustomAnimation();
    actor->SetRotationLock(false);
  }
}

}  // namespace gearlock
