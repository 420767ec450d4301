// Start-up steps that set up a run, or a battle outside of one. Only content names these classes, so they have no
// header.
#include "game/battle/ai/TankAIController.h"
#include "game/battle/status/TankStatusInitiator.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveController.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/mainmenu/missions/QuestPicker.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierData.h"
#include "game/scenes/startup/GameInitiator.h"
#include "game/scenes/startup/InitiatorFunction.h"
#include "game/session/lobby/PlayerJoinController.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

// Seats a player without the usual joining, for a scene that is started directly in a test.
class AddTestPlayerInitiator : public DeferredInitiator {
  ENGINE_CLASS(AddTestPlayerInitiator, DeferredInitiator)

  Routine TimedWork(Ref<GameInitiator>) override {
    // The wait gives the objects of the scene a frame to start before one of them is looked up.
    co_await NextFrame();
    // A scene without a PlayerJoinController is accepted, and the step then does nothing.
    if (const auto join = SceneManager::FindFirst<PlayerJoinController>()) join->ForceAddPlayer(0, _usingController);
  }

  bool _usingController = false;
};
DESCRIBE(AddTestPlayerInitiator) { FIELDS(_usingController); }

/// Gives the players the tank with which a run begins.
class FirstTankInitiator : public DeferredInitiator {
  ENGINE_CLASS(FirstTankInitiator, DeferredInitiator)

  Routine TimedWork(Ref<GameInitiator>) override {
    co_await NextFrame();
    // The scene has to contain a TankStatusInitiator, since the result is used without a test.
    SceneManager::FindFirst<TankStatusInitiator>()->StartInit();
  }
};
DESCRIBE(FirstTankInitiator) {}

// Gives the players' side a fixed list of modifiers at the start of a battle.
class BattleModifierInitiator : public DeferredInitiator {
  ENGINE_CLASS(BattleModifierInitiator, DeferredInitiator)

  Routine TimedWork(Ref<GameInitiator>) override {
    co_await Frames(2);
    // Each side has a controller, and the enemy's may come first in the scene.
    auto controllers = SceneManager::FindAll<ModifierController>();
    // Once the other side is removed, First() below is the players' controller whatever the order
    // in the scene.
    controllers.RemoveWhere([](const Ref<ModifierController>& controller) { return !controller->IsPlayer(); });
    // The controller is looked at just inside the loop, so an empty list also works in a scene
    // without one. An entry listed twice is added twice.
    for (const Ref<ModifierData>& modifier : _forcedModifier) controllers.First()->AddModifier(modifier->Name());
  }

  List<Ref<ModifierData>> _forcedModifier;
};
DESCRIBE(BattleModifierInitiator) { FIELDS(_forcedModifier); }

// The steps from here on have the immediate form alone.

class MissionInitiator : public InitiatorFunction {
  ENGINE_CLASS(MissionInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    // The setting is the asset's name below the Missions folder: "Harbor" would load
    // "Missions/Harbor". It must name an existing asset, as the result is used at once.
    const Shared<MissionData> mission = AssetStore::Load<MissionSingle>("Missions/" + _selectedMission)->Mission;
    // The mission becomes the current one before its quest is taken, so that whatever reacts to
    // the quest finds the matching mission.
    VariableGetter::GetCurrentMission()->SetMissionData(mission);
    SceneManager::FindFirst<QuestPicker>()->TakeQuest(mission->Quest());
  }

  std::string _selectedMission;
};
DESCRIBE(MissionInitiator) { FIELDS(_selectedMission); }

// Unlocks engines by their ids and writes the result to the save.
class UnlockEngineInitiator : public InitiatorFunction {
  ENGINE_CLASS(UnlockEngineInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator> initiator) override {
    for (const std::string& id : _unlockedEngine) TreasureDrafting::ForceUnlockReward({id, ETrasureType::Engine});
    // One save after the loop covers all unlocks. The SaveController is searched for below the
    // initiator's own object, so it has to be placed there and not elsewhere in the scene.
    initiator->FindBelow<SaveController>()->Save("Engine");
  }

