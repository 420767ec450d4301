/*
 * Takes a map event from the tank's arrival to the moment the journey may go on. The model's
 * signal runs Execute, which blocks the pause and lets the view play; the view then calls
 * OnFinishExecute, where an event does its own work, such as paying coins, playing a cutscene or
 * opening a shop. Finish closes the event: it frees the pause, sets the event state to -1 and
 * raises the finished event. A battle is the exception and leaves without Finish. What other
 * players must learn goes out through the relay that OnHost yields, and is skipped when there is
 * none.
 */
#include "game/worldmap/events/WorldMapEventController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/rules/GameplayQueryResult.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/CutsceneRelay.h"
#include "game/worldmap/events/WorldMapEventView.h"
#include "game/worldmap/events/WorldMapNPCEventView.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapEventController) { FIELDS(_executionFinishedEvent, _eventAnimationFinishedEvent); }
DESCRIBE(WorldMapActionController) {}
DESCRIBE(WorldMapCoinController) { FIELDS(_getCoinOnWorldmapEvent); }
DESCRIBE(WorldMapEnemyEventController) {
  FIELDS(_worldBattleStartEvent);
  REQUIRED(_worldBattleStartEvent);
  OPERATIONS(OnIntroFinished);
}
DESCRIBE(WorldMapGetMissionItemController) {}
DESCRIBE(WorldMapQueryTriggerEventController) { OPERATIONS(OnCutsceneFinished); }
DESCRIBE(WorldMapHiddenTriggerEventController) {}
DESCRIBE(WorldMapMechanicEventController) {}
DESCRIBE(WorldMapNPCController) { OPERATIONS(ShowMerchantUI); }

// Execute is virtual, so the handler bound here also reaches the override of the enemy controller.
// The view gets the same model, which it needs for its place and its icons.
void WorldMapEventController::Init(Shared<WorldMapEventModel> model) {
  _model = std::move(model);
  _model->OnExecuted += {this, &Self::Execute};
  _model->OnAnimated += {this, &Self::Animate};
  EventView()->Init(_model);
}

Ref<WorldMapEventView> WorldMapEventController::EventView() const { return FindBelow<WorldMapEventView>(true); }

// The flag is set and its old value tested in one step, so the set-up runs on the first update
// that has a model and not again. Without a model the test stops before the flag is touched, so a
// late Init still gets its set-up.
void WorldMapEventController::OnUpdate() {
  // Not in Init: what it puts up needs the cells around it drawn.
  if (_model && !std::exchange(_isSetUp, true)) _model->ExecuteInitialFunctionOnWorldMap(Pivot());
}

void WorldMapEventController::Execute() {
  Begin();
  EventView()->Execute({this, &Self::OnFinishExecute});
}

void WorldMapEventController::Begin() {
  _isExecuting = true;
  BlockPause(true);
  WorldMapExtension::GetEventBeginTrigger()->Raise();
  WorldMapEventModel::SetState(_model->EventState());
}

// More than one callback may lead here, and only the first after a Begin passes. The event is
// raised last: a listener that started the next event at once would otherwise have its pause block
// and state undone by the lines after the raise.
void WorldMapEventController::Finish() {
  if (!std::exchange(_isExecuting, false)) return;
  BlockPause(false);
  WorldMapEventModel::SetState(-1);
  RaiseIfSet(_executionFinishedEvent);
}

void WorldMapEventController::BlockPause(bool blocks) { UIPauseBlocker::Of(GetObject())->SetEnabled(blocks); }

// Runs without Begin, so it can't end in Finish, which would return early because _isExecuting is
// false. It resets the state itself and raises an event of its own.
void WorldMapEventController::Animate() {
  EventView()->DoneAnimation({this, [this] {
                                WorldMapEventModel::SetState(-1);
                                RaiseIfSet(_eventAnimationFinishedEvent);
                              }});
}

// The money is added before the view shows the gain, and the relay carries the amount held
// afterwards, not the bonus. Finish waits until the view has shown the coins.
void WorldMapCoinController::OnFinishExecute() {
  const int coins = GlobalConstant::instance()->CoinBonusForAngryTank;
  MoneyRegulator money;
  money.AddMoney(coins);
  RaiseIfSet(_getCoinOnWorldmapEvent);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_SetWorldMapCoin(money.Current());
  EventView().As<WorldMapCoinView>()->Show(coins, {this, &Self::Finish});
}

// Enemies

void WorldMapEnemyEventController::Execute() {
  Begin();
  const WorldMapEnemyEventModel& enemy = *_model.As<WorldMapEnemyEventModel>();
  // A negative index means that nothing is overridden, and the tank is set by its id alone.
  if (enemy.OverrideAIIndex() >= 0)
    TankData::GetEnemyTank()->SetTank(enemy.EnemyId(), enemy.OverrideAIIndex());
  else
    TankData::GetEnemyTank()->SetTank(enemy.EnemyId());
  BattleStateVariable::Get()->SetEncounterEnemy(enemy.DifficultyAddition(), enemy.IsBoss(), enemy.DropProjectileCount,
                                                enemy.DropModCount, enemy.IsDropMachine);
  Logger::Log(FormatPattern("Encounter Enemy: {0}, {1}, {2}, {3}, {4}", enemy.EnemyId(), enemy.DifficultyAddition(),
                            enemy.IsBoss(), enemy.DropProjectileCount, enemy.DropModCount));
  if (Role::IsHost())
    Matchmaker::Instance->BroadcastEnemyTankData(enemy.EnemyId(), enemy.OverrideAIIndex(), enemy.DifficultyAddition(),
                                                 enemy.IsBoss(), enemy.DropProjectileCount, enemy.DropModCount,
                                                 enemy.IsDropMachine);

  // Set before the branch, because OnIntroFinished does nothing without it, even when it is called
  // directly for an enemy that has no intro.
  _inIntro = true;
  if (enemy.IsShowIntro())
    WorldMapExtension::GetTankIntroStartTrigger()->Raise();
  else
    OnIntroFinished();
}

