/*
 * Answers questions about one authored tank: its texts, drops, weaknesses, AI by section and rough
 * worth. AI lookups go through PickAI, which tests one distance from the wanted section at a time.
 * Projectiles are held both as references and as names, and RecheckProjectiles and UpdateName each
 * rebuild one list from the other. CheckContent reports ids that lead nowhere.
 */
#include "game/data/definitions/TankVariable.h"

#include "engine/object/ContentFaults.h"
#include "game/battle/ai/TankAIVar.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankClass.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(TankVariable) {
  FIELDS(_tankDatabaseID, PrefabName, _tankName, _tankIcon, _tankDescription, _tankBossBGMType, _tankClass, _validBiome,
         AI, ColorPrimary, ColorAccent1, ColorAccent2, TankProjectiles, ProjectileNames, Weaknesses, Immunities,
         startingHealthAsPlayer, PlayerStartingProjectiles, _tankMOD, _tankMachine, _tankMachines, targetSwap,
         _projectileDrops, _modDrops, _machineDrops, _parts, _extraInfo, _gridPatchData);
  TEXT_IDS(_tankName, _tankDescription);
  description.Names("landscape", "_validBiome", _validBiome);
}

DESCRIBE(TankProjectilePackVariable) { FIELDS(PackName, Chance, PackProjectiles); }

namespace {

// The greatest difference in sections at which an AI still counts as near.
constexpr int kFarthestAISection = 5;

// Joins the pools in order and keeps duplicates. Each entry of the list must be set, as none is
// skipped.
List<std::string> AllIds(const List<Ref<StringsVariable>>& pools) {
  List<std::string> ids;
  for (const Ref<StringsVariable>& pool : pools) ids.AddRange(pool->Values);
  return ids;
}

bool IsListedOrUpgraded(const List<Ref<ItemResourceData>>& listed, const std::string& id) {
  // Follows each listed projectile up its upgrades. If A is listed and becomes B, then C, the id
  // of C matches; if only C is listed, A does not. The list of seen forms ends a chain that loops
  // and cuts short one that joins a chain already walked.
  List<Ref<ItemResourceData>> seen;
  for (Ref<ItemResourceData> form : listed)
    for (; form && !seen.Contains(form); form = form->upgradableInto) {
      if (form->GetID() == id) return true;
      if (form->upgradableInto) seen.Add(form);
    }
  return false;
}

}  // namespace

std::string TankPart::GetPartName(const std::string& tankName) const {
  // Spaces are dropped to form the text id: the type "Left Wheel" looks up
  // "TankPart_LeftWheel-name". The tank's name then fills the pattern found there.
  return FormatPattern(GameTextManager::GetText("TankPart_" + Replace(_partType, " ", "") + "-name"), tankName);
}

Ref<TankVariable> TankVariable::Get(const std::string& tankName) {
  return TankVariableDatabase::instance()->Get(tankName);
}

// Registers the word "tank" for content checks, so that other assets, such as rewards and
// tutorials, can have their tank ids tested.
static const NameKind tankNames("tank",
                                [](std::string_view id) { return TankVariable::Get(std::string(id)) != nullptr; });

void TankVariable::CheckContent(ContentFaults& faults) const {
  if (!LoadPrefab()) faults.Add(fmt::format("there is no template \"Tanks/{}\"", PrefabName));
  for (const TankAI& section : AI)
    for (const std::string& modifier : section.UsedMODs()) faults.ExpectName("modifier", modifier);
  for (const std::string& projectile : ProjectileDrops()) faults.ExpectName("projectile", projectile);
  for (const auto& modifiers : {ModDrops(), MachineDrops()})
    for (const std::string& modifier : modifiers) faults.ExpectName("modifier", modifier);
}

Ref<TankVariable> TankVariable::DefaultTank() {
  // A missing default is only logged, and the caller still receives the empty reference.
  if (!DefaultTankAsset()) Logger::Log("DEFAULT TANK VALUE INVALID");
  return DefaultTankAsset();
}

std::string TankVariable::GetName() const { return GameTextManager::GetText(_tankName); }

std::string TankVariable::TankDisplayNameEnglish() const {
  std::string text;
  GameTextManager::GetDefaultText(_tankName, text);
  return text;
}

Ref<SceneObject> TankVariable::LoadPrefab() const { return AssetStore::Load<SceneObject>("Tanks/" + PrefabName); }

