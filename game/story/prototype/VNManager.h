#pragma once
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class CharacterView;
class Cinemanager;

ENGINE_ENUM(VNSide, left, right);
ENGINE_ENUM(DialogueActionType, face, move);
ENGINE_ENUM(DialogueActionEvent, onStart, onComplete);

struct DialogueAction {
  int actorID = 0;  // the hero's place among the active characters
  Vector2 vector;   // on the floor: where to look, or where to go
  DialogueActionType type = DialogueActionType::face;
  DialogueActionEvent actionEvent = DialogueActionEvent::onStart;
  bool isBlockingDialogueProgress = false;
  ENGINE_STRUCT(DialogueAction, actorID, vector, type, actionEvent, isBlockingDialogueProgress)
};

struct Dialogue {
  std::string text;  // a text id
  std::string characterName;
  VNSide side = VNSide::left;
  Ref<Sprite> sprite;
  List<DialogueAction> actions;
  ENGINE_STRUCT(Dialogue, text, characterName, side, sprite, actions)
};

class VNData : public DataAsset {
  ENGINE_CLASS(VNData, DataAsset)

 public:
  List<Dialogue> dialogues;
};

/// The prototype's scenes on two side panels, a line at each click, and its fader.
class VNManager : public Component {
  ENGINE_CLASS(VNManager, Component)

 public:
  static inline GameLocal<Ref<VNManager>> instance;

  /// Ignored while a scene runs.
  void Show(Ref<VNData> scene);
  bool IsRunning() const { return isRunning; }
  Tween Fade(bool fadeIn, float duration);

 private:
  void OnWake() override { instance = this; }

  Routine VNCorout(Ref<VNData> scene);
  Routine PlayLine(Dialogue line);
  Tween Slide(int side, bool isSpeaking);
  void DoDialogueActions(const Dialogue& line, DialogueActionEvent when);
  Routine DialogueActionMove(DialogueAction action, Ref<CharacterView> hero);

  float tweenSpeed = 0.5f;  // seconds of a slide or a blend
  float cameraOffset = 4;
  Ref<Cinemanager> cinemanager;
  // Left, then right.
  List<Ref<Image>> vnImages;
  List<Ref<Label>> vnNameplates, vnContents;
  List<Ref<Rectangle>> vnPanels;
  List<float> panelAnchorMultiplier{1, -1};  // the sign of a panel's x while its side speaks
  Ref<Image> fadeOverlay;

  bool isRunning = false;
  int _blockingActions = 0;
  Map<int, float> _panelReach;  // noted once, so that a slide cut short doesn't shorten the next
};

}  // namespace gearlock
