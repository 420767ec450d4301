#include "game/modifier/ModifierData.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/CopyName.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/SumRandom.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/StringsVariable.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/effects/TankValueEffects.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(ModifierData) {
  FIELDS(_tier, _type, _additionalPrice, _additionalResearchPrice, _additionalStartingMissionPrice, _MODStrengthValue,
         iconName, isGood, IsChangeLayout, IsCurse, _isPermanent, _isHidden, IsDraftable, HasExtraStackInfo,
         ExtraStackInfo, OneTimeUse, _buyableOnMissionStart, FirstTimeEffects, EffectFunctions, EnterStageEffects,
         TankInitializedEffects, AllyShotEffects, EnemyShotEffects, AllyCreateProjectile, EnemyCreateProjectile,
         AllyGetShotEffects, EnemyGetShotEffects, BattleStartEffects, BattleEndEffect, MonsterSpawnedEffects,
         MonsterKilledEffects, OnTankEffect, OnRemovedEffect, _needClearOnBattleStart);
}

void ModifierData::CheckContent(ContentFaults& faults) const {
  faults.ExpectText(RawName());
  faults.ExpectText(RawDescription());
  if (!AssetStore::Current().Index().Find("Modifiers/" + iconName))
    faults.Add("there is no drawing sprites/Modifiers/" + iconName + ".svg");

  const bool isMachine = _type == ModifierType::Machine;
  if (!isMachine && (!IsDraftable || IsCurse)) return;
  const auto isIn = [this](const std::string& list) {
    const auto ids = LoadData<StringsVariable>(list);
    return ids && ids->Values.Contains(Name());
  };
  const auto unlocksIt = [this](const TreasureReward& reward) { return reward.Name() == Name(); };

  const std::string pool = isMachine ? RelicDatabase::kMachinePool : RelicDatabase::kAllRelics;
  if (!isIn(pool)) faults.Add("missing in " + RelicDatabase::PlaceOf(pool) + ", from which it is won");
  if (!isIn(RelicDatabase::kStartingRelics) && !RelicDatabase::instance()->BuyableRelics().Contains(Name()) &&
      !UnlockableRewardDatabase::GetGlobalTreasure()->RewardList().Any(unlocksIt))
    faults.Add(fmt::format("missing in what unlocks it: {} at once, the chest {}, or {} with a mission that offers it",
                           RelicDatabase::PlaceOf(RelicDatabase::kStartingRelics),
                           RelicDatabase::PlaceOf("Variable/Treasure/Treasure_Global"),
                           RelicDatabase::PlaceOf("Variable/Global/Database_Relic")));
}

const ModifierTierData& ModifierData::GetTierData(int id) {
  const List<ModifierTierData>& tiers = GlobalConstant::instance()->ModifierTiersData;
  return tiers[std::max(0, tiers.FindIndex([&](const ModifierTierData& tier) { return tier.Id == id; }))];
}

Ref<ModifierData> ModifierData::LoadModifierByID(const std::string& id) { return RelicDatabase::FindModifier(id); }

List<Ref<ModifierData>> ModifierData::GetRandomWithRarity(const List<Ref<ModifierData>>& sourceList, int getCount) {
  SumRandom<Ref<ModifierData>> draw;
  for (const Ref<ModifierData>& modifier : sourceList)
    if (modifier) draw.Add({modifier, GetTierData(modifier->_tier).CommonalityPoint});
  return draw.Execute(getCount, true, true);
}

List<std::string> ModifierData::GetRandomWithRarity(const List<std::string>& sourceList, int getCount) {
  List<Ref<ModifierData>> modifiers;
  for (const std::string& id : sourceList) modifiers.Add(LoadModifierByID(id));
  List<std::string> drawn;
  for (const Ref<ModifierData>& modifier : GetRandomWithRarity(modifiers, getCount)) drawn.Add(modifier->Name());
  return drawn;
}

std::string ModifierData::ID() const { return OriginalName(Name()); }

std::string ModifierData::ModifierName() const {
  return GameTextManager::GetTextOr(RawName(), GameTextManager::kMissingName);
}

