/*
 * Turns names and player ids into asset paths and loads what lies there, and combines several
 * assets where one isn't enough. LoadData gets paths that start at Variable/, whereas
 * GetEventTrigger builds on TRIGGER_FOLDER, which already includes the leading Game/. Results that
 * depend on game state, such as the selected tank, the active modifiers and the default
 * projectile, are worked out anew at each call.
 */
#include "game/data/registry/VariableGetter.h"

#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/ExpectClass.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/StringsVariable.h"
#include "game/modifier/VariableModifiers.h"
#include "game/stage/hazards/DebuffHazardManager.h"
#include "game/story/cutscene/CutsceneData.h"

namespace gearlock {

namespace {

template <class T>
Ref<T> LoadOfPlayer(int id, std::string_view what) {
  // Id 2 with "Health" gives "Variable/Player/Player2Health". The id isn't checked against the
  // number of players.
  return LoadData<T>(fmt::format("Variable/Player/Player{}{}", id, what));
}

Ref<FloatVariable> LoadOfModifier(std::string_view modifierName, std::string_view what) {
  return LoadData<FloatVariable>(fmt::format("Variable/Modifiers/Object/Variable_{}_{}", modifierName, what));
}

}  // namespace

Ref<DataAsset> VariableGetter::LoadExpecting(const std::string& path, const Class& kind) {
  Ref<DataAsset> asset = AssetStore::Load<DataAsset>(path);
  // A missing asset skips the class check and is returned as none, so only an asset that exists
  // can fail it.
  if (asset) ExpectClass(*asset, kind);
  return asset;
}

Ref<GameEvent> VariableGetter::GetEventTrigger(const std::string& eventName) {
  return AssetStore::Load<GameEvent>(TRIGGER_FOLDER + "/" + eventName);
}

Ref<NPCData> VariableGetter::GetHero(const std::string& heroName) {
  return LoadData<NPCData>("Variable/NPC/" + heroName);
}

Ref<PlayerDataVariable> VariableGetter::GetPlayerData(int id) { return LoadOfPlayer<PlayerDataVariable>(id, "Data"); }

Ref<GameCharacterVariable> VariableGetter::GetPlayer(int id) {
  return LoadOfPlayer<GameCharacterVariable>(id, "GameChar");
}

Ref<IntVariable> VariableGetter::GetPlayerHealth(int id) { return LoadOfPlayer<IntVariable>(id, "Health"); }

Ref<IntVariable> VariableGetter::GetPlayerMaxHealth(int id) { return LoadOfPlayer<IntVariable>(id, "MaxHealth"); }

Ref<FloatVariable> VariableGetter::GetModifierDuration(const std::string& modifierName) {
  return LoadOfModifier(modifierName, "Duration");
}

Ref<FloatVariable> VariableGetter::GetModifierCooldown(const std::string& modifierName) {
  return LoadOfModifier(modifierName, "Cooldown");
}

Ref<DebuffHazardManager> VariableGetter::GetHazardManager(const std::string& buffName) {
  return AssetStore::Load<DebuffHazardManager>("TankBattle/Buffs/HazardManager/HazardManager_" + buffName);
}

Ref<TankVariable> VariableGetter::GetTankSelectionCurrent() {
  // The selection is stored as a name, so it has to be looked up before it is known whether such a
  // tank exists.
  const Ref<TankVariable> selected = TankVariable::Get(TankData::GetCurrentlySelectedTankNameVariable()->Value());
  return selected ? selected : TankVariable::DefaultTank();
}

List<Ref<ModifierData>> VariableGetter::GetAllActiveModifier() {
  List<Ref<ModifierData>> all = GetAllyActiveModifier()->Modifiers();
  // Players' modifiers A and B with faction modifiers B and C give A, B, C. Only the faction side
  // is checked, so a repeat within the players' own list stays.
  for (const Ref<ModifierData>& modifier : FactionExtension::GetFactionActiveModifier()->Modifiers())
    if (!all.Contains(modifier)) all.Add(modifier);
  return all;
}

Ref<StringsVariable> VariableGetter::GetCutsceneDatabase() {
  Ref<StringsVariable> names = CutsceneNames();
  // Without this, names from an earlier call would pile up. Values is edited directly here, so
  // OnChanged isn't raised.
  names->Values.Clear();
  for (const Ref<CutsceneData>& cutscene : AssetStore::LoadFolder<CutsceneData>("Cutscenes"))
    names->Values.Add(cutscene->Name());
  return names;
}

Ref<ItemResourceData> VariableGetter::GetTankAIDefaultProjectile() {
  // A non-empty override wins over the default name. The database then turns the chosen name into
  // the projectile's data.
  const std::string overridden = OverrideTrashName()->Value();
  return GetProjectileDatabase()->Get(overridden.empty() ? DefaultTrashName()->Value() : overridden);
}

Ref<DifficultyScaleSettingVariable> VariableGetter::GetDefaultDifficultyScaleSetting() {
  return DifficultyScaleSettingVariable::GetDefaultDifficultyScaleSetting();
}

}  // namespace gearlock