// Empty slots are skipped, so positions here need not match those in _tankMOD.
List<std::string> TankVariable::TankMODs() const {
  List<std::string> ids;
  for (const Ref<ModifierData>& modifier : _tankMOD)
    if (modifier) ids.Add(modifier->ID());
  return ids;
}

List<std::string> TankVariable::ProjectileDrops() const { return AllIds(_projectileDrops); }
List<std::string> TankVariable::ModDrops() const { return AllIds(_modDrops); }
List<std::string> TankVariable::MachineDrops() const { return AllIds(_machineDrops); }

bool TankVariable::IsWeakToProjectile(Ref<ItemResourceData> projectile) const {
  return IsListedOrUpgraded(Weaknesses, projectile->GetID());
}

bool TankVariable::IsResistToProjectile(Ref<ItemResourceData> projectile) const {
  return IsListedOrUpgraded(Immunities, projectile->GetID());
}

std::optional<TankAI> TankVariable::PickAI(int section, int distance) const {
  // Works on a copy, since the removal would otherwise strip the authored list.
  List<TankAI> fitting = AI;
  // Distance counts both ways: section 3 at distance 1 admits 2 and 4. The 64-bit difference
  // cannot overflow, whatever section is passed in.
  fitting.RemoveWhere([&](const TankAI& entry) { return std::abs(int64_t{entry.Section()} - section) != distance; });
  if (fitting.IsEmpty()) return std::nullopt;
  return RandomItem(fitting);
}

// Widens the distance step by step, so an exact match wins. For section 2 with entries at 0 and 7,
// distance 2 finds 0; with an entry at 8 alone, the search stops at 5 and finds none.
std::optional<TankAI> TankVariable::GetTankAIClosestToTargetDifficulty(int section) const {
  for (int distance = 0; distance <= kFarthestAISection; ++distance)
    if (std::optional<TankAI> entry = PickAI(section, distance)) return entry;
  return std::nullopt;
}

int TankVariable::GetHighestTankAI() const {
  // The test for an empty list must come first, because max_element would then give the end, which
  // cannot be read.
  return AI.IsEmpty() ? -1 : std::ranges::max_element(AI, {}, &TankAI::Section)->Section();
}

void TankVariable::RecheckProjectiles() {
  // Names and projectiles pair up by index, so lists of unequal length are left untouched.
  if (ProjectileNames.Count() != TankProjectiles.Count()) return;
  // Only empty slots are filled; a reference that is already set wins over its name.
  for (int i = 0; i < TankProjectiles.Count(); ++i)
    if (!TankProjectiles[i] && !ProjectileNames[i].empty())
      TankProjectiles[i] = VariableGetter::GetProjectileDatabase()->Get(ProjectileNames[i]);
}

// The reverse of RecheckProjectiles. An empty slot gets an empty name, which keeps the indices
// paired.
void TankVariable::UpdateName() {
  ProjectileNames.Clear();
  for (const Ref<ItemResourceData>& projectile : TankProjectiles)
    ProjectileNames.Add(projectile ? projectile->Name() : "");
}

int TankVariable::ModifierValueSum() const {
  int sum = 0;
  for (const Ref<ModifierData>& modifier : _tankMOD)
    if (modifier) sum += modifier->MODStrengthValue();
  return sum;
}

float TankVariable::ProjectileValueSum() const {
  float sum = 0;
  for (const Ref<ItemResourceData>& projectile : PlayerStartingProjectiles)
    if (projectile) sum += projectile->GetProjectileValue();
  return sum;
}

// The floor of 1 avoids a division by zero. Empty slots still count in the divisor: 10, 20 and an
// empty slot average 10.
float TankVariable::AverageProjectileValue() const {
  return ProjectileValueSum() / static_cast<float>(std::max(PlayerStartingProjectiles.Count(), 1));
}

// Modifiers count in full but projectiles by their average, so further projectiles of the same
// value do not raise the result.
int TankVariable::GetTankValue() const {
  return ToInt(static_cast<float>(ModifierValueSum()) + AverageProjectileValue());
}

std::string TankVariable::TankProjectilesInfo() const {
  return FormatPattern("total projectile value = {0} <average : {1}>\ntotal MOD value = {2}", ProjectileValueSum(),
                       AverageProjectileValue(), ModifierValueSum());
}

}  // namespace gearlock