std::string ModifierData::ModifierEnglishName() const {
  std::string text;
  return GameTextManager::GetDefaultText(RawName(), text) ? text : GameTextManager::kMissingName;
}

std::string ModifierData::ModifierDescription() const {
  return GameTextManager::GetTextOr(RawDescription(), GameTextManager::kMissingName);
}

int ModifierData::Price() const { return std::max(0, GetTierData(_tier).BuyingPrice + _additionalPrice); }

int ModifierData::ResearchPrice() const {
  return std::max(0, GetTierData(_tier).ResearchPrice + _additionalResearchPrice);
}

int ModifierData::StartingMissionPrice() const {
  return GetTierData(_tier).StartingMissionPrice + _additionalStartingMissionPrice;
}

float ModifierData::GetDropChance(int section) const { return GetTierData(_tier).GetDropChance(section); }

float ModifierData::GetMerchantDisplayedChance(int section) const {
  return GetTierData(_tier).GetMerchantDisplayedChance(section);
}

int ModifierData::GetResearchDisplayedDuration() const { return GetTierData(_tier).ResearchDisplayDuration; }

int ModifierData::GetMaxHealthAddition() const {
  for (const Ref<ModifierEffect>& effect : FirstTimeEffects)
    if (const auto addition = effect.As<ModifierEffectTankMaxHealthAdd>()) return addition->HealthAdded();
  return 0;
}

ModifierData::Effects ModifierData::GetAllModifierEffects() const {
  Effects all;
  for (const Effects* list : {&FirstTimeEffects, &EffectFunctions, &EnterStageEffects, &TankInitializedEffects,
                              &AllyShotEffects, &EnemyShotEffects, &AllyCreateProjectile, &EnemyCreateProjectile,
                              &AllyGetShotEffects, &EnemyGetShotEffects, &BattleStartEffects, &BattleEndEffect,
                              &MonsterSpawnedEffects, &MonsterKilledEffects, &OnTankEffect, &OnRemovedEffect})
    ModifierEffect::Flatten(*list, all);
  return all;
}

List<Ref<GameEvent>> ModifierData::GetAllEventRequiredByMOD() const {
  List<Ref<GameEvent>> events;
  for (const Ref<ModifierEffect>& effect : GetAllModifierEffects()) events.AddRange(effect->EventForUpdateMODStats());
  events.RemoveWhere([](const Ref<GameEvent>& event) { return !event; });
  return events;
}

template <class Handler>
Ref<Handler> ModifierData::FindHandler(bool (Handler::*isUsed)() const) const {
  for (const Ref<ModifierEffect>& effect : GetAllModifierEffects())
    if (const Ref<Handler> handler = effect.As<Handler>(); handler && ((*handler).*isUsed)()) return handler;
  return {};
}

Ref<IModifierEffectBoolConditionHandler> ModifierData::TryGetBoolConditionHandler() const {
  return FindHandler(&IModifierEffectBoolConditionHandler::IsUsedAsBoolConditionHandler);
}

Ref<IModifierEffectConditionRangeHandler> ModifierData::TryGetRangeConditionHandler() const {
  return FindHandler(&IModifierEffectConditionRangeHandler::IsUsedAsRangeConditionHandler);
}

Ref<IModifierEffectCounterHandler> ModifierData::TryGetCounterHandler() const {
  return FindHandler(&IModifierEffectCounterHandler::IsUsedAsCounterHandler);
}

Ref<IModifierEffectStackHandler> ModifierData::TryGetStackHandler() const {
  return FindHandler(&IModifierEffectStackHandler::IsUsedAsStackHandler);
}

template <class EntryPoint, class... Subject>
void ModifierData::Run(const Effects& effects, EntryPoint entryPoint, Controller controller,
                       const Subject&... subject) {
  ModifierEffect::RunAll(effects, entryPoint, subject..., Ref(this), controller);
}

void ModifierData::OnAdded(Controller controller) {
  ClearValue(controller);
  Run(FirstTimeEffects, &ModifierEffect::ExecuteEffect, controller);
  UpdateModStats(controller, true, false);
}

