/*
 * Declares the card that shows one mission and reports clicks on itself. It shares ownership of
 * its item with the graph, so the item outlives a graph that is cleared before the card is
 * destroyed.
 */
#pragma once
#include "engine/math/Gradient.h"
#include "game/data/definitions/TreasureReward.h"
#include "game/tools/missiongraph/MissionBranchingItem.h"

namespace engine {
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class MissionBiome;
class MissionData;

/// The card of one mission in the graph.
class MissionBranchingItemView : public Component {
  ENGINE_CLASS(MissionBranchingItemView, Component)

 public:
  using ClickAction = Callback<void(Ref<MissionBranchingItemView>)>;

  static Color GetUnlockColor(ETrasureType unlockType);
  // Static, as is GetUnlockColor, since both depend only on what they are given and need no card.
  static std::string GetSectionInfo(const MissionBiome& sectionData);

  void Init(Shared<MissionBranchingItem> item, ClickAction onButtonClick);
  void SetDetailVisibility(bool isDetailVisible);
  // Needs the callback that Init stores.
  void ButtonClicked() { _onClickedAction(this); }

  const Shared<MissionBranchingItem>& DataItem() const { return dataItem; }
  Rectangle& rt() const;

 private:
  void ShowTexts(const MissionData& mission);
  void ShowRewards(const Ref<Image>& original, const List<TreasureReward>& rewards);
  void ShowDifficulty(int stars);
  void ShowHero(const MissionData& mission);
  void ShowSection(Image& marker, MissionBiome& section);
  // Empty if the mission has no faction limits.
  std::string FactionRequirements(const MissionData& mission) const;

  Ref<Label> missionName;
  Ref<Image> missionColor, priorityColor;
  List<Ref<Image>> biomesColor;  // each with three labels below it: a sign, the section's details, its shape
  // Templates that are hidden once their copies are made.
  Ref<Image> rewardImage, unlockBuyableImage, difficultyImage;  // copied for each
  Gradient difficultyGradient;
  Ref<Image> repeatableIcon;
  // Compared with a requirement's getter to tell how its limits are to be read. Either may be
  // unset.
  Ref<GameplayEventValueGetter> factionPowerGetter, factionMilestoneGetter;
  Ref<Label> factionPowerRequirementText, extraInfo, prevInfo, durationText, difficultyDistribution;
  // Indexed by priority; the last colour also serves higher ones.
  List<Color> priorityColors;
  // Shown only while the card is the chosen one. Empty entries are skipped.
  List<Ref<SceneObject>> detailObjects;

  Shared<MissionBranchingItem> dataItem;
  ClickAction _onClickedAction;
};

}  // namespace gearlock
