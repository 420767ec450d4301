#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ItemResourceData;
class ModifierData;
class StringsVariable;
class TankAIVar;
class TankClass;
class WorldMapGridPatchData;

/// How a tank fights in one map section.
struct TankAI {
  std::string VariablePath;  // an author's note
  int _section = 0;
  Ref<TankAIVar> _AIVariable;
  List<std::string> _usedMODs;
  ENGINE_STRUCT(TankAI, VariablePath, _section, _AIVariable, _usedMODs)

  int Section() const { return _section; }
  Ref<TankAIVar> AIVariable() const { return _AIVariable; }
  List<std::string> UsedMODs() const { return _usedMODs; }
};

/// A piece of a tank that players collect. With all of them the tank is theirs.
struct TankPart {
  std::string _partID, _name, _desc, _partType;
  ENGINE_STRUCT(TankPart, _partID, _name, _desc, _partType)

  const std::string& PartID() const { return _partID; }
  const std::string& Type() const { return _partType; }
  std::string GetPartName(const std::string& tankName) const;
};

/// One tank, whether the players drive it or fight it. Its id is the asset's name.
class TankVariable : public DataAsset {
  ENGINE_CLASS(TankVariable, DataAsset)

 public:
  static inline const std::string DefaultTankID = "Roru Duvadorizez U";

  /// None for an unknown id.
  static Ref<TankVariable> Get(const std::string& tankName);
  static Ref<TankVariable> DefaultTank();

  const std::string& GetID() const { return Name(); }
  std::string GetName() const;
  std::string TankDisplayName() const { return GetName(); }
  std::string TankDisplayNameEnglish() const;
  /// Its place in the tank selection.
  float TankDatabaseID() const { return _tankDatabaseID; }
  const std::string& IconID() const { return _tankIcon; }
  const std::string& TankBossBGMType() const { return _tankBossBGMType; }
  const std::string& ExtraInfo() const { return _extraInfo; }
  Ref<gearlock::TankClass> TankClass() const { return _tankClass; }
  const List<std::string>& ValidBiome() const { return _validBiome; }
  Ref<WorldMapGridPatchData> GridPatchData() const { return _gridPatchData; }
  int StartingPlayerHealth() const { return startingHealthAsPlayer; }
  /// Stands for no opponent at all.
  bool IsEmpty() const { return PrefabName == "Empty Enemy"; }
  Ref<SceneObject> LoadPrefab() const;

  Ref<ModifierData> TankMachine() const { return _tankMachine; }
  List<std::string> TankMODs() const;
  // Ids of what beating it offers; one may be there several times.
  List<std::string> ProjectileDrops() const;
  List<std::string> ModDrops() const;
  List<std::string> MachineDrops() const;
  List<TankPart> GetParts() const { return _parts; }
  int GetPartsCount() const { return _parts.Count(); }

  List<Ref<ItemResourceData>> GetWeaknesses() const { return Weaknesses; }
  List<Ref<ItemResourceData>> GetImmunities() const { return Immunities; }
  // The upgrades of a listed projectile count as well.
  bool IsWeakToProjectile(Ref<ItemResourceData> projectile) const;
  bool IsResistToProjectile(Ref<ItemResourceData> projectile) const;

  // Among several that fit, chance decides.
  std::optional<TankAI> GetTankAI(int section) const { return PickAI(section, 0); }
  std::optional<TankAI> GetTankAIClosestToTargetDifficulty(int section) const;
  /// The highest section that has an AI, or -1.
  int GetHighestTankAI() const;
  /// Fills the gaps in TankProjectiles from ProjectileNames.
  void RecheckProjectiles();

  // Aids for authors.
  void UpdateName();
  int GetTankValue() const;
  std::string TankProjectilesInfo() const;

  std::string PrefabName;  // of a template in "Tanks"
  List<TankAI> AI;
  Color ColorPrimary, ColorAccent1, ColorAccent2;
  List<Ref<ItemResourceData>> TankProjectiles;  // what it fires as the opponent
  List<std::string> ProjectileNames;
  List<Ref<ItemResourceData>> Weaknesses, Immunities;
  List<Ref<ItemResourceData>> PlayerStartingProjectiles;

 private:
  void CheckContent(ContentFaults& faults) const override;

  ASSET(TankVariable, DefaultTankAsset, "Variable/Tank/Roru Duvadorizez U");

  std::optional<TankAI> PickAI(int section, int distance) const;
  int ModifierValueSum() const;
  float ProjectileValueSum() const;
  float AverageProjectileValue() const;

  float _tankDatabaseID = 0;
  std::string _tankName;  // a text id
  std::string _tankIcon;
  std::string _tankBossBGMType;  // empty for the usual music
  Ref<gearlock::TankClass> _tankClass;
  List<std::string> _validBiome;
  int startingHealthAsPlayer = 50;
  List<Ref<ModifierData>> _tankMOD;
  Ref<ModifierData> _tankMachine;
  List<Ref<StringsVariable>> _projectileDrops, _modDrops, _machineDrops;
  List<TankPart> _parts;
  std::string _extraInfo;
  Ref<WorldMapGridPatchData> _gridPatchData;

  // No rule depends on these at present.
  std::string _tankDescription;  // a text id
  List<std::string> _tankMachines;
  Ref<TankVariable> targetSwap;
};

/// Projectiles that authors hand to tanks together.
class TankProjectilePackVariable : public DataAsset {
  ENGINE_CLASS(TankProjectilePackVariable, DataAsset)

 public:
  struct PackProjectile {
    Ref<ItemResourceData> ProjectileData;
    float Chance = 0;
    ENGINE_STRUCT(PackProjectile, ProjectileData, Chance)
  };

  std::string PackName;
  float Chance = 0;
  List<PackProjectile> PackProjectiles;
};

}  // namespace gearlock
