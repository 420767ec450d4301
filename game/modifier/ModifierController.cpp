/*
 * Keeps one side's modifiers and passes the events of a battle on to them. Adding puts a modifier
 * in a list held by a game variable, announces it and runs OnAdded; removing takes it out, runs
 * OnRemoved and drops its listeners from the signals. While enabled the controller hears the
 * game's events. Its handlers for shots, hits and monsters first run the active modifiers through
 * Dispatch, then fire the matching signal for the effects waiting on it. The same code serves both
 * sides, with _isControllerForAlly turning own and opposing into players and enemies.
 */
#include "game/modifier/ModifierController.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/VariableListStringInt.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierOnTankController.h"
#include "game/modifier/ModifierRelay.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIModIconOnBattleManager.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {
namespace {

// Gives the first modifier with this id, or null when the list has none.
Ref<ModifierData> FindHeld(VariableModifiers& list, const std::string& id) {
  for (const Ref<ModifierData>& held : list.Modifiers())
    if (held && held->ID() == id) return held;
  return {};
}

// A copy, so callers may add to or remove from the list while they walk the result. Null entries
// are left out, which spares the callers a test.
List<Ref<ModifierData>> SnapshotOf(VariableModifiers& list) {
  List<Ref<ModifierData>> modifiers = list.Modifiers();
  modifiers.RemoveWhere([](const Ref<ModifierData>& modifier) { return !modifier; });
  return modifiers;
}

/// What players have bought and researched comes along into a run of their own, not into another's or a lesson.
bool IsOwnRun() { return !Role::IsClient() && !TutorialExtension::IsInFirstTutorial(); }

}  // namespace

DESCRIBE(ModifierController) {
  FIELDS(_isControllerForAlly, _eventModifierActivated, _eventModifierDeactivated, _onModifierReset);
  // Several overloads share these names; the signature picks the one that takes an id alone.
  OVERLOAD(AddModifier, void(const std::string&));
  OVERLOAD(DisableModifier, void(const std::string&));
  OPERATIONS(AddFactionModifier, AddModifierFromAllyTank, AddModifierFromBasket, PayModifierFromBasket,
             ReapplyAllModifierEffect, DisableFactionModifier, RemoveAllFactionModifier, RemoveAllLevelModifier,
             RemoveAllMachine, ClearModifier, OnEnterStage, OnEnterCurrentStage, OnBattleStart, OnBattleEnd,
             UpdateModsStatus);
}

// The argument asks for the enemies' side while the field marks the players', hence the
// inequality: false finds a controller whose _isControllerForAlly is true. Disabled controllers
// are not in the list.
Ref<ModifierController> ModifierController::TryGetActiveController(bool isEnemyController) {
  for (const Ref<ModifierController>& controller : *_activeControllers)
    if (controller && controller->_isControllerForAlly != isEnemyController) return controller;
  return {};
}

void ModifierController::OnEnabled() {
  HearTriggers(true);
  WhileEnabled(OwnTankData()->OnTankChanged, {this, &Self::OnTankChanged});
  WhileEnabled(*ModifierOnTankController::OnModOnTankInitialized, {this, &Self::TryPairModifierOnTankController});
  WhileEnabled(*UIModIconOnBattleManager::OnModIconOnBattleManagerActivated, {this, &Self::RegisterUIModOnBattle});
  // Listeners left from an earlier enabled period are dropped and undone, so the signals start
  // empty.
  for (const Signal& signal : GetAllSignalListener()) signal->Reset();
  // Joins only after HearTriggers has hooked up the generic events known so far. From here on
  // ListenerGeneric registers new ones itself.
  _activeControllers->Add(this);
  _activatedEffectThisFrame.Clear();
}

void ModifierController::OnStart() {
  if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
}

// Disabling only stops the hearing. The modifiers stay in their lists, and it takes ClearModifier,
// as on destruction, to undo them.
void ModifierController::OnDisabled() {
  HearTriggers(false);
  _activeControllers->Remove(this);
}

