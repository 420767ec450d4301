#pragma once
#include "game/core/rules/ScriptableRules.h"

namespace gearlock {

struct FactionBuilding {
  std::string _prefabPath;
  ENGINE_STRUCT(FactionBuilding, _prefabPath)
};

/// What a faction brings to the world map once it is strong enough.
struct FactionPowerMilestone {
  List<ListRequirement> ListRequirements;
  std::string CutsceneTriggered;
  std::string _factionEffect;  // a modifier's id
  // No rule depends on these at present.
  FactionBuilding Building;
  int _targetSection = 0;
  ENGINE_STRUCT(FactionPowerMilestone, ListRequirements, CutsceneTriggered, Building, _factionEffect, _targetSection)

  const std::string& FactionEffect() const { return _factionEffect; }
  bool IsFactionPowerEffectValid() const;
};

class FactionData : public DataAsset {
  ENGINE_CLASS(FactionData, DataAsset)

 public:
  const std::string& GetID() const { return Name(); }
  std::string GetImage() const { return "Sprite_" + GetID(); }
  /// In the player's language.
  std::string GetName() const;
  Color GetColor() const { return FactionColor; }
  const std::string& HomeBiome() const { return _homeBiome; }
  bool Unlocked() const;

  Color FactionColor, MilestoneColor;
  List<FactionPowerMilestone> Milestones;
  List<std::string> FactionMemberIds;            // no rule depends on them at present
  List<std::string> FactionMilestoneFlags;       // a saved flag for each milestone
  List<std::string> FactionMilestoneKeyMission;  // a mission id for each milestone

 private:
  void CheckContent(ContentFaults& faults) const override;

  std::string _factionName, _factionDescription;  // text ids
  std::string _homeBiome;
  Ref<ScriptableRules> _unlockRule;
};

}  // namespace gearlock
