#pragma once
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

/// Passes when all of its requirements do.
struct StageRequirement {
  RequirementGroup Requirements;
  ENGINE_STRUCT(StageRequirement, Requirements)
};

/// Requirements and a priority that several candidates share.
class StageCandidateRequirementGroup : public DataAsset {
  ENGINE_CLASS(StageCandidateRequirementGroup, DataAsset)

 public:
  bool IsPickable() const;

  List<StageRequirement> ListRequirements;  // any one, or none at all
  int Priority = 0;
};

struct StageCandidateData {
  std::string StageName;                                 // of its data and its template in "StageData"
  Ref<StageCandidateRequirementGroup> RequirementGroup;  // takes the place of the next two
  List<StageRequirement> ListRequirements;
  int Priority = 0;
  ENGINE_STRUCT(StageCandidateData, StageName, RequirementGroup, ListRequirements, Priority)

  const List<StageRequirement>& UsedRequirements() const {
    return RequirementGroup ? RequirementGroup->ListRequirements : ListRequirements;
  }
  int UsedPriority() const { return RequirementGroup ? RequirementGroup->Priority : Priority; }
  bool IsPickable() const;
  /// The modifiers that its requirements ask the game's `StageModifierGetter` for.
  List<std::string> StagePickerModifier() const;
};

/// The stages among which a run's battles choose.
class StageCandidateVariable : public DataAsset {
  ENGINE_CLASS(StageCandidateVariable, DataAsset)

 public:
  using Candidates = List<StageCandidateData>;

  /// The result is not optimal when no candidate that is left met its requirements. `Arena` must not be empty.
  StageCandidateData PickStage(const List<std::string>& ignoredStages, const List<StringIntPair>& modifierPlayedCount,
                               bool& isResultOptimal) const;
  /// Null for a name that is no candidate.
  const StageCandidateData* GetStage(const std::string& stageName) const;

  static void FilterByRequirement(Candidates& candidates);
  /// Keeps the stages of the layout-changing modifier that was played least.
  static void FilterBySmallestModifier(Candidates& candidates, const List<StringIntPair>& modifierPlayedCount);
  static void FilterByPriority(Candidates& candidates);

  Candidates Arena;

 private:
  void CheckContent(ContentFaults& faults) const override;
};

}  // namespace gearlock
