/*
 * Declares the modules that move the game's data between saved documents and the running game.
 * Every module derives from DocumentModule with its document type as the argument, and SAVES gives
 * it the same three overrides. Apply receives an optional, so a missing document can be told from
 * an empty one, while Collect is const and so can't change the module's own fields. SAVES is
 * undefined again at the end and doesn't reach the files that include this one.
 */
#pragma once
#include "game/core/util/Pairs.h"
#include "game/data/save/DocumentModule.h"
#include "game/data/save/SaveGameButtonMapping.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

// A declaration is enough for these two, since they are used here only as the target of a Ref.
class SaveGameStringIntegersVariable;
class SaveGameStringsVariable;

// Declares the three operations of a DocumentModule.
#define SAVES(...)                                        \
  void Apply(std::optional<__VA_ARGS__> stored) override; \
  __VA_ARGS__ Collect() const override;                   \
  void Listen() override

class SaveDataFactionPower : public DocumentModule<List<StringIntPair>> {
  ENGINE_CLASS(SaveDataFactionPower, DocumentModule)
  SAVES(List<StringIntPair>);

 public:
  void OnMissionFinished(bool isWinning);
  /// Pays out the power that the current mission promises.
  void ApplyFactionReward();
};

// The other modules here keep the inherited Save.
class SaveDataGlobalButtonMapping : public DocumentModule<List<ButtonMappingData>> {
  ENGINE_CLASS(SaveDataGlobalButtonMapping, DocumentModule)
  SAVES(List<ButtonMappingData>);

 public:
  /// An empty list leaves the stored one in place.
  void Save(Callback<void()> afterSave) override;
};

class SaveDataGlobalEnemyDiscovery : public DocumentModule<List<Shared<TankDiscoveryData>>> {
  ENGINE_CLASS(SaveDataGlobalEnemyDiscovery, DocumentModule)
  SAVES(List<Shared<TankDiscoveryData>>);
};

// Both lists travel in one document, so a single Collect or Apply covers the engines together with
// their parts.
struct EngineSaveData {
  List<std::string> EngineDatas, EnginePieceDatas;
  ENGINE_STRUCT(EngineSaveData, EngineDatas, EnginePieceDatas)
};

/// Also unlocks an engine when its last part is found.
class SaveDataGlobalEnginePiece : public DocumentModule<EngineSaveData> {
  ENGINE_CLASS(SaveDataGlobalEnginePiece, DocumentModule)
  SAVES(EngineSaveData);
  ASSET(StringsVariable, StartingEngines, "Variable/Startstate/Variable_Starting_Engines");

  void UnlockCompleteEngines(const std::string& newPart);
};

class SaveDataGlobalExpedition : public DocumentModule<ExpeditionData> {
  ENGINE_CLASS(SaveDataGlobalExpedition, DocumentModule)
  SAVES(ExpeditionData);
};

// The type is a list of pairs, so it doesn't by itself keep a name from occurring twice, as the
// map of SaveDataGlobalStringIntegers does.
class SaveDataGlobalFlag : public DocumentModule<List<StringDoublePair>> {
  ENGINE_CLASS(SaveDataGlobalFlag, DocumentModule)
  SAVES(List<StringDoublePair>);
};

struct BiomeSaveData {
  List<std::string> BiomeDatas, MapPieceDatas;
  ENGINE_STRUCT(BiomeSaveData, BiomeDatas, MapPieceDatas)
};

/// Also unlocks a biome when its last map piece is found.
class SaveDataGlobalMapPiece : public DocumentModule<BiomeSaveData> {
  ENGINE_CLASS(SaveDataGlobalMapPiece, DocumentModule)
  SAVES(BiomeSaveData);
  ASSET(StringsVariable, StartingBiomes, "Variable/Startstate/Variable_Starting_Biomes");

  void UnlockCompleteBiomes(const std::string& newPiece);

 public:
  void CheckIsSaveEmpty() override;
};

class SaveDataGlobalProgression : public DocumentModule<ProgressionData> {
  ENGINE_CLASS(SaveDataGlobalProgression, DocumentModule)
  SAVES(ProgressionData);
};

class SaveDataGlobalSetting : public DocumentModule<SettingData> {
  ENGINE_CLASS(SaveDataGlobalSetting, DocumentModule)
  SAVES(SettingData);
};

class SaveDataGlobalShop : public DocumentModule<List<Shared<ShopItem>>> {
  ENGINE_CLASS(SaveDataGlobalShop, DocumentModule)
  SAVES(List<Shared<ShopItem>>);
  ASSET(SaveGameShopVariable, StartingShop, "Variable/Startstate/Variable_Starting_Shop");

 public:
  // Works on the shared SaveGameShopVariable and touches no field of the module. The inline body
  // needs the complete type, so its header is included above.
  void ReduceAllItemTimer() { SaveGameShopVariable::Get()->ReduceTimer(); }
};

// The comma in Map<std::string, int> splits the argument of SAVES in two; the macro is variadic so
// that __VA_ARGS__ puts the type together again.
class SaveDataGlobalStringIntegers : public DocumentModule<Map<std::string, int>> {
  ENGINE_CLASS(SaveDataGlobalStringIntegers, DocumentModule)
  SAVES(Map<std::string, int>);

  Ref<SaveGameStringIntegersVariable> Variable() const;

  // A field and not a constant path like that of StartingShop, so each instance of this class can
  // stand for a different variable.
  std::string _variable;  // in "Variable/Gamestate"

 public:
  void ForceAddNewData(const std::string& idName);
};

class SaveDataGlobalStrings : public DocumentModule<List<std::string>> {
  ENGINE_CLASS(SaveDataGlobalStrings, DocumentModule)
  SAVES(List<std::string>);

  ENGINE_INNER_ENUM(IdKind, Any, Character, Hero, NPC, Tank, Projectile, Relic);

  Ref<SaveGameStringsVariable> Variable() const;
  // Const, so the test itself can't put an id into _unknownIds; that is left to the caller.
  bool Exists(const std::string& id) const;

  IdKind _idKind = IdKind::Any;
  List<std::string> _unknownIds;  // the game never sees them, but they stay in the save
  std::string _startingVariable;  // in "Variable/Startstate"; may be empty
  std::string _unlockedVariable;  // in "Variable/Gamestate"

 public:
  void CheckIsSaveEmpty() override;
};

class SaveDataGlobalTreasure : public DocumentModule<List<StringIntPair>> {
  ENGINE_CLASS(SaveDataGlobalTreasure, DocumentModule)
  SAVES(List<StringIntPair>);
};

#undef SAVES

}  // namespace gearlock