void ModifierData::OnTankInitialized(Controller controller) {
  Run(TankInitializedEffects, &ModifierEffect::ExecuteEffect, controller);
}

void ModifierData::OnEnterStage(Ref<GameStage> stage, Controller controller) {
  Run(EnterStageEffects, &ModifierEffect::ExecuteEffectOnStage, controller, stage);
}

void ModifierData::OnTank(Ref<ModifierOnTankController> tankModifier, Controller controller) {
  Run(OnTankEffect, &ModifierEffect::ExecuteEffectOnModOnTank, controller, tankModifier);
}

void ModifierData::OnBattleStart(Controller controller) {
  if (_needClearOnBattleStart) ClearValue(controller);
  Run(BattleStartEffects, &ModifierEffect::ExecuteEffect, controller);
  if (HasExtraStackInfo) controller->OnModUpdateStack(this, ExtraStackInfo);
}

void ModifierData::OnAllyShot(Shot itemData, Controller controller) {
  Run(AllyShotEffects, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnEnemyShot(Shot itemData, Controller controller) {
  Run(EnemyShotEffects, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnAllyCreateProjectile(Shot itemData, Controller controller) {
  Run(AllyCreateProjectile, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnEnemyCreateProjectile(Shot itemData, Controller controller) {
  Run(EnemyCreateProjectile, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnAllyGetShot(Shot itemData, Controller controller) {
  Run(AllyGetShotEffects, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnEnemyGetShot(Shot itemData, Controller controller) {
  Run(EnemyGetShotEffects, &ModifierEffect::ExecuteEffectOnProjectile, controller, itemData);
}

void ModifierData::OnMonsterSpawned(Ref<EnemyBehaviour> spawnedMonster, Controller controller) {
  Run(MonsterSpawnedEffects, &ModifierEffect::ExecuteEffectOnMonster, controller, spawnedMonster);
}

void ModifierData::OnMonsterKilled(Ref<EnemyBehaviour> monsterKilled, Controller controller) {
  Run(MonsterKilledEffects, &ModifierEffect::ExecuteEffectOnMonster, controller, monsterKilled);
}

void ModifierData::OnBattleEnd(Controller controller) {
  Run(BattleEndEffect, &ModifierEffect::ExecuteEffect, controller);
}

void ModifierData::OnRemoved(Controller controller) {
  for (const Ref<ModifierEffect>& effect : GetAllModifierEffects()) controller->RemoveAllModifierEffect(this, effect);
  UpdateModStats(controller, false, true);
}

void ModifierData::ClearValue(Controller controller) {
  Run(GetAllModifierEffects(), &ModifierEffect::ClearValue, controller);
}

void ModifierData::UpdateModStats(Controller controller, bool isRegistering, bool isUnregistering) {
  for (const Ref<ModifierEffect>& effect : GetAllModifierEffects()) {
    effect->UpdateModStats(this, controller);
    for (const Ref<GameEvent>& event : effect->EventForUpdateMODStats()) {
      if (event && isRegistering) StartReporting(effect, event, controller);
      if (event && isUnregistering) StopReporting(effect, event, controller);
    }
  }
}

void ModifierData::StartReporting(Ref<ModifierEffect> effect, Ref<GameEvent> event, Controller controller) {
  const Callback<void()> report(controller.Get(), [=, data = Ref(this)] {
    // What the event tells of is counted only after it.
    controller->CallLater(0, {controller.Get(), [=] { effect->UpdateModStats(data, controller); }});
  });
  event->RegisterOnRaise(report);
  _reports.Add({controller, effect, event, report});
}

void ModifierData::StopReporting(Ref<ModifierEffect> effect, Ref<GameEvent> event, Controller controller) {
  _reports.RemoveWhere([&](const ReportOnEvent& entry) {
    if (entry.controller != controller || entry.effect != effect || entry.event != event) return false;
    event->UnregisterOnRaise(entry.report);
    return true;
  });
}

}  // namespace gearlock