// Called from Execute or, after an intro, from outside as an operation. Clearing the flag makes a
// repeated call harmless: the view plays once for each Execute.
void WorldMapEnemyEventController::OnIntroFinished() {
  if (std::exchange(_inIntro, false)) EventView()->Execute({this, &Self::OnFinishExecute});
}

// Frees the pause by hand instead of calling Finish, so the finished event isn't raised and the
// tank doesn't drive on while the battle starts. The event state also stays as Begin set it.
void WorldMapEnemyEventController::OnFinishExecute() {
  BlockPause(false);
  _worldBattleStartEvent->Raise();
}

// Scripted places

void WorldMapGetMissionItemController::OnFinishExecute() {
  _model.As<WorldMapGetMissionItemModel>()->MissionEndItem().EnterArrivePhase(Pivot(), {this, &Self::Finish});
}

void WorldMapQueryTriggerEventController::OnFinishExecute() {
  // Match has to come first, as the next line reads its answer from the shared last result.
  // Without a match the event ends here; with one, the pause stays blocked until the cutscene or
  // shop is over.
  GameplayQuery().Match();
  if (!VariableGetter::GetEventLastResult()->IsMatched) return Finish();
  WorldMapEventModel::SetState(-1);
  // Must be set before the routine starts, since OnCutsceneFinished ignores calls while it is
  // false.
  _inCutscene = true;
  StartRoutine(AwaitCutscene());
}

/// Not every answer has a cutscene, and so one whose end could be heard. Some open a shop.
Routine WorldMapQueryTriggerEventController::AwaitCutscene() {
  // A player or shop that doesn't exist counts as idle.
  const auto isBusy = [] {
    return (CutscenePlayer::instance && CutscenePlayer::instance->IsRunning()) ||
           (UIMerchantMainController::Instance && UIMerchantMainController::Instance->IsOpen());
  };
  // The shop may follow the cutscene by a frame.
  for (int idleFrames = 0; idleFrames < 2; idleFrames = isBusy() ? 0 : idleFrames + 1) co_await NextFrame();
  // Reached after two idle frames in a row: frames that read busy, idle, busy, idle, idle take the
  // count through 0, 1, 0, 1, 2. If nothing opens at all, the event ends after two frames.
  OnCutsceneFinished();
}

void WorldMapQueryTriggerEventController::OnCutsceneFinished() {
  if (std::exchange(_inCutscene, false)) Finish();
}

// Characters

void WorldMapMechanicEventController::OnFinishExecute() {
  CutscenePlayer::Play(CutscenePlayer::GetCutsceneData(GlobalConstant::instance()->mechanicEventName),
                       {this, &Self::Finish});
}

// The quest giver is created by the view's Invalidate, so the view must have been refreshed with a
// model that has a character. The unlock doesn't wait for the end of the dialogue.
void WorldMapNPCController::OnFinishExecute() {
  const std::string id = NPC()->ID();
  EventView().As<WorldMapNPCEventView>()->GetQuestGiver()->StartDialogueWithPlayer({this, &Self::OpenMerchant});
  SaveGameExtension::GetDiscoveredNPCSave()->Unlock(id, true);
}

// Follows the quest dialogue. Each dialogue id is fetched once and used both for the local
// cutscene and for the relay, so host and clients refer to the same lines. This method opens the
// shop itself only when there is neither a greeting nor a farewell.
void WorldMapNPCController::OpenMerchant() {
  const Ref<NPCData> npc = NPC();
  VariableGetter::GetCurrentNPCVariable()->value = npc;
  Logger::Log("open merchant " + npc->ID());
  const std::string openingId = npc->GetOpeningDialogueIndex(), closingId = npc->GetClosingDialogueIndex();
  const Ref<CutsceneData> opening = npc->SetRandomOpeningDialogue(openingId),
                          closing = npc->SetRandomClosingDialogue(closingId);
  if (!opening && !closing) return ShowMerchantUI();

  const Ref<CutsceneData> visit = CutsceneData::Create();
  visit->Concatenate(opening);
  visit->Concatenate(closing);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>())
    relay->RPC_SendWorldNPCCutscene(openingId, closingId, Position());
  // The joined cutscene was created for this visit alone, so it is destroyed once it has played,
  // before the journey goes on.
  CutscenePlayer::Play(visit, {this, [this, visit] {
                                 AssetStore::Destroy(visit);
                                 Finish();
                               }});
}

// Finish travels with the trigger, so the pause stays blocked until the receiver calls it.
void WorldMapNPCController::ShowMerchantUI() { MerchantOpenTrigger()->Raise(NPC()->ID(), {this, &Self::Finish}); }

}  // namespace gearlock
