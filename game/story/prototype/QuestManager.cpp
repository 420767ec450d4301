/*
 * Counts items handed in for a quest and shows the progress. QuestTurnInBox passes each item to
 * the static QuestManager::Increment, which advances the quest on the claimed instance and
 * refreshes the label. On completion the quest's onComplete stops the current story action, and
 * the box then hides the quest display and raises its own event.
 */
#include "game/story/prototype/QuestManager.h"

#include "game/core/util/Singleton.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/story/prototype/StoryManager.h"

namespace gearlock {

void prototype::Quest::Increment() {
  // The flag is set before onComplete runs, so it fires once. With a target of 5 the fifth call
  // fires it; a sixth still raises current to 6, silently.
  if (++current >= target && !std::exchange(isComplete, true)) onComplete();
}

DESCRIBE(QuestManager) {
  FIELDS(questTitleUI, questProgressUI);
  REQUIRED(questTitleUI, questProgressUI);
}

void QuestManager::OnWake() { ClaimInstance(_instance, this); }

void QuestManager::OnStart() {
  prototype::Quest& lumber = questList.Add({.title = "Chop chop", .description = "Collect Lumber", .target = 5});
  if (const Ref<StoryManager> story = SceneManager::FindFirst<StoryManager>())
    lumber.onComplete += {story.Get(), &StoryManager::StopCurrentAction};
  questTitleUI->SetText(lumber.title);
  ShowProgress();
}

void QuestManager::ShowProgress() {
  const prototype::Quest& quest = questList.First();
  questProgressUI->SetText(FormatPattern("{0} : {1} / {2}", quest.description, quest.current, quest.target));
}

void QuestManager::ToggleDisplay(bool isShown) {
  if (_instance) _instance->SetActive(isShown);
}

bool QuestManager::Increment(int questId) {
  if (!_instance) return false;
  LogInfo("waow");
  prototype::Quest& quest = _instance->questList[questId];
  // Noted beforehand, so that only the completing call returns true, not later ones.
  const bool wasComplete = quest.isComplete;
  quest.Increment();
  _instance->ShowProgress();
  return quest.isComplete && !wasComplete;
}

DESCRIBE(QuestTurnInBox) {
  FIELDS(questId, onQuestComplete, gameplayManager);
  OPERATIONS(Receive);
}

void QuestTurnInBox::OnStart() {
  if (gameplayManager) gameplayManager->ToggleQuestUI(true);
}

void QuestTurnInBox::Receive(Ref<GrabableComponent> item) {
  if (QuestManager::Increment(questId)) {
    LogInfo("QUEST COMPLETE");
    if (gameplayManager) gameplayManager->ToggleQuestUI(false);
    onQuestComplete();
  }
  // The item is used up whether or not it completed the quest.
  Destroy(Ref(&item->GetObject()));
}

}  // namespace gearlock
