#pragma once
#include "game/story/cutscene/commands/CommandFamily.h"

namespace gearlock {

class ConversationBubble;
class IActionController;

/// Directs the figures on the active stage.
class ActorCommands : public CommandFamily {
 public:
  using CommandFamily::CommandFamily;

  bool Execute(const Command& command, bool isPreview) override;
  void FinishTalk();
  /// Takes the bubbles away, and ends all that actors have been told to do.
  void Reset();

 private:
  struct Actor {
    Ref<SceneObject> object;
    Ref<IActionController> controller;  // none for one that can't be directed now
    bool wasThere = false;
  };

  Actor Resolve(const Command& command);
  void Talk(const Command& command);
  void Move(const Command& command, bool isPreview);
  void LookAt(const Command& command);
  void Animate(const Command& command, bool isPreview);
  void AnimateCustom(const Command& command, bool isPreview);
  /// Completes the command if its actor is gone or hidden first, which would leave it open.
  Routine Watch(Ref<SceneObject> actor, Command command);

  List<Ref<SceneObject>> _directed;
  List<Ref<ConversationBubble>> _bubbles;
};

}  // namespace gearlock
