#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ConversationData;
class VNData;

ENGINE_ENUM(StoryActionType, bubble, vn, other);

/// The prototype's story: runs its actions one after another. Each of them calls one of these operations.
class StoryManager : public Component {
  ENGINE_CLASS(StoryManager, Component)

 public:
  void PlayConversation(Ref<ConversationData> data);
  void RunVN(Ref<VNData> data);
  /// The actor "Morv" walks off to the right.
  void MoveMorvOut();
  void Transition(float duration);
  void ChangeScene(std::string sceneName);
  /// Lasts until StopCurrentAction.
  void FreeRoam();
  void StopCurrentAction() { isActionRunning = false; }

 private:
  void OnStart() override;
  void OnUpdate() override;

  Routine Execute();
  Routine FadeThrough(float duration, std::string sceneName);

  List<WiredEvent<>> actions;
  std::string _advanceButton = "Attack2";

  bool isActionRunning = false;
  StoryActionType actionType = StoryActionType::other;
};

}  // namespace gearlock
