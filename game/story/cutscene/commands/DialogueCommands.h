#pragma once
#include "game/story/cutscene/commands/CommandFamily.h"

namespace gearlock {

class DialogueBox;
class VNCharacter;
class VNObjectCommands;

/// Lines of dialogue in their boxes. "{300}" in a text makes the typing pause for that many milliseconds.
class DialogueCommands : public CommandFamily {
 public:
  DialogueCommands(CutscenePlayer& player, VNObjectCommands& objects) : CommandFamily(player), _objects(objects) {}

  bool Execute(const Command& command, bool isPreview) override;

  // For each group of commands, in this order.
  /// Dims those who don't speak.
  void LightSpeakers();
  void ShowPrompts(bool isWaitingForPlayers);
  /// The group's boxes shrink away, except those that are to stay.
  Routine EndGroup();

  bool HasBoxes() const { return !dialogueBoxes.IsEmpty(); }
  bool HasUntimedBoxes() const;
  void Reset();

 private:
  struct KeptBox {
    Ref<DialogueBox> box;
    Ref<Object> speaker;  // as commands name it
  };

  void Show(const Command& command, bool isPreview);
  Routine PopUpDialogue(Ref<DialogueBox> box, Command command, float entryTime);
  Routine DialogueTextAnimation(Ref<DialogueBox> box, std::string text);
  Routine DialogueTimer(Ref<DialogueBox> box, Command command);
  void Close(const Command& command);
  /// None for a box that is gone or is to stay.
  Tween FadeBoxOut(const Ref<DialogueBox>& box);

  VNObjectCommands& _objects;
  List<Ref<DialogueBox>> dialogueBoxes;  // of the running group
  List<KeptBox> _kept;
  List<Ref<VNCharacter>> charSpotlightList, charNonSpotlightList;
};

}  // namespace gearlock