// One body serves both directions, so whatever is registered on enabling is also taken off on
// disabling; a new trigger belongs in this list. The events chosen depend on _isControllerForAlly,
// which must therefore keep its value while the controller is enabled.
void ModifierController::HearTriggers(bool isHearing) {
  const auto hear = [&](const auto& channel, const auto& callback) {
    if (isHearing)
      channel->RegisterOnRaise(callback);
    else
      channel->UnregisterOnRaise(callback);
  };
  using OnPlain = Callback<void()>;
  using OnShot = Callback<void(Shot)>;
  using OnMonster = Callback<void(Ref<EnemyBehaviour>)>;
  constexpr auto fire = &ModifierControllerSignalListener::ExecuteEffect;

  hear(VariableGetter::GetGameplayStartTrigger(), OnPlain(this, &Self::OnBattleStart));
  // In these handlers "ally" means the own side. For the enemies' controller ShootEvent(true) is
  // the enemies' event, so its OnAllyShot hears the enemies' shots.
  hear(ShootEvent(true), OnShot(this, &Self::OnAllyShot));
  hear(ShootEvent(false), OnShot(this, &Self::OnEnemyShot));
  hear(GetShotEvent(true), OnShot(this, &Self::OnAllyGetShot));
  hear(GetShotEvent(false), OnShot(this, &Self::OnEnemyGetShot));
  hear(SpawnProjectileEvent(true), OnShot(this, &Self::OnAllyCreateProjectile));
  hear(SpawnProjectileEvent(false), OnShot(this, &Self::OnEnemyCreateProjectile));
  hear(IsPlayer() ? VariableGetter::GetAllyTankInitializedTrigger() : VariableGetter::GetEnemyTankInitializedTrigger(),
       OnPlain(this, &Self::OnTankInitialized));
  hear(VariableGetter::GetMonsterSpawnEvent(), OnMonster(this, &Self::OnMonsterSpawned));
  hear(VariableGetter::GetMonsterDieEvent(), OnMonster(this, &Self::OnMonsterKilled));
  // Scrap and generic events go straight to their signal, without a pass over the modifiers.
  hear(VariableGetter::GetScrapSpawnTrigger(), OnPlain(ListenerOnScrapSpawned.Get(), fire));
  for (const auto& [event, signal] : _effectOnGenericEvents) hear(event, OnPlain(signal.Get(), fire));
}

// Both controllers hear the announcement; the side test leaves the pairing to the right one.
void ModifierController::TryPairModifierOnTankController(Ref<ModifierOnTankController> onTankController) {
  if (onTankController->IsPlayer() == _isControllerForAlly) onTankController->SetModifierController(this);
}

void ModifierController::RegisterUIModOnBattle(Ref<UIModIconOnBattleManager> uiModManager) {
  if (uiModManager->IsAlly() == _isControllerForAlly) uiModManager->Init(this);
}

// Adding.

void ModifierController::AddModifier(const std::string& modifierID) {
  if (!FindHeld(*ActiveModifier(), modifierID)) AddModifier(ActiveModifier(), modifierID);
}

void ModifierController::AddFactionModifier(const std::string& modifierID) {
  if (!FindHeld(*FactionModifier(), modifierID)) AddModifier(FactionModifier(), modifierID);
}

// Makes no check for a modifier already held, unlike the overload by id alone: a second call with
// the same id runs OnAdded again.
void ModifierController::AddModifier(Ref<VariableModifiers> targetModifiers, const std::string& modifierID) {
  AddModifier(targetModifiers, ModifierExtension::GetModifier(modifierID));
}

// The modifier enters the list before it is announced and before OnAdded, so both already find it
// held. A one-time modifier is announced and run too but never listed, so nothing can later remove
// it by id. Null is ignored.
void ModifierController::AddModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> addedModifier) {
  if (!addedModifier) return;
  const bool isKept = !addedModifier->OneTimeUse;
  if (isKept) targetModifiers->Add(addedModifier);
  RaiseIfSet(_eventModifierActivated, addedModifier);
  addedModifier->OnAdded(this);
  // Only a kept modifier that changes the layout goes on to cap the stored y values: with a limit
  // of 2, values of 5 and 1 become 2 and 1.
  if (!isKept || !addedModifier->IsChangeLayout) return;
  // The layouts played so far must not make the new one come up for ever.
  for (StringIntPair& played : VariableGetter::GetPlayedStageModifier()->Value())
    played.y = std::min(played.y, GlobalConstant::instance()->LimiterOnNewModifier);
}

