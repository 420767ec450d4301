#pragma once
#include "game/core/rules/GameplayEventRequirements.h"

namespace gearlock {

class CutsceneData;
class FactionData;
class ItemResourceData;
class ModifierData;
class TankVariable;
class WorldMapGridPatchData;

struct NPCDialogueData {
  std::string cutsceneName;
  List<ListRequirement> ListRequirements;
  ENGINE_STRUCT(NPCDialogueData, cutsceneName, ListRequirements)

  bool IsValid() const;
};

/// Somebody whom the players meet: a hero who gives missions, a merchant or a mechanic.
class NPCData : public DataAsset {
  ENGINE_CLASS(NPCData, DataAsset)

 public:
  static Ref<NPCData> Get(const std::string& merchantID);

  const std::string& ID() const { return Asset::Name(); }
  /// In the player's language.
  std::string Name() const;
  std::string HeroName() const { return Name(); }
  const std::string& PortraitName() const { return _researchStationImageId; }
  const std::string& ResearchStationImageID() const { return _researchStationImageId; }
  const std::string& WorldImageID() const { return _worldImageId; }
  Ref<FactionData> factionAllignment() const;
  List<std::string> StartingModifiers() const;
  bool IsDiscovered() const;

  bool IsAMerchant() const { return _isEncounterableAsMechant; }
  /// A mechanic: one service and no shop.
  bool IsOneTimeService() const { return _isOneTimeService; }
  bool HasSellProjectilesService() const { return !_isOneTimeService && !SellProjectiles.IsEmpty(); }
  bool HasSellModifierService() const { return !_isOneTimeService && !SellModifier.IsEmpty(); }
  bool HasUpgradeProjectileService() const { return !_isOneTimeService && _hasUpgradeProjectileService; }
  bool HasDiscardService() const { return !_isOneTimeService && _hasDiscardService; }
  bool HasCursePurifierService() const { return !_isOneTimeService && _hasCursePurifierService; }
  bool HasHealService() const { return _isOneTimeService && _hasHealService; }
  bool HasUpgradeRandomService() const { return _isOneTimeService && _hasUpgradeRandomService; }
  bool IsSellProjectile(Ref<ItemResourceData> searchedProjectile) const {
    return SellProjectiles.Contains(searchedProjectile);
  }
  bool IsSellModifier(Ref<ModifierData> searchedModifier) const { return SellModifier.Contains(searchedModifier); }

  List<std::string> GetAllValidOpeningDialogueID() const;
  List<std::string> GetAllValidClosingDialogueID() const;
  // The id of a valid dialogue, by chance; empty when there is none.
  std::string GetOpeningDialogueIndex() const;
  std::string GetClosingDialogueIndex() const;
  // The cutscene of that id, as long as its dialogue is valid.
  Ref<CutsceneData> SetRandomOpeningDialogue(const std::string& index) const;
  Ref<CutsceneData> SetRandomClosingDialogue(const std::string& index) const;
  Ref<CutsceneData> GetRandomOpeningDialogue() const { return SetRandomOpeningDialogue(GetOpeningDialogueIndex()); }
  Ref<CutsceneData> GetRandomClosingDialogue() const { return SetRandomClosingDialogue(GetClosingDialogueIndex()); }
  void PreloadAllValidDialogue() const;

  std::string Faction = "-";
  List<NPCDialogueData> OpeningDialogues, ClosingDialogues;
  List<std::string> Biomes;  // where the world map may place them
  List<Ref<ItemResourceData>> SellProjectiles;
  List<Ref<ModifierData>> SellModifier;
  Ref<TankVariable> HeroTank;
  Color HeroColor;
  Ref<WorldMapGridPatchData> GridPatchData;

 private:
  void CheckContent(ContentFaults& faults) const override;

  std::string _name;  // a text id
  std::string _researchStationImageId, _worldImageId;
  bool _isEncounterableAsMechant = true;
  bool _isOneTimeService = false;
  bool _hasHealService = false;
  bool _hasUpgradeProjectileService = false;
  bool _hasUpgradeRandomService = false;
  bool _hasCursePurifierService = false;
  bool _hasDiscardService = false;
};

/// Whom the players are visiting.
class NPCDataVariable : public DataAsset {
  ENGINE_CLASS(NPCDataVariable, DataAsset)

 public:
  Ref<NPCData> value;
};

/// The hero chosen for the run.
class ActiveHeroData : public DataAsset {
  ENGINE_CLASS(ActiveHeroData, DataAsset)

 public:
  Ref<NPCData> ActiveHeroVariable;
};

}  // namespace gearlock
