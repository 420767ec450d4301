#pragma once
#include "game/story/cutscene/CutsceneCommand.h"

namespace engine {
class Animator;
class Font;
class Image;
class WorldLabel;
}  // namespace engine

namespace gearlock {

/// The bubble of one line in a cutscene. Its top stays one unit above its object, and it grows downwards.
class DialogueBox : public Component {
  ENGINE_CLASS(DialogueBox, Component)

 public:
  void SetDialogueText(const std::string& text);
  /// An empty name hides the name's plate and the tail: nobody speaks.
  void SetCharNameText(const std::string& name);
  /// None changes nothing.
  void SetDialogueFont(const Ref<Font>& font);
  /// While there is one, the tail chooses its side anew in every frame.
  void SetCurrentTailTarget(Ref<SceneObject> target) { currentTailTarget = target; }
  void AdjustDialogueBoxHeight(DialogTailDirection direction);
  void AdjustDialogueBoxTail(DialogTailDirection direction);
  void TogglePromptDisplay(bool isShown) { inputPromptNew->SetActive(isShown && !isTimed); }

  bool clearOnClick = true;  // shrinks away at the end of its group
  bool isTimed = false;

 private:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  float TextHeight() const;

  Ref<WorldLabel> charNameText, dialogueText;
  Ref<SceneObject> _namePlate;  // optional
  Ref<Image> frameRenderer;     // optional
  Ref<SceneObject> inputPromptNew;
  Ref<Animator> dialogueBubbleAnimator;  // draws the bubble from half its width and height, "SizeX" and "SizeY"
  Ref<SceneObject> dialogueBubbleBody, dialogueBubbleTail;
  Ref<SceneObject> currentTailTarget;
};

}  // namespace gearlock