void ModifierController::AddModifierFromAllyTank() {
  // Copied before anything is added, to tell later what was there ahead of the tank's own
  // modifiers.
  const List<Ref<ModifierData>> early = ActiveModifier()->Modifiers();
  // Without a tank its machine and relics are skipped, but the researched relic and the mission's
  // modifier are still added.
  if (const Ref<TankVariable> tank = OwnTankData()->TankVariable()) {
    AddModifier(ActiveModifier(), tank->TankMachine());
    for (const std::string& id : tank->TankMODs()) AddModifier(ActiveModifier(), id);
  }
  AddResearchedRelic();
  // The tank's own set-up adds the mission's modifier too.
  const Ref<ModifierData> missions = MissionData::Current().AddModifier();
  // Goes by id alone, so a mission modifier that is already held is not added twice.
  if (missions) AddModifier(missions->ID());
  if (!Role::IsClient()) return;

  // The host, who begins first, has already sent what came after the tank's own. Icons stand in one order everywhere.
  List<Ref<ModifierData>>& held = ActiveModifier()->Modifiers();
  // Moves the early ones behind the tank's. With C early, machine A, relic B and mission modifier
  // M, the list C, A, B, M becomes A, B, M, C. A mission modifier that came early keeps its place.
  // Only the list is rearranged: OnRemoved and OnAdded must not run, as the effects are already in
  // force.
  for (const Ref<ModifierData>& modifier : early) {
    if (modifier == missions) continue;
    held.Remove(modifier);
    held.Add(modifier);
  }
}

void ModifierController::AddResearchedRelic() {
  const Ref<SaveGameProgression> progression = SaveGameProgression::Get();
  const std::string researched = progression->Data().LastResearchedRelic.value_or("");
  // A client or a player in the first tutorial returns before the relic is cleared, so it stays
  // stored for a later run. Once granted it is cleared below, so that it is given a single time.
  if (researched.empty() || !IsOwnRun()) return;
  AddModifier(researched);
  TellClients(researched);
  progression->SetLastResearchedRelic("");
}

// Leaves the basket filled for PayModifierFromBasket, which empties it. Paying first would leave
// nothing to add here.
void ModifierController::AddModifierFromBasket() {
  if (!IsOwnRun()) return;
  // A copy, so effects run by AddModifier cannot disturb the loop by changing the basket.
  const List<std::string> basket = MainMenuEventExtension::GetRelicBasket()->Values;
  for (const std::string& id : basket) {
    AddModifier(id);
    TellClients(id);
  }
}

void ModifierController::TellClients(const std::string& modifierID) {
  // Without a relay nothing is sent, and the modifier is added on this machine alone.
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_SendModifier(modifierID);
}

void ModifierController::PayModifierFromBasket() {
  const Ref<StringsVariable> basket = MainMenuEventExtension::GetRelicBasket();
  if (basket->Values.IsEmpty() || !IsOwnRun()) return;
  // The stock is changed once, by the whole sum: prices of 30 and 50 take a stock of 200 to 120.
  // Emptying the basket afterwards keeps a second call from charging again.
  int sum = 0;
  for (const std::string& id : basket->Values) sum += ModifierExtension::GetModifier(id)->StartingMissionPrice();
  const Ref<IntVariable> stock = MoneyRegulator::GetStockedMoneyVariable();
  stock->SetValue(stock->Value() - sum);
  basket->Empty();
}

// Runs OnAdded again on modifiers already in force, with no OnRemoved before it and no
// announcement.
void ModifierController::ReapplyAllModifierEffect() { Dispatch(&ModifierData::OnAdded); }

// Removing.

void ModifierController::DisableModifier(Ref<VariableModifiers> targetModifiers, const std::string& removedModifierID) {
  // An empty id or one not held is ignored, so callers need not check first. The event is raised
  // while the modifier is still in the list.
  if (!targetModifiers || removedModifierID.empty()) return;
  const Ref<ModifierData> held = FindHeld(*targetModifiers, removedModifierID);
  if (!held) return;
  RaiseIfSet(_eventModifierDeactivated, held);
  DisableModifier(targetModifiers, held);
}

// The modifier leaves the list first, so whatever OnRemoved recomputes from the list no longer
// counts it. Then its registrations are dropped from every signal, which also undoes those
// effects; otherwise they would keep firing for a modifier that is gone.
void ModifierController::DisableModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> removedModifier) {
  targetModifiers->Remove(removedModifier);
  removedModifier->OnRemoved(this);
  for (const Signal& signal : GetAllSignalListener()) signal->RemoveAllEffectListener(removedModifier);
}

