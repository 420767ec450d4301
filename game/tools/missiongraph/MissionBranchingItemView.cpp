/*
 * Turns one graph item into a card. Init takes the item and the click callback, then writes the
 * texts and makes copies of template images for rewards and difficulty stars, while biome sections
 * use a fixed set of markers. The graph must be linked before that, because the notes and the
 * shortest time are read from the item once and not updated later. A click goes back to the owner
 * with the card itself, and the owner decides through SetDetailVisibility whose details are open.
 */
#include "game/tools/missiongraph/MissionBranchingItemView.h"

#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "game/data/definitions/BiomeVariable.h"
#include "game/data/definitions/DifficultyDistributionSettingVariable.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/tools/ToolWidgets.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"

namespace gearlock {

DESCRIBE(MissionBranchingItemView) {
  FIELDS(missionName, missionColor, priorityColor, biomesColor, rewardImage, unlockBuyableImage, difficultyImage,
         difficultyGradient, repeatableIcon, factionPowerGetter, factionMilestoneGetter);
  FIELDS(factionPowerRequirementText, extraInfo, prevInfo, durationText, difficultyDistribution, priorityColors,
         detailObjects);
  REQUIRED(missionName, missionColor, priorityColor, rewardImage, unlockBuyableImage, difficultyImage, repeatableIcon,
           factionPowerRequirementText, extraInfo, prevInfo, durationText, difficultyDistribution);
  REQUIRES(Rectangle, Image, Button);
}

namespace {

/// Factions are named after colours.
std::string InFactionColor(const std::string& faction, const std::string& text) {
  // A faction called "Faction_Red" gives the tag <color=red>, so the rest of the name has to be a
  // colour that the text markup knows.
  return "<color=" + ToLower(Replace(faction, "Faction_", "")) + ">" + text + "</color>";
}

std::string HoursAndMinutes(float minutes) {
  // The time stays infinite for a mission that no timed path reaches, and infinity cannot be
  // turned into a whole number. Otherwise 135.7 minutes become "2:15".
  if (!std::isfinite(minutes)) return "-";
  return FormatPattern("{0}:{1}", FloorToInt(minutes) / 60, FloorToInt(minutes) % 60);
}

std::string NoteOf(const Ref<TankVariable>& tank) {
  // Brings its own line break, so callers can append it without checking whether there is a tank
  // or a note.
  return tank && !tank->ExtraInfo().empty() ? "<br>" + tank->ExtraInfo() : "";
}

}  // namespace

Rectangle& MissionBranchingItemView::rt() const { return *Find<Rectangle>(); }

// Meant for one call on a fresh copy of the card: the reward chips and stars it makes are not
// removed by another call.
void MissionBranchingItemView::Init(Shared<MissionBranchingItem> item, ClickAction onButtonClick) {
  SetActive(true);
  // Stored first, because ShowTexts and the mission reference read from it.
  dataItem = std::move(item);
  const MissionData& mission = *dataItem->missionSingle->Mission;
  ShowTexts(mission);
  repeatableIcon->SetActive(mission.IsRepeatable);
  ShowRewards(rewardImage, mission.ForceUnlockReward());
  ShowRewards(unlockBuyableImage, mission.UnlockBuyable());
  ShowDifficulty(mission.Difficulty());
  ShowHero(mission);
  // Priorities outside the list take the nearest end: with three colours, 7 uses the last and -1
  // the first. An empty list has no valid index, so the colour is then left as it is.
  if (!priorityColors.IsEmpty())
    priorityColor->SetColor(priorityColors[Clamp(mission.Priority, 0, priorityColors.Count() - 1)]);
  for (int i = 0; i < biomesColor.Count(); ++i) {
    // Spare markers are hidden. Sections beyond the number of markers are not shown.
    biomesColor[i]->SetActive(i < mission.Biomes.Count());
    if (i < mission.Biomes.Count()) ShowSection(*biomesColor[i], *mission.Biomes[i]);
  }

  _onClickedAction = std::move(onButtonClick);
  // Drops handlers already on the button, so that a click reports once.
  Find<Button>()->onClick.RemoveAll();
  Find<Button>()->onClick += {this, &Self::ButtonClicked};
  SetDetailVisibility(false);
}

void MissionBranchingItemView::SetDetailVisibility(bool isDetailVisible) {
  for (const Ref<SceneObject>& detail : detailObjects)
    if (detail) detail->SetActive(isDetailVisible);
}

void MissionBranchingItemView::ShowTexts(const MissionData& mission) {
  std::string name = dataItem->ShortName();
  for (const FactionReward& reward : mission.factionRewards) {
    // Gains from 1 up get a plus sign, and a loss brings its own minus: 2 gives "[+2]" and -1
    // gives "[-1]".
    const std::string power = FormatPattern("[{0}{1}]", reward.powerGained >= 1 ? "+" : "", reward.powerGained);
    name += "<b>" + InFactionColor(reward.faction->Name(), power) + "</b>";
  }
  missionName->SetText(name);

  std::string notes;
  for (const std::string& note : dataItem->prevInfos)
    if (!note.empty()) notes += note + " | ";
  prevInfo->SetText(notes);
  extraInfo->SetText(mission.ExtraInfo);

  const auto distribution = mission.OverrideDifficultyDistribution();
  difficultyDistribution->SetText(distribution ? distribution->Name() : "");
  // The first line is the mission's own length, the second the shortest total time until it is
  // done, counted along the graph.
  durationText->SetText(GeneralText(mission.ExpectedMinutePlayTime()) + "<br>" +
                        HoursAndMinutes(dataItem->minimumMinutesPlayTimeUntilThisMissionCompleted));
  factionPowerRequirementText->SetText(FactionRequirements(mission));
}

// Lists the faction limits of all requirement groups in one line, so it does not show which of
// them are alternatives. A plain range is in power; one in brackets was given in milestones and is
// converted to power, which makes the two comparable.
std::string MissionBranchingItemView::FactionRequirements(const MissionData& mission) const {
  const auto power = [](double milestone) {
    return SaveGameFactionPowerVariable::Get()->GetFactionPowerFromMilestone(static_cast<float>(milestone));
  };
  std::string text;
  for (const ListRequirement& group : mission.ListRequirements) {
    for (const GameplayEventRequirements& needs : group.requirements) {
      // The two faction getters may be unset, and a requirement without a getter would then match
      // them.
      if (!needs.ValueGetter) continue;
      const std::string& faction = needs.AdditionalGetterInfo;
      if (needs.ValueGetter == factionPowerGetter)
        text += InFactionColor(faction, FormatPattern("{0}-{1}", needs.Min, needs.Max)) + " ";
      else if (needs.ValueGetter == factionMilestoneGetter)
        text += "[" + InFactionColor(faction, FormatPattern("{0}-{1}", power(needs.Min), power(needs.Max))) + "] ";
    }
  }
  return text;
}

Color MissionBranchingItemView::GetUnlockColor(ETrasureType unlockType) {
  // clang-format off
  switch (unlockType) {
    case ETrasureType::Projectile: return Color::Blue();
    case ETrasureType::NPC:        return Color::Yellow();
    case ETrasureType::Enemy:      return Color::Red();
    case ETrasureType::Relic:      return Color::Cyan();
    case ETrasureType::Biome:      return Color::Green();
    // Types without a colour of their own still get a chip, in white.
    default:                       return Color::White();
  }
  // clang-format on
}

// Makes one chip for each reward and uses the original only as a pattern. With no rewards nothing
// is left but the hidden original.
void MissionBranchingItemView::ShowRewards(const Ref<Image>& original, const List<TreasureReward>& rewards) {
  for (const TreasureReward& reward : rewards) {
    const Ref<Image> chip = CopyBeside(original);
    chip->SetColor(GetUnlockColor(reward.Type()));
    // The label is optional; without one the chip shows just its colour.
    if (const Ref<Label> label = chip->FindBelow<Label>(true)) {
      label->SetColor(Lighten(chip->GetColor(), 0.7f));
      label->SetActive(true);
      label->SetText(reward.Name());
    }
  }
  original->SetActive(false);
}

void MissionBranchingItemView::ShowDifficulty(int stars) {
  // The clamp is needed at both ends: the first star would ask for -1/7, and those after index 8
  // for more than 1.
  for (int i = 0; i < stars; ++i)
    CopyBeside(difficultyImage)->SetColor(difficultyGradient.Evaluate(Clamp01((i - 1) / 7.0f)));
  difficultyImage->SetActive(false);
}

void MissionBranchingItemView::ShowHero(const MissionData& mission) {
  const Ref<NPCData> hero = mission.Hero();
  if (hero) missionColor->SetColor(hero->HeroColor);
  // The card's background follows missionColor, so it has to come after the hero's colour is set.
  // Without a hero both build on the colour that missionColor already had.
  Find<Image>()->SetColor(Lighten(missionColor->GetColor(), 0.8f));
  const std::string name = hero ? hero->HeroName() : "";
  // Takes the first character and not the first byte: an initial such as "É" has two bytes in
  // UTF-8 and would be broken by a cut after one. An empty name is caught before its first byte is
  // read.
  SetCaption(*missionColor, name.empty() ? "" : name.substr(0, Utf8Length(name, 0)));
}

void MissionBranchingItemView::ShowSection(Image& marker, MissionBiome& section) {
  // A section without a set biome and one whose biome is not found look the same: grey with a
  // question mark.
  const Ref<BiomeVariable> biome = section.IsSetBiome() ? BiomeVariable::GetBiome(section.BiomeType()) : nullptr;
  marker.SetColor(biome ? biome->BiomeColor : Color::Gray());
  const Ref<WorldMapPCGSetting> shape = section.CustomSetting().PCGShapeSetting;
  // The order must match the labels below the marker. The shape shows only the part after its last
  // underscore, so "Shape_Wide_Ring" gives "Ring".
  const List<std::string> texts{biome ? "" : "?", GetSectionInfo(section),
                                shape ? Split(shape->Name(), "_").back() : ""};
  const List<Ref<Label>> labels = marker.GetObject().FindAllBelow<Label>(true);
  // Stops at the shorter list, so a marker with fewer labels shows just the first texts.
  for (int i = 0; i < std::min(labels.Count(), texts.Count()); ++i) labels[i]->SetText(texts[i]);
}

std::string MissionBranchingItemView::GetSectionInfo(const MissionBiome& sectionData) {
  std::string text;
  if (const Ref<WorldMapPCGSetting> shape = sectionData.CustomSetting().PCGShapeSetting) text += shape->Name() + "<br>";
  if (sectionData.IsOverrideUnlockedEnemiesExclusive()) text += "[ Exclusive ]<br>";
  for (const TankString& enemy : sectionData.OverrideUnlockedEnemies()) {
    const Ref<TankVariable> tank = TankVariable::Get(enemy.Value);
    // An enemy whose name finds no tank is still listed, in white and without a note.
    const std::string color = tank ? ColorToHex(Lighten(tank->ColorPrimary, 0.5f), false) : "ffffff";
    text += "<color=#" + color + ">" + enemy.Value + NoteOf(tank) + "</color><br><br>";
  }
  // A boss that is scaled up reads "< Name +1 >", one that ignores scaling "< Name >". An empty
  // name means no override and adds nothing.
  if (const std::string boss = sectionData.OverrideBoss().Value; !boss.empty())
    text +=
        "<br>< " + boss + (sectionData.IsIgnoreBossAIScaleUp() ? "" : " +1") + " >" + NoteOf(TankVariable::Get(boss));
  return text;
}

}  // namespace gearlock
