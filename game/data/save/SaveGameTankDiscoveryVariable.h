#pragma once
#include "engine/data/SaveForm.h"
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEventString;
class ItemResourceData;
class TankVariable;

/// What the player has learnt and won of one tank.
class TankDiscoveryData : public Record {
 public:
  explicit TankDiscoveryData(std::string name = {}) : tankName(std::move(name)) {}

  std::string tankName;
  bool isTankEncountered = false;
  List<std::string> discoveredProjectile, discoveredImmunity, discoveredWeakness;  // ids of the most basic forms
  List<std::string> gainedPart;
  int totalDefeatedCount = 0;

  bool IsTankObtained() const;
  bool Obtainable() const { return PartCount() > 0; }
  void ListSaved(SaveForm& form);

 private:
  int PartCount() const;
};

/// The records of all tanks. Asking about a tank makes its record; an empty name changes nothing.
class SaveGameTankDiscoveryVariable : public DataAsset {
  ENGINE_CLASS(SaveGameTankDiscoveryVariable, DataAsset)

 public:
  ASSET(SaveGameTankDiscoveryVariable, Get, "Variable/Gamestate/Variable_State_Tank_Discovery");
  /// Stands for the tank without a name, and is never saved.
  static Shared<TankDiscoveryData> InvalidDiscoveryData();

  Chain<void()> OnUpdate;

  const List<Shared<TankDiscoveryData>>& DiscoveryData() const { return _discoveryDatas; }
  /// Tanks that every player owns.
  const List<std::string>& BonusUnlockedTank() const { return _bonusUnlockedTank; }
  void SetData(const List<Shared<TankDiscoveryData>>& discoveredData);
  void Clear() { _discoveryDatas.Clear(); }
  void TriggerOnChange() { OnUpdate(); }

  // True when it was news.
  bool NoteTankFiringProjectile(const std::string& tankName, Ref<ItemResourceData> projectileFired);
  bool NoteTankHitWithWeakness(const std::string& tankName, Ref<ItemResourceData> projectileHitting);
  bool NoteTankHitWithImmunity(const std::string& tankName, Ref<ItemResourceData> projectileHitting);
  bool NoteGainPart(const std::string& tankName, const std::string& partId);

  /// All of its parts. False for an unknown tank.
  bool NoteGainTank(const std::string& tankName, bool triggerChange);
  void NoteTankDefated(const std::string& tankName);
  void NoteTankEncountered(const std::string& tankName);

  bool IsTankEncountered(const std::string& tankName) { return GetTankDiscoveryData(tankName)->isTankEncountered; }
  Shared<TankDiscoveryData> GetTankDiscoveryData(const std::string& tankName);
  // Of the obtainable tanks that have a record.
  List<std::string> GetTankList(bool isUnlocked) const;
  Map<std::string, int> GetDictionaryTankNameToPartCount() const;

 private:
  ASSET(GameEventString, NewTankTrigger, "EventTrigger/SaveGame/Trigger_NewTank");

  bool NoteId(const std::string& tankName, List<std::string> TankDiscoveryData::* list, const std::string& id);

  List<Shared<TankDiscoveryData>> _discoveryDatas;
  List<std::string> _bonusUnlockedTank;
};

}  // namespace gearlock
