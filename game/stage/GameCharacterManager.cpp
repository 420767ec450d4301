/*
 * Finds or makes the object that stands for an actor template on the active stage. It tries an NPC
 * the stage already knows, then a hero being played, then a boss on the stage, and last adds a new
 * NPC. Enemies taken over on the last two paths stop fighting, and ReleaseCharacter sets bosses
 * going again.
 */
#include "game/stage/GameCharacterManager.h"

#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/ICustomEnemyBehaviour.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameChapter.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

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

void StopFighting(const Ref<EnemyBehaviour>& enemy) {
  if (!enemy) return;
  enemy->SetOnCutscene();
  enemy->ToggleCustomBehaviours(false);
}

}  // namespace

void GameCharacterManager::ReleaseCharacter(const SceneObject& actor) {
  const Ref<EnemyBehaviour> enemy = actor.Find<EnemyBehaviour>();
  // Undoes StopFighting for actors with a boss behaviour only; other enemies keep their cutscene
  // state.
  if (!enemy || !actor.FindBelow<IBossBehaviour>(true)) return;
  enemy->ExitCutscene();
  enemy->ToggleCustomBehaviours(true);
}

// False doesn't mean that nothing was found: a boss or a new NPC is handed out through retVal with
// false. Callers have to look at retVal as well, which stays null without a stage or a template.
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
    // During the opening, or without a current chapter, the hero is handed out but reported as
    // false.
    return chapter && !chapter->isRunningOpeningSequence;
  }

  const bool meansBoss = GameplayManager::Instance() && actorTemplate->FindBelow<IBossBehaviour>(true);
  // Looked for only if the template itself has a boss behaviour, so the boss already standing
  // there is used instead of a second one.
  if (const Ref<Component> boss = meansBoss ? stage->FindBelow<IBossBehaviour>().As<Component>() : nullptr) {
    const Ref<EnemyBehaviour> enemy = boss->FindAbove<EnemyBehaviour>();
    // A boss without an EnemyBehaviour above it ends the search with retVal still null; no new NPC
    // is added in its place.
    if (!enemy) return false;
    retVal = &enemy->GetObject();
    stage->AddExistingNPC(retVal, ID);
    StopFighting(enemy);
    return false;
  }

  retVal = stage->AddNPC(actorTemplate, ID);
  StopFighting(retVal->Find<EnemyBehaviour>());
  // A hero added as an NPC must not react to the player's input.
  if (const Ref<CharacterView> hero = retVal->Find<CharacterView>()) hero->ToggleInput(false);
  return false;
}

}  // namespace gearlock
