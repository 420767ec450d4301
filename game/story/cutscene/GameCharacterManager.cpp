#include "game/story/cutscene/GameCharacterManager.h"

#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/story/cutscene/GameChapter.h"
#include "game/story/cutscene/StoryActor.h"

namespace gearlock {

namespace {

/// The hero whom the template stands for, if somebody is playing them.
Ref<CharacterView> FindPlayed(const SceneObject& actorTemplate) {
  const Ref<IConversationActor> role = actorTemplate.Find<IConversationActor>();
  if (!role || !GameplayManager::Instance()) return {};
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    if (hero && hero->ID == role->GetID()) return hero;
  return {};
}

}  // namespace

bool GameCharacterManager::TryGetCharacter(const Ref<SceneObject>& actorTemplate, Ref<SceneObject>& retVal, int ID) {
  retVal = nullptr;
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (!stage || !actorTemplate) return false;
  if (stage->TryGetNPC(FormatObjectName(actorTemplate->Name(), ID), retVal)) return true;

  if (const Ref<CharacterView> hero = FindPlayed(*actorTemplate)) {
    retVal = &hero->GetObject();
    hero->UnsuspendCharacter();
    stage->AddExistingNPC(retVal, 0);
    const Ref<GameChapter> chapter = GameplayManager::Instance()->currentChapter;
    return chapter && !chapter->isRunningOpeningSequence;
  }

  retVal = stage->AddNPC(actorTemplate, ID);
  if (const Ref<CharacterView> hero = retVal->Find<CharacterView>()) hero->ToggleInput(false);
  return false;
}

}  // namespace gearlock
