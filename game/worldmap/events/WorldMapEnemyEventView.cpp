/*
 * Shows an enemy on the world map, either waiting with its tank, drops and quest marks, or beaten
 * with all of these put away. Invalidate reads the model and chooses between the two, so it can be
 * called again after any change. Execute leads into the battle with a short animation, and
 * DoneAnimation empties the tank afterwards. Meanwhile a routine has the waiting tank fidget at
 * random intervals until the event has been executed.
 */
#include "game/worldmap/events/WorldMapEnemyEventView.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/ui/Label.h"
#include "game/battle/view/TankController.h"
#include "game/battle/view/TankView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/worldmap/info/WorldMapInfoListener.h"
#include "game/worldmap/view/WorldMapCameraView.h"
#include "game/worldmap/view/WorldMapTriggerViews.h"

namespace gearlock {

DESCRIBE(WorldMapEnemyEventView) {
  FIELDS(_tankController, _tankInfoListener, _bossArea, _indicatorManager, _dropAtlas, _dropXDistance,
         _levelModifierText, _minFidgetingCooldown, _maxFidgetingCooldown);
  REQUIRED(_tankController, _tankInfoListener, _bossArea, _indicatorManager, _dropAtlas);
}

// Only a beaten enemy is drawn again here. Fidget is started on every enabling and ends at once
// when the event has been executed.
void WorldMapEnemyEventView::OnEnabled() {
  if (HasExecuted()) Invalidate();
  StartRoutine(Fidget());
}

void WorldMapEnemyEventView::Invalidate() {
  WorldMapEventView::Invalidate();
  const Shared<WorldMapEnemyEventModel> enemy = Enemy();
  if (!enemy) return;
  // The list is emptied as the old icons are destroyed, so that repeated calls neither pile up
  // icons nor destroy one twice.
  for (const Ref<AtlasPicker>& drop : std::exchange(_activeDrops, {})) Destroy(&drop->GetObject());
  // The area reacts only while a boss is still waiting; a beaten boss no longer does.
  _bossArea->SetEnabled(enemy->IsBoss() && !HasExecuted());
  // The label is optional, unlike the required fields. An addition of 1 to difficulty and 2 to
  // reward reads "D:1|R:2", followed by the level modifier until the enemy is beaten.
  if (_levelModifierText)
    _levelModifierText->SetText(fmt::format("D:{}|R:{}{}", enemy->DifficultyAddition(), enemy->RewardValueAddition(),
                                            HasExecuted() ? "" : enemy->LevelModifier()));
  if (HasExecuted())
    ShowBeaten();
  else
    ShowWaiting(*enemy);
}

// Any addition to the difficulty above 0 makes the tank a hard one in scale and looks, while the
// aura receives the amount itself.
void WorldMapEnemyEventView::ShowWaiting(const WorldMapEnemyEventModel& enemy) {
  const bool isHard = enemy.DifficultyAddition() > 0;
  _tankInfoListener->SetData(enemy.EnemyId());
  _tankController->GetView()->ChangeTank(enemy.EnemyId());
  _tankController->SetTankScaleFromDifficulty(isHard);
  _tankController->SetTankVisualBasedOnDifficulty(isHard);
  _tankController->EmitHardAura(enemy.DifficultyAddition());
  ShowDrops(enemy);
  _indicatorManager->SetUp(enemy.EnemyId(), QuestJournalVariable::Get()->Value());
  _indicatorManager->Refresh();
}

// Centres the row on the template, projectiles first and then mods. A machine takes the last slot
// and leaves it empty: two projectiles, one mod and a machine make four slots, with icons at -1.5,
// -0.5 and 0.5 distances and a gap at 1.5. Without the machine they stand at -1, 0 and 1. Dividing
// by 2.0f keeps the halves.
void WorldMapEnemyEventView::ShowDrops(const WorldMapEnemyEventModel& enemy) {
  const int icons = enemy.DropProjectileCount + enemy.DropModCount;
  const int slots = icons + (enemy.IsDropMachine ? 1 : 0);  // a machine has no icon
  for (int i = 0; i < icons; ++i) {
    const Vector3 place = _dropAtlas->Position() + Vector3::Right() * ((i - (slots - 1) / 2.0f) * _dropXDistance);
    const Ref<AtlasPicker> icon = _activeDrops.Add(
        Copy(_dropAtlas, {.parent = _dropAtlas->GetObject().Parent(), .position = place, .active = true}));
    icon->ChangeSprite(i < enemy.DropProjectileCount ? "worlddrop_projectile" : "worlddrop_MOD");
  }
}

// Runs on every Invalidate of a beaten enemy, so on the host the relay is told each time. It names
// the tank by its position.
void WorldMapEnemyEventView::ShowBeaten() {
  _tankController->EmptyTank();
  _tankController->SetActive(false);
  _tankInfoListener->SetActive(false);
  _indicatorManager->SetActive(false);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_CheckTankDestroyed(Position());
}

// The callback comes after a fixed half second and does not wait for the fidgeting or the camera
// to finish. Without a camera view the battle still goes ahead.
void WorldMapEnemyEventView::Execute(Callback<void()> onComplete) {
  _tankController->PlayFidgetingAnimation();
  _indicatorManager->Hide();
  if (const Ref<WorldMapCameraView> camera = WorldMapCameraView::Instance) camera->AnimateBattleCamera();
  StartRoutine(GlobalFunction::WaitASecond(onComplete, 0.5f));
}

void WorldMapEnemyEventView::DoneAnimation(Callback<void()> onComplete) {
  _tankController->EmptyTank();
  onComplete();
}

Routine WorldMapEnemyEventView::Fidget() {
  while (!HasExecuted()) {
    co_await Seconds(Random::Current().Range(_minFidgetingCooldown, _maxFidgetingCooldown));
    // The event may have been executed during the wait, as the loop checks that only before
    // waiting. The tank can therefore be gone by now and has to be tested again.
    if (!_tankController->IsTankEmpty()) _tankController->PlayFidgetingAnimation();
  }
}

// Other colliders are ignored; only one that carries the player's trigger view counts. The event
// is raised with this object, so listeners can tell which enemy was approached.
void WorldMapEnemyEventView::OnTriggerEntered(Collider& other) {
  if (other.Find<WorldMapTankTriggerView>()) VariableGetter::GetPlayerEnterBossAreaTrigger()->Raise(&GetObject());
}

}  // namespace gearlock
