/*
 * Plays dialogue scenes line by line on two sliding panels. Show starts VNCorout, which sets up
 * camera and heroes, awaits PlayLine for each line and then restores them. Actions attached to a
 * line make heroes turn or walk, and _blockingActions counts the walks that hold up the dialogue.
 * IsRunning tells others, such as StoryManager, when the scene is over.
 */
#include "game/story/prototype/VNManager.h"

#include "engine/input/Input.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterView.h"
#include "game/character/control/IActionController.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/prototype/Cinemanager.h"

namespace gearlock {

DESCRIBE(VNData) { FIELDS(dialogues); }

DESCRIBE(VNManager) {
  FIELDS(tweenSpeed, cameraOffset, cinemanager, vnImages, vnNameplates, vnContents, vnPanels, panelAnchorMultiplier,
         fadeOverlay);
  REQUIRED(cinemanager, fadeOverlay);
  OPERATIONS(Show);
}

static const List<Ref<CharacterView>>& Heroes() { return VariableGetter::GetActiveGameCharacterSet()->items; }

void VNManager::Show(Ref<VNData> scene) {
  if (scene && !isRunning) StartRoutine(VNCorout(scene));
}

Routine VNManager::VNCorout(Ref<VNData> scene) {
  const VirtualCam cameraBefore = cinemanager->GetCurrentVirtualCamera();
  isRunning = true;
  cinemanager->SetVNBlendTime(tweenSpeed);
  cinemanager->LockVNCam(cameraOffset);
  for (const Ref<CharacterView>& hero : Heroes()) hero->ConversationInvolveStart();

  for (const Dialogue& line : scene->dialogues) co_await StartRoutine(PlayLine(line));

  cinemanager->SwitchCam(cameraBefore);
  for (int side = 0; side < vnPanels.Count(); ++side) Slide(side, false);
  // The closing slides are not awaited, so the scene counts as over while the panels still move
  // out.
  isRunning = false;
  for (const Ref<CharacterView>& hero : Heroes()) hero->ConversationInvolveEnd();
}

Routine VNManager::PlayLine(Dialogue line) {
  const int speaking = static_cast<int>(line.side);
  DoDialogueActions(line, DialogueActionEvent::onStart);
  List<Tween> slides;
  for (int side = 0; side < vnPanels.Count(); ++side) slides.Add(Slide(side, side == speaking));
  vnImages[speaking]->SetSprite(line.sprite);
  vnNameplates[speaking]->SetText(line.characterName);
  vnContents[speaking]->SetText(GameTextManager::GetText(line.text));
  cinemanager->SwitchCam(line.side == VNSide::right ? VirtualCam::vnright : VirtualCam::vnleft);

  // One finished slide is enough; the other is completed by force after the click.
  const auto mayGoOn = [&] {
    return _blockingActions == 0 && slides.Any([](const Tween& slide) { return slide.IsDone(); });
  };
  // Waiting a frame first keeps the click that ended the last line from ending this one too. A
  // click that comes too early is dropped, not remembered.
  do co_await NextFrame();
  while (!Input::Current().GetMouseButtonDown(0) || !mayGoOn());

  for (const Tween& slide : slides) slide.Complete();
  DoDialogueActions(line, DialogueActionEvent::onComplete);
  // Walks begun by onComplete may block in turn. Then the speaker's panel leaves first, and the
  // next line waits for them to arrive.
  if (_blockingActions == 0) co_return;
  co_await Slide(speaking, false);
  co_await Until([this] { return _blockingActions == 0; });
}

Tween VNManager::Slide(int side, bool isSpeaking) {
  if (!_panelReach.Contains(side)) _panelReach.Add(side, std::abs(vnPanels[side]->AnchoredPosition().x));
  Tween::KillAllOf(vnPanels[side]);
  // With a reach of 300 and multipliers 1 and -1, the left panel speaks at 300 and rests at -300;
  // the right one speaks at -300 and rests at 300.
  const float x = _panelReach[side] * panelAnchorMultiplier[side];
  return Tween::AnchoredPositionX(vnPanels[side], isSpeaking ? x : -x, tweenSpeed);
}

void VNManager::DoDialogueActions(const Dialogue& line, DialogueActionEvent when) {
  for (const DialogueAction& action : line.actions) {
    if (action.actionEvent != when) continue;
    // A wrong actorID costs only this action; the others of the line still run.
    if (action.actorID < 0 || action.actorID >= Heroes().Count())
      LogError(FormatPattern("The line {0} directs hero {1}, who is not there", line.text, action.actorID));
    else if (action.type == DialogueActionType::face)
      Heroes()[action.actorID]->Find<IActionController>()->CommandLookAt(action.vector);
    else
      StartRoutine(DialogueActionMove(action, Heroes()[action.actorID]));
  }
}

Routine VNManager::DialogueActionMove(DialogueAction action, Ref<CharacterView> hero) {
  const int blocks = action.isBlockingDialogueProgress ? 1 : 0;
  // Has to precede the first co_await, since PlayLine reads the count right after starting the
  // actions.
  _blockingActions += blocks;
  // Shared with the callback, which may outlive this routine if the hero goes away.
  const auto hasArrived = std::make_shared<bool>(false);
  hero->Find<IActionController>()->CommandMoveTo(
      {action.vector.x, 0, action.vector.y}, [=] { *hasArrived = true; }, 1);
  // A hero that is gone never arrives; without the second condition its count would block the
  // dialogue for good.
  co_await Until([=] { return *hasArrived || !hero; });
  _blockingActions -= blocks;
}

// Fading in means the picture appears: the overlay goes to alpha 0.
Tween VNManager::Fade(bool fadeIn, float duration) { return Tween::Alpha(fadeOverlay, fadeIn ? 0 : 1, duration); }

}  // namespace gearlock