// Goes by id so that each removal is announced, which DisableAll does not do.
void ModifierController::RemoveAllFactionModifier() {
  for (const Ref<ModifierData>& modifier : SnapshotOf(*FactionModifier())) DisableFactionModifier(modifier->ID());
}

void ModifierController::RemoveAllModifierCategory(ModifierType modifierType) {
  for (const Ref<VariableModifiers>& list : {ActiveModifier(), FactionModifier()})
    for (const Ref<ModifierData>& modifier : SnapshotOf(*list))
      if (modifier->Type() == modifierType && !modifier->IsPermanent()) DisableModifier(list, modifier->ID());
}

// The faction list is shared by both controllers, so only the players' one clears it; the enemies'
// would otherwise take it from the players. Listeners of _onModifierReset run last and find the
// lists cleared.
void ModifierController::ClearModifier() {
  DisableAll(ActiveModifier());
  if (_isControllerForAlly) DisableAll(FactionModifier());
  _onModifierReset();
}

// Undoes in reverse order of adding, so a modifier that built on an earlier one goes before it: A,
// B, C are removed as C, B, A.
void ModifierController::DisableAll(Ref<VariableModifiers> list) {
  List<Ref<ModifierData>> modifiers = SnapshotOf(*list);
  modifiers.Reverse();
  for (const Ref<ModifierData>& modifier : modifiers) DisableModifier(list, modifier);
}

// Triggers.

template <class Trigger, class... Subject>
void ModifierController::Dispatch(Trigger trigger, const Subject&... subject) {
  // GetAllActiveModifier returns a list of its own, so a trigger may add or remove modifiers. One
  // added during the pass waits for the next trigger; one removed during it still gets this one.
  // The subject comes first and the controller last, as in OnEnterStage(stage, controller).
  for (const Ref<ModifierData>& modifier : GetAllActiveModifier()) ((*modifier).*trigger)(subject..., this);
}

// The old tank's modifiers are undone before the trigger is passed on, so it reaches only what is
// held after the reset. On the enemies' side that includes the factions' modifiers, which
// ClearModifier leaves there.
void ModifierController::OnTankChanged() {
  ClearModifier();
  OnTankInitialized();
}

void ModifierController::OnTankInitialized() { Dispatch(&ModifierData::OnTankInitialized); }

void ModifierController::OnEnterStage(Ref<GameStage> stage) { Dispatch(&ModifierData::OnEnterStage, stage); }

void ModifierController::OnEnterCurrentStage() {
  if (const Ref<GameStage> stage = GameStageManager::currentActiveStage()) OnEnterStage(stage);
}

void ModifierController::OnTankModifierActivated(Ref<ModifierOnTankController> tankModifier) {
  Dispatch(&ModifierData::OnTank, tankModifier);
}

void ModifierController::OnBattleStart() {
  const List<Ref<ModifierData>> modifiers = GetAllActiveModifier();
  // Must come before the loop: OnBattleStart may register new battle-only listeners, and dropping
  // them afterwards would remove those too.
  for (const Signal& signal : GetAllSignalListener()) signal->RemoveBattleOnlyListener();
  for (const Ref<ModifierData>& modifier : modifiers) {
    modifier->OnBattleStart(this);
    modifier->UpdateModStats(this, false, false);
  }
  // Set after the pass, so the first controller to start runs its modifiers before the flag turns
  // true. The flag is shared, so the second one's modifiers already find it set.
  zuEventMonitor::IsNowBattle = true;
}

// An item with hidden info reaches neither modifiers nor listeners. For the others the modifiers
// go first, so listeners meet the projectile as the modifiers left it, including listeners
// registered during that pass.
void ModifierController::OnAllyShot(Shot itemData) {
  if (itemData->GetIsInfoHidden()) return;
  Dispatch(&ModifierData::OnAllyShot, itemData);
  ListenerOnOwnTankShoot->ExecuteEffectOnProjectile(itemData);
}

void ModifierController::OnEnemyShot(Shot itemData) {
  if (itemData->GetIsInfoHidden()) return;
  Dispatch(&ModifierData::OnEnemyShot, itemData);
  ListenerOnOpposingTankShoot->ExecuteEffectOnProjectile(itemData);
}

