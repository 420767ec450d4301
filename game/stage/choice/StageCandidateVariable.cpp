#include "game/stage/choice/StageCandidateVariable.h"

#include "engine/object/Describe.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/modifier/ModifierData.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"

namespace gearlock {

namespace {

bool AnyPasses(const List<StageRequirement>& requirements) {
  List<RequirementGroup> groups;
  for (const StageRequirement& group : requirements) groups.Add(group.Requirements);
  return GameplayEvent::IsMatch(groups);
}

bool ChangesLayout(const std::string& id) {
  const Ref<ModifierData> modifier = ModifierExtension::GetModifier(id);
  return modifier && modifier->IsChangeLayout;
}

}  // namespace

DESCRIBE(StageCandidateRequirementGroup) { FIELDS(ListRequirements, Priority); }

bool StageCandidateRequirementGroup::IsPickable() const { return AnyPasses(ListRequirements); }

bool StageCandidateData::IsPickable() const { return AnyPasses(UsedRequirements()); }

List<std::string> StageCandidateData::StagePickerModifier() const {
  List<std::string> ids;
  for (const StageRequirement& group : UsedRequirements())
    for (const GameplayEventRequirements& requirement : group.Requirements)
      if (requirement.ValueGetter == GlobalConstant::instance()->StageModifierGetter)
        ids.Add(requirement.AdditionalGetterInfo);
  return ids;
}

DESCRIBE(StageCandidateVariable) { FIELDS(Arena); }

static const NameKind stageNames("stage with template and data", [](std::string_view name) {
  return GameStage::LoadGameStage(std::string(name)) &&
         AssetStore::Load<GameStageData>(fmt::format("StageData/{}", name));
});

void StageCandidateVariable::CheckContent(ContentFaults& faults) const {
  for (const StageCandidateData& candidate : Arena)
    faults.ExpectName("stage with template and data", candidate.StageName);
}

StageCandidateData StageCandidateVariable::PickStage(const List<std::string>& ignoredStages,
                                                     const List<StringIntPair>& modifierPlayedCount,
                                                     bool& isResultOptimal) const {
  Candidates candidates = Arena;
  candidates.RemoveWhere([&](const StageCandidateData& stage) { return ignoredStages.Contains(stage.StageName); });
  if (candidates.IsEmpty()) {
    Logger::Log("Has played all stage");
    candidates = Arena;
  }
  FilterByRequirement(candidates);

  isResultOptimal = !candidates.IsEmpty();
  if (!isResultOptimal) {
    Logger::Log("Can't find any matchable stage");
    return RandomItem(Arena);
  }
  FilterBySmallestModifier(candidates, modifierPlayedCount);
  FilterByPriority(candidates);
  return RandomItem(candidates);
}

const StageCandidateData* StageCandidateVariable::GetStage(const std::string& stageName) const {
  const int index = Arena.FindIndex([&](const StageCandidateData& stage) { return stage.StageName == stageName; });
  return index < 0 ? nullptr : &Arena[index];
}

void StageCandidateVariable::FilterByRequirement(Candidates& candidates) {
  candidates.RemoveWhere([](const StageCandidateData& stage) { return !stage.IsPickable(); });
}

void StageCandidateVariable::FilterBySmallestModifier(Candidates& candidates,
                                                      const List<StringIntPair>& modifierPlayedCount) {
  if (modifierPlayedCount.IsEmpty()) return;
  std::optional<StringIntPair> least;
  for (const StageCandidateData& stage : candidates) {
    for (const std::string& id : stage.StagePickerModifier()) {
      const int index = modifierPlayedCount.FindIndex([&](const StringIntPair& played) { return played.x == id; });
      const int count = index < 0 ? 0 : modifierPlayedCount[index].y;
      if (ChangesLayout(id) && (!least || count < least->y)) least = {id, count};
    }
  }
  if (least)
    candidates.RemoveWhere(
        [&](const StageCandidateData& stage) { return !stage.StagePickerModifier().Contains(least->x); });
}

void StageCandidateVariable::FilterByPriority(Candidates& candidates) {
  int highest = std::numeric_limits<int>::min();
  for (const StageCandidateData& stage : candidates) highest = std::max(highest, stage.UsedPriority());
  candidates.RemoveWhere([&](const StageCandidateData& stage) { return stage.UsedPriority() < highest; });
}

}  // namespace gearlock