  List<std::string> _unlockedEngine;
};
DESCRIBE(UnlockEngineInitiator) { FIELDS(_unlockedEngine); }

// Fixes the difficulty and the section for a battle that no run leads up to.
class BattleDifficultyInitiator : public InitiatorFunction {
  ENGINE_CLASS(BattleDifficultyInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    // The range is forced before the value, so the value is the last word on the difficulty of
    // this battle.
    VariableGetter::GetDifficultyData()->ForceSetDifficulty(_difficultyRange);
    VariableGetter::GetDifficultyData()->ForceBattleDifficulty(_currentDifficulty);
    VariableGetter::GetCurrentSectionID()->SetValue(_startSection);
  }

  Vector2 _difficultyRange;
  float _currentDifficulty = 0;
  int _startSection = 0;
};
DESCRIBE(BattleDifficultyInitiator) { FIELDS(_difficultyRange, _currentDifficulty, _startSection); }

// Chooses the stage by name and locks the arena in the shared stage data.
class BattleStageInitiator : public InitiatorFunction {
  ENGINE_CLASS(BattleStageInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    StageDataVariable::Get()->ChangeGameStage(_stageName);
    StageDataVariable::Get()->LockArena = true;
  }

  std::string _stageName;
};
DESCRIBE(BattleStageInitiator) { FIELDS(_stageName); }

namespace startup {

// Puts both sides' tanks into the shared ally and enemy slots, so it belongs before steps that
// read those slots.
class TankBattleInitiator : public InitiatorFunction {
  ENGINE_CLASS(TankBattleInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    TankData::GetAllyTank()->SetTank(_allyTankVariable);
    TankData::GetEnemyTank()->SetTank(_enemyTankVariable);
  }

  Ref<TankVariable> _allyTankVariable, _enemyTankVariable;
};
DESCRIBE(TankBattleInitiator) { FIELDS(_allyTankVariable, _enemyTankVariable); }

}  // namespace startup

/// Makes the enemy tank fire by fixed settings.
class BattleEnemyConstant : public InitiatorFunction {
  ENGINE_CLASS(BattleEnemyConstant, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    // There may be two of these controllers, as BattleWithAiInitiator adds one for the allies, so
    // the side is checked instead of taking the first. The search ends at the first enemy, and
    // without one nothing happens.
    for (const Ref<TankAIController>& ai : SceneManager::FindAll<TankAIController>())
      if (ai->IsEnemy()) return ai->SetConstantAi(_aiConstant);
  }

  TankAIConstant _aiConstant;
};
DESCRIBE(BattleEnemyConstant) { FIELDS(_aiConstant); }

/// Lets a second AI fight for the players, with nobody aboard.
class BattleWithAiInitiator : public InitiatorFunction {
  ENGINE_CLASS(BattleWithAiInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator>) override {
    // Takes the first controller for the enemy's, so this step must run while the scene has no
    // allied one yet; run twice, it could copy its own copy.
    if (const auto enemyAi = SceneManager::FindFirst<TankAIController>()) {
      // The copy is placed beside the original, under the same parent, and starts from the same
      // settings.
      const Ref<TankAIController> allyAi = Copy(enemyAi, {.parent = enemyAi->GetObject().Parent()});
      allyAi->GetObject().SetName("AllyTankAIManager");
      // Called on the copy alone, so the original keeps its target and the two can fight each
      // other.
      allyAi->ChangeTarget(false);
      // Without _isConstant the allied AI stays as it was copied, and _aiConstant has no effect.
      if (_isConstant) allyAi->SetConstantAi(_aiConstant);
    }
    // Monsters and player characters are switched off and not destroyed, and each may be absent.
    // This happens even when no AI was found to copy.
    if (const auto monsters = SceneManager::FindFirst<EnemyBehaviourManager>()) monsters->SetActive(false);
    if (const auto players = SceneManager::FindFirst<GameplayPlayerCharacterManager>()) players->SetActive(false);
  }

  bool _isConstant = false;
  TankAIConstant _aiConstant;
};
DESCRIBE(BattleWithAiInitiator) { FIELDS(_isConstant, _aiConstant); }

}  // namespace gearlock