void ModifierController::OnAllyCreateProjectile(Shot itemData) {
  if (!itemData->GetIsInfoHidden()) Dispatch(&ModifierData::OnAllyCreateProjectile, itemData);
}

void ModifierController::OnEnemyCreateProjectile(Shot itemData) {
  if (!itemData->GetIsInfoHidden()) Dispatch(&ModifierData::OnEnemyCreateProjectile, itemData);
}

// Hits are passed on without the hidden-info test that shots and created projectiles go through.
void ModifierController::OnAllyGetShot(Shot itemData) {
  Dispatch(&ModifierData::OnAllyGetShot, itemData);
  ListenerOnOwnTankGetShot->ExecuteEffectOnProjectile(itemData);
}

void ModifierController::OnEnemyGetShot(Shot itemData) {
  Dispatch(&ModifierData::OnEnemyGetShot, itemData);
  ListenerOnOpposingTankGetShoot->ExecuteEffectOnProjectile(itemData);
}

// Monster events are not split by side: both controllers hear each one and run their own
// modifiers.
void ModifierController::OnMonsterSpawned(Ref<EnemyBehaviour> enemy) {
  Dispatch(&ModifierData::OnMonsterSpawned, enemy);
  ListenerOnMonsterSpawned->ExecuteEffectOnMonster(enemy);
}

void ModifierController::OnMonsterKilled(Ref<EnemyBehaviour> enemy) {
  Dispatch(&ModifierData::OnMonsterKilled, enemy);
  ListenerOnMonsterKilled->ExecuteEffectOnMonster(enemy);
}

void ModifierController::OnBattleEnd() {
  // Dropped before the modifiers hear of the end, so nothing they set off in OnBattleEnd can wake
  // a battle-only listener.
  for (const Signal& signal : GetAllSignalListener()) signal->RemoveBattleOnlyListener();
  Dispatch(&ModifierData::OnBattleEnd);
  zuEventMonitor::IsNowBattle = false;
}

void ModifierController::UpdateModsStatus() {
  for (const Ref<ModifierData>& modifier : GetAllActiveModifier()) modifier->UpdateModStats(this, false, false);
}

// The battle as this side sees it.

Ref<VariableModifiers> ModifierController::ActiveModifier() const {
  return _isControllerForAlly ? VariableGetter::GetAllyActiveModifier() : VariableGetter::GetEnemyActiveModifier();
}

// The same list for both sides. A faction modifier added through one controller gets OnAdded from
// that one only, yet both controllers pass triggers on to it.
Ref<VariableModifiers> ModifierController::FactionModifier() const {
  return ModifierExtension::GetActiveFactionModifiers();
}

// The own modifiers come first, then the factions' that are not among them, so one held in both
// lists runs once per trigger: own A, B and factions' B, C give A, B, C.
List<Ref<ModifierData>> ModifierController::GetAllActiveModifier() const {
  List<Ref<ModifierData>> modifiers = SnapshotOf(*ActiveModifier());
  for (const Ref<ModifierData>& power : FactionModifier()->Modifiers())
    if (power && !modifiers.Contains(power)) modifiers.Add(power);
  return modifiers;
}

Ref<TankData> ModifierController::OwnTankData() const {
  return _isControllerForAlly ? TankData::GetAllyTank() : TankData::GetEnemyTank();
}

// TankData's flag asks for the enemies' tank, hence the negation: the enemies' controller asking
// for its own armor passes true.
Ref<IntVariable> ModifierController::TankArmor(bool own) const { return TankData::GetTankArmor(!IsPlayersSide(own)); }

Ref<IntVariable> ModifierController::TankHealth(bool own) const { return TankData::GetTankHealth(!IsPlayersSide(own)); }

Ref<IntVariable> ModifierController::TankMaxHealth(bool own) const {
  return TankData::GetTankMaxHealth(!IsPlayersSide(own));
}

Ref<GameEventTankShoot> ModifierController::ShootEvent(bool own) const {
  return IsPlayersSide(own) ? VariableGetter::GetEventAllyShoot() : VariableGetter::GetEventEnemyShoot();
}

Ref<GameEventTankShoot> ModifierController::GetShotEvent(bool own) const {
  return IsPlayersSide(own) ? VariableGetter::GetEventTankAllyGetShot() : VariableGetter::GetEventTankEnemyGetShot();
}

