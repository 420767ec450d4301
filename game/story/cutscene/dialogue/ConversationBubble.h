#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class CutsceneCommand;

/// What somebody on the stage says. It follows the speaker, stays on the screen, and points at them.
class ConversationBubble : public Component {
  ENGINE_CLASS(ConversationBubble, Component)

 public:
  /// Without a speaker the offset is the place in the world.
  void InitBubble(Ref<SceneObject> speaker, Vector3 worldOffset, const std::string& name, const std::string& text,
                  Callback<void()> onRead);
  /// Fits its height to the text.
  void Show();
  void UpdateBubblePosition();
  void NoteRead() { onComplete(); }
  Vector3 GetCenterWorldPosition() const { return target ? target->Position() + offset : offset; }
  Vector3 GetEndTailWorldPosition() const { return target ? target->Position() : offset; }

 private:
  void OnLateUpdate() override { UpdateBubblePosition(); }

  Ref<Image> uiTail;  // drawn upwards, towards the speaker
  Ref<Label> uiCharName, uiConvBody;
  Vector2 bubbleMarginFromScreenEdge{20, 15};

  Ref<SceneObject> target;
  Vector3 offset;
  Callback<void()> onComplete;
};

/// The canvas of all bubbles. The newest one counts.
class ConversationBubbleManager : public Component {
  ENGINE_CLASS(ConversationBubbleManager, Component)

 public:
  /// Made on first use.
  static Ref<ConversationBubbleManager> Instance();

  /// The bubble goes when it has been read. None, and no completion, when the speaker can't be found.
  Ref<ConversationBubble> ShowCharacterTalk(const CutsceneCommand& command, Callback<void()> onComplete);
  /// One for each speaker, until it is removed.
  void ShowBubble(Ref<SceneObject> target, Vector3 offset, const std::string& name, const std::string& text);
  void RemoveBubble(Ref<SceneObject> target);

 private:
  void OnStart() override;
  Ref<ConversationBubble> NewBubble();

  static inline GameLocal<Ref<ConversationBubbleManager>> _instance;

  Ref<ConversationBubble> bubblePrefab;
  Vector3 _talkOffset;  // from a speaker's feet, in the world
  Map<Ref<SceneObject>, Ref<ConversationBubble>> bubbles;
};

}  // namespace gearlock
