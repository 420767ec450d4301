/*
 * Shows lines of dialogue in boxes that unfold, type out their text and shrink away. Show builds a
 * box and starts its routines: PopUpDialogue completes the command of an untimed line once its
 * text is out, DialogueTimer that of a timed one. EndGroup takes the group's boxes from
 * dialogueBoxes and lets them shrink, while boxes that ignore the click are also listed in _kept
 * for a later close command. LightSpeakers reads the lists that Show fills, so it has to run after
 * the group's commands and before EndGroup clears them.
 */
#include "game/story/cutscene/commands/DialogueCommands.h"

#include "engine/data/Text.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/commands/VNObjectCommands.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"
#include "game/story/cutscene/dialogue/TypedText.h"
#include "game/story/cutscene/vn/VNCharacter.h"

namespace gearlock {

namespace {

constexpr float kPopTime = 0.2f, kSpotlightTime = 0.5f;
// Slightly too wide and without height: a box unfolds upright while its width settles from 1.15 to
// 1.
constexpr Vector3 kFoldedBox{1.15f, 0, 1};

// A VNCharacter's own name wins over the id in the command, which wins over a VNCharacterInfo.
// With none of them the name is empty.
std::string SpeakerName(const Ref<SceneObject>& speaker, const std::string& nameId) {
  if (const Ref<VNCharacter> character = VNCharacter::Of(speaker))
    return GameTextManager::GetTextOr(character->characterName, character->characterName);
  if (!nameId.empty()) return GameTextManager::GetText(nameId);
  const Ref<VNCharacterInfo> info = speaker ? speaker->Find<VNCharacterInfo>() : nullptr;
  return info ? GameTextManager::GetText(info->characterName) : "";
}

}  // namespace

bool DialogueCommands::Execute(const Command& command, bool isPreview) {
  if (command->_commandType == CutsceneCommandType::vnDialogue)
    Show(command, isPreview);
  else if (command->_commandType == CutsceneCommandType::vnDialogueClose)
    Close(command);
  else
    return false;
  return true;
}

void DialogueCommands::Show(const Command& command, bool isPreview) {
  const Ref<SceneObject> speaker = _objects.BuildVNObject(command->vnCharacterObj()).object;
  const Ref<DialogueBox> box = dialogueBoxes.Add(Copy(_player.dialogueBoxPref, {.parent = _objects.Container()}));
  box->GetObject().SetLayerBelow(VNObjectCommands::kLayer);
  box->SetPosition(_objects.GetCommandScreenPosition(command->objPosition(), command->screenAlign()));
  box->GetObject().SetLocalScale(kFoldedBox);
  box->SetDialogueFont(command->vnTextFont().As<Font>());
  box->SetCharNameText(SpeakerName(speaker, command->vnDialogueSpeakerName()));
  box->clearOnClick = !command->vnDontClearOnClick();
  box->isTimed = command->vnDialogueTime() > 0;
  // Kept under the object that the command names, not under the copy on screen, because Close
  // compares it with what its own command names.
  if (!box->clearOnClick) _kept.Add({box, command->vnCharacterObj()});
  if (const Ref<VNCharacter> character = VNCharacter::Of(speaker))
    (command->vnCharacterSpotlightDisabled() ? charNonSpotlightList : charSpotlightList).Add(character);

  _player.StartRoutine(PopUpDialogue(box, command, isPreview ? 0 : kPopTime));
  if (box->isTimed && !isPreview) _player.StartRoutine(DialogueTimer(box, command));
}

Routine DialogueCommands::PopUpDialogue(Ref<DialogueBox> box, Command command, float entryTime) {
  const std::string text = TextImageByPlatform::ChangeTextButtonsWithMappingIDs(
      GameTextManager::GetText(command->textID()), {}, true, "", "", "");  // with the keys that the player has chosen
  // The whole text is in place while the height is adjusted, and is taken out again before the
  // typing starts.
  box->SetDialogueText(TypedText(text).Whole());
  box->AdjustDialogueBoxHeight(command->vnDialogueTailDir());
  box->SetDialogueText("");
  co_await _player.Own(Tween::Scale(box, 1, entryTime).SetEase(Ease::OutExpo).SetUnscaled());
  co_await DialogueTextAnimation(box, text);
  if (command->vnDialogueTime() <= 0) Complete(command);
}

Routine DialogueCommands::DialogueTextAnimation(Ref<DialogueBox> box, std::string text) {
  TypedText typed(text);
  // The box can go while its text is being typed. The loop then ends and PopUpDialogue can still
  // complete the command.
  while (box && !typed.IsDone()) {
    typed.Advance(Time::UnscaledDelta(), _player.dialogueSpeed);
    box->SetDialogueText(typed.Shown());
    co_await NextFrame();
    if (!_player.GetContinueBtnDown()) continue;
    RaiseIfSet(_player._eventOnDialogueSkip);
    break;
  }
  if (box) box->SetDialogueText(typed.Whole());
}

// The time runs from Show on, beside the unfolding and the typing: of 3 seconds, the first 0.2 go
// to the unfolding.
Routine DialogueCommands::DialogueTimer(Ref<DialogueBox> box, Command command) {
  co_await RealSeconds(command->vnDialogueTime());
  co_await FadeBoxOut(box);
  _player.CompleteCommand(command, true);
}

void DialogueCommands::Close(const Command& command) {
  Tween last;
  for (const KeptBox& kept : _kept) {
    // A command that names a character closes that one's boxes. One that names nobody closes the
    // boxes whose speaker is no VNCharacter. Boxes closed earlier stay listed until Reset, hence
    // the check for the box itself.
    if (!kept.box || (command->vnCharacterObj() ? kept.speaker != command->vnCharacterObj()
                                                : VNCharacter::Of(kept.speaker.As<SceneObject>()) != nullptr))
      continue;
    // FadeBoxOut refuses a box that isn't to be cleared.
    kept.box->clearOnClick = true;
    // The boxes shrink together for the same kPopTime, so waiting for the last covers the others.
    last = FadeBoxOut(kept.box);
  }
  CompleteAfter(last, command);
}

Tween DialogueCommands::FadeBoxOut(const Ref<DialogueBox>& box) {
  if (!box || !box->clearOnClick) return {};
  box->TogglePromptDisplay(false);
  Tween shrink = Tween::Scale(box, kFoldedBox, kPopTime).SetEase(Ease::OutExpo).SetUnscaled();
  return _player.Own(shrink.OnEnd({box.Get(), [box] { Destroy(&box->GetObject()); }}));
}

// With A in the spotlight, B speaking without it and C silent, A turns white, C is dimmed and B
// keeps its colour. Without anyone in the spotlight nobody changes.
void DialogueCommands::LightSpeakers() {
  if (charSpotlightList.IsEmpty()) return;
  for (const Ref<VNCharacter>& character : _objects.Characters()) {
    const bool speaks = charSpotlightList.Contains(character);
    if (speaks || !charNonSpotlightList.Contains(character))
      _player.Own(character->FadeColor(speaks ? Color::White() : _player.dimmedColor, kSpotlightTime));
  }
}

void DialogueCommands::ShowPrompts(bool isWaitingForPlayers) {
  for (const Ref<DialogueBox>& box : dialogueBoxes)
    if (box) box->TogglePromptDisplay(isWaitingForPlayers);
}

bool DialogueCommands::HasUntimedBoxes() const {
  return dialogueBoxes.Any([](const Ref<DialogueBox>& box) { return box && !box->isTimed; });
}

Routine DialogueCommands::EndGroup() {
  charSpotlightList.Clear();
  charNonSpotlightList.Clear();
  if (dialogueBoxes.IsEmpty()) co_return;
  ShowPrompts(false);
  // The list is emptied before the boxes shrink, so HasBoxes is already false while they do.
  for (const Ref<DialogueBox>& box : std::exchange(dialogueBoxes, {})) FadeBoxOut(box);
  RaiseIfSet(_player._eventOnDialogueContinue);
  // As long as the boxes take to shrink.
  co_await RealSeconds(kPopTime);
}

// The boxes themselves go with the container of the portraits.
void DialogueCommands::Reset() {
  dialogueBoxes.Clear();
  _kept.Clear();
  charSpotlightList.Clear();
  charNonSpotlightList.Clear();
}

}  // namespace gearlock