Ref<GameEventItemResInstanceData> ModifierController::SpawnProjectileEvent(bool own) const {
  return IsPlayersSide(own) ? VariableGetter::GetEventAllyCreateProjectile()
                            : VariableGetter::GetEventEnemyCreateProjectile();
}

// The override counts for the players alone, and only when it is set; the enemies always get the
// default.
std::string ModifierController::OwnFallbackProjectileID() const {
  const std::string changed = FailedItemIDOverrideVariable()->Value();
  return _isControllerForAlly && !changed.empty() ? changed : FailedItemIDVariable()->Value();
}

// For effects.

void ModifierController::TrackAppliedEffect(Ref<ModifierData>, Ref<ModifierEffect> appliedEffect) {
  // Stays true from the first tracked effect on, even when the list is empty again;
  // RemoveAllModifierEffect relies on that. The effect is stored without its modifier, so look-ups
  // go by effect alone.
  _hasTracked = true;
  _appliedEffects.Add(appliedEffect);
}

void ModifierController::RemoveModifierEffect(Ref<ModifierData> data, Ref<ModifierEffect> removedEffect) {
  if (_appliedEffects.Contains(removedEffect)) removedEffect->ExecuteEffectRemoved(data, this);
}

// Unlike RemoveModifierEffect it does not ask whether this effect was tracked. It takes the entry
// out before undoing the effect.
void ModifierController::RemoveAllModifierEffect(Ref<ModifierData> data, Ref<ModifierEffect> removedEffect) {
  if (!_hasTracked) return;
  _appliedEffects.Remove(removedEffect);
  removedEffect->ExecuteEffectRemoved(data, this);
}

// Counts belong to the pair, so the same effect under two modifiers is counted separately. Callers
// take a negative index to mean no activation this frame.
int ModifierController::IndexOfActivations(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect) const {
  return _activatedEffectThisFrame.FindIndex(
      [&](const Activations& entry) { return entry.modifier == modifierData && entry.effect == modifierEffect; });
}

void ModifierController::NotifyEffectActivated(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect) {
  const int index = IndexOfActivations(modifierData, modifierEffect);
  if (index < 0)
    _activatedEffectThisFrame.Add({modifierData, modifierEffect, 1});
  else
    ++_activatedEffectThisFrame[index].count;
}

bool ModifierController::IsEffectTooOften(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect,
                                          int limit) const {
  const int index = IndexOfActivations(modifierData, modifierEffect);
  // The limit itself is still allowed: with a limit of 3, three activations give false and the
  // fourth gives true. OnLateUpdate clears the counts, so the effect can run again next frame.
  return index >= 0 && _activatedEffectThisFrame[index].count > limit;
}

ModifierController::Signal ModifierController::ListenerGeneric(Ref<GameEvent> gameEvent) {
  if (const Signal* known = _effectOnGenericEvents.Find(gameEvent)) return *known;
  const Signal signal = _effectOnGenericEvents.Add(gameEvent, NewSignal());
  // A disabled controller only keeps the signal in the map, and HearTriggers registers it on
  // enabling. Registering here as well would make each raise run the effects twice.
  if (_activeControllers->Contains(this))
    gameEvent->RegisterOnRaise({signal.Get(), &ModifierControllerSignalListener::ExecuteEffect});
  return signal;
}

// Resetting, battle-only clearing, removal with a modifier and stack counts all walk this list, so
// a new signal member must be added here. It is built anew on each call, so an effect may create a
// generic signal while a caller loops.
List<ModifierController::Signal> ModifierController::GetAllSignalListener() const {
  List<Signal> signals{ListenerOnOwnTankShoot,         ListenerOnOwnTankGetShot, ListenerOnOpposingTankShoot,
                       ListenerOnOpposingTankGetShoot, ListenerOnMonsterSpawned, ListenerOnMonsterKilled,
                       ListenerOnScrapSpawned};
  for (const auto& generic : _effectOnGenericEvents) signals.Add(generic.value);
  return signals;
}

// Adds up the registrations over all signals: two on the own tank's shots and one on a generic
// event give 3.
int ModifierController::GetEventListenerStackCountFromMod(Ref<ModifierData> data,
                                                          Ref<ModifierEffectListener> effect) const {
  int stack = 0;
  for (const Signal& signal : GetAllSignalListener())
    stack += signal->GetEffectRegisteredCountFromModifier(data, effect);
  return stack;
}

}  // namespace gearlock
