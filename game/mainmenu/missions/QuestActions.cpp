/*
 * Plays the cutscenes attached to a quest and settles what a character asks for. ExecuteCutscene
 * is the entry: the plain action plays one cutscene and calls back, while the asking ones play
 * theirs, call Ask, and end in Succeed or Fail, each with a cutscene of its own. The callback
 * travels through all of these steps and is handed to the last cutscene, so whoever started the
 * talk goes on only after the answer has been shown.
 */
#include "game/mainmenu/missions/QuestActions.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/core/events/EventPayloads.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(CutsceneDialogueAction) {
  FIELDS(_baseCutsceneID);
  description.Names("cutscene", "_baseCutsceneID", _baseCutsceneID);
}
DESCRIBE(AskDialogueAction) {
  FIELDS(_counterName, _successCutscene, _failedCutscene);
  description.Names("cutscene", "_successCutscene", _successCutscene);
  description.Names("cutscene", "_failedCutscene", _failedCutscene);
}
DESCRIBE(AskMoneyDialogueAction) {}
DESCRIBE(AskTankDialogueAction) { FIELDS(_askedTank); }
DESCRIBE(RewardAction) { FIELDS(_rewards); }

static void PlayByName(const std::string& name, Callback<void()> done) {
  CutscenePlayer::Play(AssetStore::Load<CutsceneData>("Cutscenes/" + name), done);
}

void CutsceneDialogueAction::ExecuteCutscene(Callback<void()> afterCutscene) {
  // Without a cutscene the callback runs at once, within this call, so the caller's chain doesn't
  // stall.
  if (_baseCutsceneID.empty()) return afterCutscene();
  // A frame later, so that the press that led here doesn't skip the first line.
  GlobalFunction::StartCoroutineWaitAFrame(
      [name = _baseCutsceneID, afterCutscene] { PlayByName(name, afterCutscene); });
}

void AskDialogueAction::ExecuteCutscene(Callback<void()> afterCutscene) {
  // The shared reference to itself keeps the action alive through the cutscene and the frame after
  // it, until Ask has started.
  PlayByName(_baseCutsceneID, [self = Shared<AskDialogueAction>(this), afterCutscene] {
    GlobalFunction::StartCoroutineWaitAFrame([self, afterCutscene] { self->Ask(afterCutscene); });
  });
}

List<std::string> AskDialogueAction::GetCounterList() const {
  List<std::string> names;
  if (quest)
    for (const Shared<QuestCounter>& counter : quest->counters) names.Add(counter->name);
  return names;
}

void AskDialogueAction::Succeed(int counterValue, Callback<void()> done) {
  // The counter is set before the cutscene starts, so the progress is already there when the
  // callback runs. Without a counter only the cutscene plays.
  if (const Shared<QuestCounter> counter = Counter()) counter->SetValue(counterValue);
  PlayByName(_successCutscene, done);
}

void AskDialogueAction::Fail(Callback<void()> done) { PlayByName(_failedCutscene, done); }

Shared<QuestCounter> AskDialogueAction::Counter() const { return quest ? quest->FindCounter(_counterName) : nullptr; }

std::string AskMoneyDialogueAction::GetEditorName() { return FormatPattern("Ask Money {0} Cutscene", AskedAmount()); }

void AskMoneyDialogueAction::Ask(Callback<void()> done) {
  // With a counter maximum of 50, a crew with 49 coins goes straight to Fail and is never asked.
  // With 50 the question appears; only a yes takes the 50 coins and sets the counter to 50, while
  // a no ends in Fail with the money untouched.
  const int amount = AskedAmount();
  if (MoneyRegulator().Current() < amount) return Fail(done);
  const Shared<AskMoneyDialogueAction> self(this);
  const auto refuse = [self, done] { self->Fail(done); };
  const auto pay = [self, done, amount] {
    MoneyRegulator().AddMoney(-amount);
    self->Succeed(amount, done);
  };
  ButtonChoiceVariable::Get()->Ask({.Text = FormatPattern(GameTextManager::GetText("ask-money-confirmation"), amount),
                                    .OnYes = pay,
                                    .OnNo = refuse});
}

int AskMoneyDialogueAction::AskedAmount() const { return Counter() ? Counter()->maximum : 0; }

void AskTankDialogueAction::Ask(Callback<void()> done) {
  if (TankData::GetAllyTank()->GetTankID() == _askedTank)
    Succeed(1, done);
  else
    Fail(done);
}

// The event carries the quest, not the rewards; a listener can read those through
// QuestExtension::GetReward.
void RewardAction::Execute() { RaiseIfSet(QuestExtension::GetQuestRewardTrigger(), QuestEventData{quest, {}}); }

}  // namespace gearlock
