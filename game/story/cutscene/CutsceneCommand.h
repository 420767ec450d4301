/*
 * Holds one cutscene step as a kind and a set of general slots, with accessors that give the slots
 * a meaning for each kind. Several accessors read the same slot, so only those that belong to the
 * command's kind give a sensible value. The kind also decides the unit of the duration. Completion
 * is kept beside the slots and is set by whoever runs the step.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

// Declared only, which is why the accessors that cast to these types are defined in the source
// file.
class GameEvent;
class ModifierData;

ENGINE_ENUM(CutsceneCommandType, changeScene, fadeColor, backgroundColor, charTalk, charMove, charLookAt, charAnimate,
            charSetActive, cameraTransform, vnCharSetActive, vnCharPosition, vnCharExpression, vnCharColor, vnDialogue,
            vnCharScale, playSFX, playVFX, spawnObject, charAnimateCustom, vnDialogueClose, playBGM, projectilePicker,
            projectileGainInfo, resetCutscene, mechanicEvent, setModifier, modifierInfo, modifierDraft,
            projectileUpgrade, vnCharAnimate, merchantInteraction, vnCameraPosition, vnCameraShake, vnVFX, raiseEvent,
            showAnamorphic);
// Commands keep the ease as a number in _int1, so reordering these names changes what existing
// numbers mean. The same holds for the three enums below.
ENGINE_ENUM(MoveEase, none, easeIn, easeOut, easeInOut, linear);
ENGINE_ENUM(ScreenAlign, center, left, right);
// The underscore is there because auto is a keyword.
ENGINE_ENUM(DialogTailDirection, auto_, topRight, topLeft, botRight, botLeft);
ENGINE_ENUM(CutsceneAnimationParamType, paramTrigger, paramBool, paramFloat);

/// One step of a cutscene. All kinds share the same slots, which the views below name.
class CutsceneCommand : public Record {
  ENGINE_CLASS(CutsceneCommand, Record)

 public:
  static constexpr Vector3 kDefaultCameraPosition{0, 0, -10};
  static constexpr float kDefaultCameraSize = 5.6f;

  CutsceneCommand() = default;
  // Fills in the slots whose zero would not be a usable start for the kind. The default
  // constructor leaves them at zero.
  explicit CutsceneCommand(CutsceneCommandType type);
  Shared<CutsceneCommand> Clone() const;

  bool IsCompleted() const { return _isCompleted; }
  void Complete() { _isCompleted = true; }
  bool IsParallelWithPrevious() const { return _isParallelWithPrevious; }
  // In milliseconds for all kinds, unlike the duration.
  float GetActivationDelay() const { return _activationDelay; }
  /// For CutsceneManager. The cutscene player executes the kinds itself.
  virtual void Execute() {}

  /// Whether its group waits for the players after it has completed.
  bool BlocksInput() const { return _commandType == CutsceneCommandType::vnDialogue; }
  /// Whether it changes the game beyond the cutscene, so that skipping must neither lose nor repeat it.
  bool HasLastingEffect() const;

  // Shared by many kinds.
  Ref<SceneObject> characterObj() const { return _object1.As<SceneObject>(); }
  // The same slot as characterObj, without the cast to a scene object.
  const Ref<Object>& vnCharacterObj() const { return _object1; }
  const Vector3& objPosition() const { return _vectorThree1; }
  // Shares _int2 with uniqueObjectID, so a command can use only one of them.
  ScreenAlign screenAlign() const { return static_cast<ScreenAlign>(_int2); }
  // _int1 also serves as the action, the animation type, the expression and the parameter type.
  MoveEase ease() const { return static_cast<MoveEase>(_int1); }
  const Color& color() const { return _color1; }
  const std::string& textID() const { return _string1; }
  int uniqueObjectID() const { return _int2; }
  bool isActive() const { return _bool1; }
  /// Whatever the unit of the kind's slot is.
  float DurationInSeconds() const { return CountsSeconds() ? _float1 : _float1 / 1000; }
  // The inverse of DurationInSeconds: 1.5 is stored as 1.5 for charMove and as 1500 for
  // vnDialogue. The kind has to be set first, since changing it later changes how the stored
  // number is read.
  void SetDurationInSeconds(float seconds) { _float1 = CountsSeconds() ? seconds : seconds * 1000; }

  const std::string& targetStageName() const { return _string1; }
  const std::string& audioClip() const { return _string1; }
  // _float2 is also the animation value, the effect's scale and the dialogue time.
  float cameraOrthoSize() const { return _float2; }
  Ref<GameEvent> gameEvent() const;
  Ref<ModifierData> gameModifier() const;

  int charAction() const { return _int1; }  // 0 is none
  int charAnimType() const { return _int1; }
  const Ref<Object>& customAnimClip() const { return _object2; }
  bool isRotationLocked() const { return _bool2; }

  int vnCharacterExpression() const { return _int1; }
  const List<int>& vnCharacterExpressionData() const { return _intArray1; }
  bool vnCharacterIsFacingRight() const { return _bool1; }
  const std::string& vnCharacterAnimationParamName() const { return _string1; }
  CutsceneAnimationParamType vnCharacterAnimationParamType() const { return CutsceneAnimationParamType(_int1); }
  float vnCharacterAnimationFloat() const { return _float2; }
  bool vnCharacterAnimationBool() const { return _bool1; }
  float vnVFXScale() const { return _float2; }

  // Either a text ID or the name itself; CutsceneData::CheckManualCharName tells them apart by
  // looking the text up.
  const std::string& vnDialogueSpeakerName() const { return _string2; }
  DialogTailDirection vnDialogueTailDir() const { return static_cast<DialogTailDirection>(_int3); }
  const Ref<Object>& vnTextFont() const { return _object2; }
  bool vnCharacterSpotlightDisabled() const { return _bool1; }
  bool vnDontClearOnClick() const { return _bool2; }
  float vnDialogueTime() const { return _float2; }  // seconds; 0 waits for the players

  // Not among the described fields, so Clone copies it separately.
  bool _isCompleted = false;
  bool _isParallelWithPrevious = false;
  float _activationDelay = 0;  // milliseconds
  CutsceneCommandType _commandType = CutsceneCommandType::changeScene;
  std::string _string1, _string2;
  // What these point at depends on the kind. Clones share the targets.
  Ref<Object> _object1, _object2;
  Vector3 _vectorThree1;
  float _float1 = 0, _float2 = 0;
  int _int1 = 0, _int2 = 0, _int3 = 0;
  bool _bool1 = false, _bool2 = false;
  Color _color1 = Color::Clear();
  List<int> _intArray1;

 private:
  // The kinds whose _float1 is in seconds; for the others it is in milliseconds. Adding a kind
  // here changes how its existing durations are read.
  bool CountsSeconds() const {
    return _commandType == CutsceneCommandType::vnCharScale || _commandType == CutsceneCommandType::charMove;
  }
};

using CutsceneCommands = List<Shared<CutsceneCommand>>;
bool AreAllCommandsCompleted(const CutsceneCommands& commands);

}  // namespace gearlock
