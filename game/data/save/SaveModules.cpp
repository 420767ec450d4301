/*
 * Carries saved documents between the store and the game's data assets. Apply puts a loaded
 * document into its asset, or a starting state where the module has one; Collect reads the asset
 * back as the document to write; Listen hands the asset's change notice to Watch. The assets hold
 * the data, apart from the unknown ids that the module for id lists keeps itself. CheckIsSaveEmpty
 * judges what Apply has left in the asset, so it belongs after it.
 */
#include "game/data/save/SaveModules.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/CharacterData.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/HeroVariable.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTreasureVariable.h"

namespace gearlock {

DESCRIBE(SaveDataFactionPower) { OPERATIONS(OnMissionFinished, ApplyFactionReward); }
DESCRIBE(SaveDataGlobalButtonMapping) {}
DESCRIBE(SaveDataGlobalEnemyDiscovery) {}
DESCRIBE(SaveDataGlobalEnginePiece) {}
DESCRIBE(SaveDataGlobalExpedition) {}
DESCRIBE(SaveDataGlobalFlag) {}
DESCRIBE(SaveDataGlobalMapPiece) {}
DESCRIBE(SaveDataGlobalProgression) {}
DESCRIBE(SaveDataGlobalSetting) {}
DESCRIBE(SaveDataGlobalShop) { OPERATIONS(ReduceAllItemTimer); }
DESCRIBE(SaveDataGlobalStringIntegers) {
  FIELDS(_variable);
  OPERATIONS(ForceAddNewData);
}
DESCRIBE(SaveDataGlobalStrings) { FIELDS(_idKind, _startingVariable, _unlockedVariable); }
DESCRIBE(SaveDataGlobalTreasure) {}

namespace {

using Saved = SaveGameExtension;

// The replacement is a default-constructed document, which need not be blank: SettingData brings
// its own defaults, such as a volume of 0.7.
template <class Document>
Document OrEmpty(std::optional<Document> stored) {
  return stored ? std::move(*stored) : Document();
}

// Engines and biomes are each saved with their pieces. Of the two lists a missing one is left out.
using IdList = Ref<SaveGameStringsVariable>;

// SetBothViews sends no notice, so filling a list on load neither reaches Watch nor starts the
// check for complete engines or biomes.
void Fill(const IdList& list, const List<std::string>& ids) {
  if (list) list->SetBothViews(ids);
}

// Reads the saved view, which also holds the ids that become usable only with the next load.
List<std::string> SavedIds(const IdList& list) { return list ? list->UnlockedData : List<std::string>(); }

/// For the next load, if all of its pieces have been found.
template <class Piece>
void UnlockIfComplete(SaveGameStringsVariable& wholes, const std::string& id, const SaveGameStringsVariable& found,
                      const List<Piece>& pieces, std::string Piece::*pieceId) {
  // IsUnlocked looks at the saved view, so pieces found for the next load count already. With
  // pieces A and B, finding A leaves the whole locked and finding B unlocks it. An empty list of
  // pieces lacks none and counts as complete.
  const bool lacksOne = pieces.Any([&](const Piece& piece) { return !found.IsUnlocked(piece.*pieceId); });
  // Unlock would notify again for an id that is saved but not yet usable, so completed wholes are
  // skipped here.
  if (!lacksOne && !wholes.IsUnlocked(id)) wholes.Unlock(id, false);
}

}  // namespace

// Faction power

void SaveDataFactionPower::Apply(std::optional<List<StringIntPair>> stored) {
  // The three factions start at 0 only when nothing was stored; a stored list is taken as it is,
  // even an empty one.
  SaveGameFactionPowerVariable::Get()->Values =
      stored.value_or(List<StringIntPair>{{"Faction_Red", 0}, {"Faction_Blue", 0}, {"Faction_Green", 0}});
}
List<StringIntPair> SaveDataFactionPower::Collect() const { return SaveGameFactionPowerVariable::Get()->Values; }
void SaveDataFactionPower::Listen() { Watch(SaveGameFactionPowerVariable::Get()->OnUpdate); }

void SaveDataFactionPower::OnMissionFinished(bool isWinning) {
  if (isWinning) ApplyFactionReward();
}

// Reads the rewards of whichever mission is current at the time of the call, so it has to run
// before another mission takes its place.
void SaveDataFactionPower::ApplyFactionReward() {
  Logger::Log("FACTION POWER SET");
  for (const FactionReward& reward : MissionData::Current().factionRewards)
    SaveGameFactionPowerVariable::Get()->AddFactionPower(reward.faction->GetID(), reward.powerGained);
}

// Key bindings

void SaveDataGlobalButtonMapping::Apply(std::optional<List<ButtonMappingData>> stored) {
  Saved::GetButtonMappingSave()->Values = OrEmpty(stored);
}
List<ButtonMappingData> SaveDataGlobalButtonMapping::Collect() const { return Saved::GetButtonMappingSave()->Values; }
void SaveDataGlobalButtonMapping::Listen() { Watch(Saved::GetButtonMappingSave()->OnUpdate); }

// With no bindings nothing is written, yet afterSave still runs, so whatever waits for this save
// can go on.
void SaveDataGlobalButtonMapping::Save(Callback<void()> afterSave) {
  if (Collect().IsEmpty()) return afterSave();
  DocumentModule::Save(afterSave);
}

// Tanks

void SaveDataGlobalEnemyDiscovery::Apply(std::optional<List<Shared<TankDiscoveryData>>> stored) {
  SaveGameTankDiscoveryVariable& tanks = *SaveGameTankDiscoveryVariable::Get();
  // Replaces the whole list, so it has to come before the tanks are granted below.
  tanks.SetData(OrEmpty(stored));
  // The default tank is granted only when there is no stored document, the bonus tanks on every
  // load. A tank added to the bonus list thus also reaches players with an older save. Parts
  // already held are not added twice.
  if (!stored) tanks.NoteGainTank(TankVariable::DefaultTankID, false);
  for (const std::string& bonus : tanks.BonusUnlockedTank()) tanks.NoteGainTank(bonus, false);
}
List<Shared<TankDiscoveryData>> SaveDataGlobalEnemyDiscovery::Collect() const {
  return SaveGameTankDiscoveryVariable::Get()->DiscoveryData();
}
void SaveDataGlobalEnemyDiscovery::Listen() { Watch(SaveGameTankDiscoveryVariable::Get()->OnUpdate); }

// Engines

void SaveDataGlobalEnginePiece::Apply(std::optional<EngineSaveData> stored) {
  // Engines come first and pieces second, as in Collect. A new player gets the starting engines
  // whole, with no pieces listed as found.
  if (!stored) stored = {StartingEngines()->Values, {}};
  Fill(Saved::GetUnlockedEngineParts(), stored->EnginePieceDatas);
  Fill(Saved::GetUnlockedEngines(), stored->EngineDatas);
}
EngineSaveData SaveDataGlobalEnginePiece::Collect() const {
  return {SavedIds(Saved::GetUnlockedEngines()), SavedIds(Saved::GetUnlockedEngineParts())};
}
void SaveDataGlobalEnginePiece::Listen() {
  const IdList engines = Saved::GetUnlockedEngines(), parts = Saved::GetUnlockedEngineParts();
  if (engines) Watch(engines->OnUpdate);
  if (parts) Watch(parts->OnUpdate);
  // The handler dereferences both lists unchecked, so it is attached only when both exist. An
  // engine it unlocks sends its own notice through engines->OnUpdate, which is watched above.
  if (engines && parts) parts->OnUpdate += {this, &Self::UnlockCompleteEngines};
}

// The id in the notice goes unused: each engine is tested again, so no lookup from a piece to its
// engine is needed.
void SaveDataGlobalEnginePiece::UnlockCompleteEngines(const std::string&) {
  for (const EngineData& data : EngineDatabase::Get()->Engines())
    UnlockIfComplete(*Saved::GetUnlockedEngines(), data.EngineID, *Saved::GetUnlockedEngineParts(), data.Parts,
                     &EnginePartData::PartID);
}

// Expedition

void SaveDataGlobalExpedition::Apply(std::optional<ExpeditionData> stored) {
  SaveGameExpedition::Get()->SetData(stored);
}
ExpeditionData SaveDataGlobalExpedition::Collect() const { return SaveGameExpedition::Get()->Data(); }
void SaveDataGlobalExpedition::Listen() { Watch(SaveGameExpedition::Get()->OnUpdate); }

// Flags

void SaveDataGlobalFlag::Apply(std::optional<List<StringDoublePair>> stored) {
  Saved::GetGameFlags()->Values = OrEmpty(stored);
}
List<StringDoublePair> SaveDataGlobalFlag::Collect() const { return Saved::GetGameFlags()->Values; }
void SaveDataGlobalFlag::Listen() { Watch(Saved::GetGameFlags()->OnUpdate); }

// Biomes

void SaveDataGlobalMapPiece::Apply(std::optional<BiomeSaveData> stored) {
  // A missing document leaves both lists empty here; the starting biomes come from
  // CheckIsSaveEmpty.
  const BiomeSaveData data = OrEmpty(stored);
  Fill(Saved::GetUnlockedMapPieces(), data.MapPieceDatas);
  Fill(Saved::GetUnlockedBiomes(), data.BiomeDatas);
}
BiomeSaveData SaveDataGlobalMapPiece::Collect() const {
  return {SavedIds(Saved::GetUnlockedBiomes()), SavedIds(Saved::GetUnlockedMapPieces())};
}
void SaveDataGlobalMapPiece::Listen() {
  const IdList biomes = Saved::GetUnlockedBiomes(), pieces = Saved::GetUnlockedMapPieces();
  if (biomes) Watch(biomes->OnUpdate);
  if (pieces) Watch(pieces->OnUpdate);
  if (biomes && pieces) pieces->OnUpdate += {this, &Self::UnlockCompleteBiomes};
}

// Covers more than an empty list: if the save names only biomes that the database no longer has,
// the starting biomes replace them in both views. One surviving biome is enough to leave the list
// alone. The found pieces are not touched.
void SaveDataGlobalMapPiece::CheckIsSaveEmpty() {
  const IdList biomes = Saved::GetUnlockedBiomes();
  if (!biomes) return;
  // Without a biome that still exists no mission would be offered.
  const auto isUnlocked = [&](const BiomeData& biome) { return biomes->Exist(biome.BiomeID); };
  if (!MapPieceDatabase::Get()->Biomes().Any(isUnlocked)) biomes->SetBothViews(StartingBiomes()->Values);
}

// Works like UnlockCompleteEngines, with biomes as the wholes.
void SaveDataGlobalMapPiece::UnlockCompleteBiomes(const std::string&) {
  for (const BiomeData& biome : MapPieceDatabase::Get()->Biomes())
    UnlockIfComplete(*Saved::GetUnlockedBiomes(), biome.BiomeID, *Saved::GetUnlockedMapPieces(), biome.MapPieces,
                     &MapPieceData::PieceID);
}

// Progression

void SaveDataGlobalProgression::Apply(std::optional<ProgressionData> stored) {
  // Has to come first, as the next line takes the money out of the data set here.
  SaveGameProgression::Get()->SetData(stored);
  // If the callback from Listen is already attached, it hands back the amount just loaded.
  // SetStockedMoney notifies only of a change, so that causes no needless update.
  MoneyRegulator::GetStockedMoneyVariable()->SetValue(SaveGameProgression::Get()->Data().StockedMoney);
}
ProgressionData SaveDataGlobalProgression::Collect() const { return SaveGameProgression::Get()->Data(); }
// Money takes a longer way than the other values: a change of the variable calls SetStockedMoney,
// whose notice then reaches Watch through OnUpdate.
void SaveDataGlobalProgression::Listen() {
  Watch(SaveGameProgression::Get()->OnUpdate);
  // Rewards and purchases write only the variable, which the next load overwrites.
  MoneyRegulator::GetStockedMoneyVariable()->SetOnValueChange(
      {this, [] { SaveGameProgression::Get()->SetStockedMoney(MoneyRegulator().GetStockedMoney()); }});
}

// Settings

void SaveDataGlobalSetting::Apply(std::optional<SettingData> stored) {
  // Values are checked here because the setters store whatever they are given. A stored SFX_Volume
  // of 3 becomes 0.7 before any listener sees it. SetData notifies, so listeners hear of the
  // loaded settings.
  SaveGameSettingVariable::Get()->SetData(OrEmpty(stored).Sensible());
}
SettingData SaveDataGlobalSetting::Collect() const { return SaveGameSettingVariable::Get()->Data(); }
void SaveDataGlobalSetting::Listen() { Watch(SaveGameSettingVariable::Get()->OnUpdate); }

// Research station

void SaveDataGlobalShop::Apply(std::optional<List<Shared<ShopItem>>> stored) {
  List<Shared<ShopItem>> items = OrEmpty(stored);
  // ReduceTimer and FindItem dereference each item unchecked, so null entries must not get into
  // the asset.
  items.RemoveWhere([](const Shared<ShopItem>& item) { return !item; });
  // Tests for a missing document, not for an empty list, so a stored empty shop stays empty. Each
  // starting item becomes a new record, unseen and with its timer at 0; sharing the record would
  // let SeeItem and SetTimer change the starting asset.
  if (!stored)
    for (const Shared<ShopItem>& starting : StartingShop()->Values) items.Add(Make<ShopItem>(starting->Item));
  SaveGameShopVariable::Get()->Values = items;
}
List<Shared<ShopItem>> SaveDataGlobalShop::Collect() const { return SaveGameShopVariable::Get()->Values; }
void SaveDataGlobalShop::Listen() { Watch(SaveGameShopVariable::Get()->OnUpdate); }

// Counts by id

Ref<SaveGameStringIntegersVariable> SaveDataGlobalStringIntegers::Variable() const {
  // The asset's name is a member, so one class can serve several sets of counts, each with its own
  // asset.
  return LoadData<SaveGameStringIntegersVariable>("Variable/Gamestate/" + _variable);
}
void SaveDataGlobalStringIntegers::Apply(std::optional<Map<std::string, int>> stored) {
  // Loading brings the two views together: a count saved as 5 while the run still saw 4 is 5 in
  // both afterwards.
  Variable()->UnlockedData = Variable()->PlaythroughData = OrEmpty(stored);
}
Map<std::string, int> SaveDataGlobalStringIntegers::Collect() const { return Variable()->UnlockedData; }
void SaveDataGlobalStringIntegers::Listen() { Watch(Variable()->OnUpdate); }

// Raises only the saved count; the current run goes on seeing its old value until the next load.
void SaveDataGlobalStringIntegers::ForceAddNewData(const std::string& idName) { Variable()->Add(idName, false); }

// Lists of ids

Ref<SaveGameStringsVariable> SaveDataGlobalStrings::Variable() const {
  return LoadData<SaveGameStringsVariable>("Variable/Gamestate/" + _unlockedVariable);
}
// Splits the stored ids: those that still resolve go to the asset, the rest are kept aside so that
// the game never meets an id without data.
void SaveDataGlobalStrings::Apply(std::optional<List<std::string>> stored) {
  List<std::string> known;
  // Without this a second load would add to the ids left from the first, and Collect would write
  // them all.
  _unknownIds.Clear();
  for (const std::string& id : OrEmpty(stored)) (Exists(id) ? known : _unknownIds).Add(id);
  Variable()->SetBothViews(known);
}

// Puts the unknown ids back, so saving doesn't lose them and they work again once their data
// exists. From a stored A, B, C with B unknown, the asset gets A and C, and Collect returns A, C,
// B.
List<std::string> SaveDataGlobalStrings::Collect() const {
  List<std::string> ids = Variable()->UnlockedData;
  ids.AddRange(_unknownIds);
  return ids;
}

// Each kind has its own place to look. A Character with id X is sought at
// Variable/Characters/Character_X, a Hero at Variable/Hero/X. Any accepts all ids, so nothing is
// set aside for it.
bool SaveDataGlobalStrings::Exists(const std::string& id) const {
  switch (_idKind) {
    case IdKind::Any:
      return true;
    case IdKind::Character:
      return LoadData<CharacterData>("Variable/Characters/Character_" + id) != nullptr;
    case IdKind::Hero:
      return LoadData<HeroVariable>("Variable/Hero/" + id) != nullptr;
    case IdKind::NPC:
      return NPCData::Get(id) != nullptr;
    case IdKind::Tank:
      return TankVariable::Get(id) != nullptr;
    case IdKind::Projectile:
      return VariableGetter::GetProjectileDatabase()->GetAllData().Contains(id);
    case IdKind::Relic:
      return RelicDatabase::FindModifier(id) != nullptr;
  }
  return false;
}

void SaveDataGlobalStrings::Listen() { Watch(Variable()->OnUpdate); }

// Without the name of a starting list there is nothing to fall back on. The list also counts as
// empty when all stored ids were unknown; the player then gets the starting ids, while the unknown
// ones stay aside and are still saved.
void SaveDataGlobalStrings::CheckIsSaveEmpty() {
  if (_startingVariable.empty() || !Variable()->PlaythroughData.IsEmpty()) return;
  Variable()->SetBothViews(LoadData<StringsVariable>("Variable/Startstate/" + _startingVariable)->Values);
}

// Chests

void SaveDataGlobalTreasure::Apply(std::optional<List<StringIntPair>> stored) {
  // Written straight into Values, so loading sends no notice.
  Saved::GetOpenedChests()->Values = OrEmpty(stored);
}
List<StringIntPair> SaveDataGlobalTreasure::Collect() const { return Saved::GetOpenedChests()->Values; }
void SaveDataGlobalTreasure::Listen() { Watch(Saved::GetOpenedChests()->OnUpdate); }

}  // namespace gearlock
