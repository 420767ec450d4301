/*
 * Puts portraits, pictures and effects on the cutscene's layer, and moves, scales, colours and
 * animates them. Execute gets the object for a command from BuildVNObject, which hands back the
 * earlier copy of the same source or makes one below the shared container.
 * GetCommandScreenPosition turns the place in a command into a point in the world, for dialogue
 * boxes too. Changes that take time complete their command through a tween or routine, the others
 * at once.
 */
#include "game/story/cutscene/commands/VNObjectCommands.h"

#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/vn/VNCharacter.h"
#include "game/story/cutscene/vn/VNProps.h"

namespace gearlock {

namespace {

using enum CutsceneCommandType;

bool IsEffect(const Ref<SceneObject>& object) { return object && object->FindBelow<ParticleSystem>(); }

void ShowExpression(const Ref<VNCharacter>& character, const CutsceneCommand& command) {
  if (!character) return;
  // Expression data goes before the plain expression when the command has both.
  if (command.vnCharacterExpressionData().IsEmpty())
    character->SetExpression(command.vnCharacterExpression());
  else
    character->SetExpression(command.vnCharacterExpressionData());
}

void SetParameter(Animator& animator, const CutsceneCommand& command) {
  const std::string& name = command.vnCharacterAnimationParamName();
  switch (command.vnCharacterAnimationParamType()) {
    case CutsceneAnimationParamType::paramTrigger:
      return animator.SetTrigger(name);
    case CutsceneAnimationParamType::paramBool:
      return animator.SetBool(name, command.vnCharacterAnimationBool());
    case CutsceneAnimationParamType::paramFloat:
      return animator.SetFloat(name, command.vnCharacterAnimationFloat());
  }
}

}  // namespace

bool VNObjectCommands::Execute(const Command& command, bool isPreview) {
  const CutsceneCommandType kind = command->_commandType;
  if (!List{vnCharSetActive, vnCharPosition, vnCharExpression, vnCharColor, vnCharScale, vnCharAnimate, vnVFX}.Contains(
          kind))
    return false;
  // An effect is left out of a preview: Built stays empty and the command completes at once.
  const bool isLeftOut = isPreview && IsEffect(command->characterObj());
  const Built built = isLeftOut ? Built() : BuildVNObject(command->vnCharacterObj());
  if (!built.object) {
    Complete(command);
  } else if (kind == vnCharPosition || kind == vnVFX) {
    Position(built, command, isPreview);
  } else if (kind == vnCharColor) {
    Recolor(built.object, command, isPreview);
  } else if (kind == vnCharScale) {
    // The command's position serves as the scale here, and its z is ignored.
    const Vector3 scale{command->objPosition().x, command->objPosition().y, 1};
    CompleteAfter(Tween::Scale(built.object, scale, DurationOf(command, isPreview)).SetUnscaled(), command);
  } else if (kind == vnCharAnimate) {
    _player.StartRoutine(PlayVNCharacterAnimation(built.object, command, isPreview));
  } else {
    if (kind == vnCharSetActive) built.object->SetActive(command->isActive());
    if (kind == vnCharExpression) ShowExpression(VNCharacter::Of(built.object), *command);
    Complete(command);
  }
  return true;
}

// The pool is keyed by the source that commands name, so later commands for the same source act on
// the same copy. A source that is neither picture nor scene object gives an empty Built.
VNObjectCommands::Built VNObjectCommands::BuildVNObject(const Ref<Object>& source) {
  if (const Ref<SceneObject> pooled = vnObjectPool.Get(source)) return {pooled, false};
  // Where a new object stands until a command moves it: on a 16:9 screen -0.5 / 1.78 is about
  // -0.28, which puts it at 0.22 of the width and at half the height.
  const Vector3 position = GetCommandScreenPosition({-0.5f, 0.5f, 0}, ScreenAlign::center);
  Ref<SceneObject> object;
  if (const Ref<Sprite> picture = source.As<Sprite>()) {
    object = NewObject("VN-image", Container());
    object->Add<SpriteRenderer>()->SetSprite(picture);
  } else if (const Ref<SceneObject> original = source.As<SceneObject>()) {
    // The copy is active even if the original is not.
    object = Copy(original, {.parent = Container(), .active = true});
  } else {
    return {};
  }
  object->SetPosition(position);
  VNSetupRenderer::MoveToVNLayer(*object);
  // Effects stay out of the pool, so each command that names one makes another copy. They still go
  // with the container.
  if (!IsEffect(object)) vnObjectPool.Set(source, object);
  return {object, true};
}

// Made on first use, and again after Reset has destroyed it.
Ref<SceneObject> VNObjectCommands::Container() {
  if (!vnObjectsContainer) vnObjectsContainer = NewObject("VNObjectContainer", _player.rootTransform);
  return vnObjectsContainer;
}

List<Ref<VNCharacter>> VNObjectCommands::Characters() const {
  return vnObjectsContainer ? vnObjectsContainer->FindAllBelow<VNCharacter>() : List<Ref<VNCharacter>>();
}

Vector3 VNObjectCommands::GetCommandScreenPosition(const Vector3& position, ScreenAlign alignment) const {
  const Camera& camera = *_player.cutsceneCamera;
  // x counts in screen heights, so a distance looks the same on wide and narrow screens. At 16:9
  // an x of 0.4 is 0.225 of the width, which gives 0.225 from the left, 0.775 with right alignment
  // and 0.725 from the centre.
  const float way = position.x / camera.Aspect();
  const float across = alignment == ScreenAlign::left ? way : alignment == ScreenAlign::right ? 1 - way : 0.5f + way;
  const Vector3 point = camera.ViewportToWorldPoint({across, position.y, 0});
  // z comes from the command unchanged, not from the camera.
  return {point.x, point.y, position.z};
}

void VNObjectCommands::Position(const Built& built, const Command& command, bool isPreview) {
  Vector3 scale = built.object->LocalScale();
  // An effect gets one scale for all axes. For the rest only the sign of x changes, negative for
  // facing right. Taking the absolute value first keeps a repeated command from turning the
  // portrait back: -1 becomes 1 and then -1 again.
  if (command->_commandType == vnVFX)
    scale = Vector3::One() * command->vnVFXScale();
  else
    scale.x = std::abs(scale.x) * (command->vnCharacterIsFacingRight() ? -1 : 1);
  built.object->SetLocalScale(scale);

  const Vector3 place = GetCommandScreenPosition(command->objPosition(), command->screenAlign());
  // A new object has no earlier place to come from, so it appears where it belongs instead of
  // sliding in.
  Tween move = Tween::Position(built.object, place, built.isNew ? 0 : DurationOf(command, isPreview));
  CompleteAfter(move.SetEase(ExponentialEase(command->ease())).SetUnscaled(), command);
}

void VNObjectCommands::Recolor(const Ref<SceneObject>& object, const Command& command, bool isPreview) {
  const float seconds = DurationOf(command, isPreview);
  // A character fades through its own method, a picture through its renderer. An object with
  // neither has nothing to colour and completes at once.
  if (const Ref<VNCharacter> character = VNCharacter::Of(object))
    CompleteAfter(character->FadeColor(command->color(), seconds), command);
  else if (const Ref<SpriteRenderer> picture = object->Find<SpriteRenderer>())
    CompleteAfter(Tween::Color(picture, command->color(), seconds).SetUnscaled(), command);
  else
    Complete(command);
}

Routine VNObjectCommands::PlayVNCharacterAnimation(Ref<SceneObject> object, Command command, bool isPreview) {
  // The crew takes the name as a trigger, whatever type of parameter the command gives. A single
  // animator goes by the type.
  if (const auto crew = object->FindBelow<VNPlayerCharacters>())
    crew->SetAnimatorTrigger(command->vnCharacterAnimationParamName());
  else if (const auto animator = object->FindBelow<Animator>(true))
    SetParameter(*animator, *command);
  // The command lasts as long as it says, not as long as the animation plays.
  co_await Seconds(DurationOf(command, isPreview));
  zuEventMonitor::MainMenuTutrialInputSkip(TutorialExtension::GetPlayingTutorial(), false);
  Complete(command);
}

void VNObjectCommands::Reset() {
  // The pooled copies are destroyed with the container. Left in the pool, they would keep
  // BuildVNObject from making new ones properly.
  vnObjectPool.Clear();
  if (vnObjectsContainer) Destroy(vnObjectsContainer);
}

}  // namespace gearlock
