/*
 * Keeps a power value for each unlocked faction and converts between power and a position on the
 * scale of milestones. Having an entry is what makes a faction unlocked, even with a power of 0.
 * The conversions rely on ascending thresholds. Whether a milestone counts as reached comes from
 * the story flags, not from the power.
 */
#include "game/data/save/SaveGameFactionPowerVariable.h"

#include "game/data/definitions/FactionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/NamedValues.h"
#include "game/data/save/SaveGameFlagVariable.h"

namespace gearlock {

DESCRIBE(SaveGameFactionPowerVariable) {
  FIELDS(Values, _limit, _milestones);
  OPERATIONS(IsFactionUnlocked, UnlockFaction, AddFactionPower, SetFactionPower);
}

bool SaveGameFactionPowerVariable::IsFactionUnlocked(const std::string& factionID) const {
  return FindNamed(Values, factionID);
}

std::string SaveGameFactionPowerVariable::GetLeadingFactionID() const {
  return Values.IsEmpty() ? "" : std::ranges::max_element(Values, {}, &StringIntPair::y)->x;
}

int SaveGameFactionPowerVariable::GetFactionPower(const std::string& factionID) const {
  const StringIntPair* faction = FindNamed(Values, factionID);
  return faction ? faction->y : 0;
}

void SaveGameFactionPowerVariable::UnlockFaction(const std::string& factionID) {
  Values.Add({factionID, 0});
  OnUpdate();
}

void SaveGameFactionPowerVariable::AddFactionPower(const std::string& factionID, int addition) {
  StringIntPair* faction = FindNamed(Values, factionID);
  if (!faction) return;
  // Added in 64 bits, so that a huge addition cannot overflow before the clamp. With a limit of
  // 100, 90 plus 20 gives 100, and 10 minus 30 gives 0.
  faction->y = static_cast<int>(Clamp(int64_t{faction->y} + addition, 0, _limit));
  LogInfo(fmt::format("[ALL] update faction power save: {} : {}", factionID, faction->y));
  OnUpdate();
}

void SaveGameFactionPowerVariable::SetFactionPower(const std::string& factionID, int power) {
  StringIntPair* faction = FindNamed(Values, factionID);
  if (!faction) return;
  faction->y = Clamp(power, 0, _limit);
  OnUpdate();
}

float SaveGameFactionPowerVariable::GetMilestoneFromFactionPower(int factionPower) const {
  float milestone = 0;
  for (int i = 0; i < _milestones.Count(); ++i) {
    if (factionPower < _milestones[i]) continue;
    // With thresholds 10, 30 and 60, a power of 45 gets 1 for the first, 0.5 for the way from 30
    // to 60 and nothing for the third: 1.5. At 60 all three count in full, which makes 3.
    const bool isOnTheWay = i + 1 < _milestones.Count() && factionPower < _milestones[i + 1];
    milestone += isOnTheWay ? InverseLerp(_milestones[i], _milestones[i + 1], factionPower) : 1;
  }
  return milestone;
}

int SaveGameFactionPowerVariable::GetFactionPowerFromMilestone(float index) const {
  constexpr int outOfReach = 999;
  const auto threshold = [&](int i) {
    return static_cast<float>(i < _milestones.Count() ? _milestones[i] : outOfReach);
  };
  // The whole part picks the threshold below, the rest the way to the next. With 10, 30 and 60, an
  // index of 1.5 lies halfway between 30 and 60 and gives 45.
  const int whole = Clamp(FloorToInt(index), 0, _milestones.Count());
  return RoundToInt(Lerp(threshold(whole), threshold(whole + 1), index - static_cast<float>(whole)));
}

List<SaveGameFactionPowerVariable::Milestone> SaveGameFactionPowerVariable::GetMilestoneData(
    const std::string& faction) const {
  const Ref<FactionData> definition = FactionExtension::GetFaction(faction);
  if (!definition) return {};
  const List<std::string>& flags = definition->FactionMilestoneFlags;
  List<Milestone> milestones;
  // Flags and thresholds belong together by position, and the shorter list sets the end. An empty
  // flag drops its milestone without shifting the later ones.
  for (int i = 0; i < std::min(_milestones.Count(), flags.Count()); ++i)
    if (!flags[i].empty()) milestones.Add({_milestones[i], SaveGameExtension::GetGameFlags()->GetFlag(flags[i])});
  return milestones;
}

}  // namespace gearlock
