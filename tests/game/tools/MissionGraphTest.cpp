#include "engine/ui/Rectangle.h"
#include "game/tools/missiongraph/MissionBranchingScene.h"
#include "tests/game/tools/ToolScene.h"

namespace gearlock {

namespace {

int ColumnOf(const std::string& mission) {
  const auto card = SceneManager::FindFirst<MissionBranchingScene>()->CardOf("MQ-" + mission);
  return RoundToInt(card->rt().AnchoredPosition().x / (card->rt().Width() + 90));
}

/// With a group of requirements for each alternative.
void AddMission(const std::string& name, const List<std::string>& alternatives) {
  std::vector<std::string> groups;
  for (const std::string& required : alternatives)
    groups.push_back(R"({ "requirements": [{ "ValueGetter": "Game/Variable/GameplayEvent/Getter_MissionCompleted",
      "AdditionalGetterInfo": "MQ-)" +
                     required + "\" }] }");
  AssetStore::Current().AddData("Missions", "{ \"Mission_" + name + R"(": { "class": "MissionSingle",
    "Mission": { "ListRequirements": [)" + Join(groups, ",") +
                                                "] } } }");
}

TEST(MissionGraph, ShowsTheCampaignAndWhatItUnlocks) {
  ToolScene game;
  game.Open("MissionGraph");
  EXPECT_EQ(ColumnOf("ForestPatrol"), 0);
  EXPECT_EQ(ColumnOf("DukesToll"), std::max(ColumnOf("ColdForge"), ColumnOf("SeedVault")) + 1);
  EXPECT_TRUE(Shows("ForestPatrol<b><color=green>[+20]</color></b>"));

  EXPECT_FALSE(Shows("< Thornback"));
  game.Click("MQ-ForestPatrol");
  EXPECT_TRUE(Shows("< Thornback"));

  const auto rows = SceneManager::FindFirst<MissionBranchingScene>()->GetNPCInfo();
  EXPECT_TRUE(rows.Contains(std::pair<std::string, std::string>("Farthing", "MQ-LongSurvey")));
  game.Click("Merchants");
  EXPECT_TRUE(Shows("starting"));
}

TEST(MissionGraph, CopesWithRingsAndUnknownMissions) {
  ToolScene game;
  AddMission("RingIn", {"ForestPatrol", "RingOut", "Nowhere"});
  AddMission("RingOut", {"RingIn"});
  AddMission("Hen", {"Egg"});
  AddMission("Egg", {"Hen"});
  AddMission("Lost", {"Nowhere"});
  game.Open("MissionGraph");
  game.Click("Lay out");
  for (const auto& [mission, column] :
       {std::pair{"RingIn", 1}, {"RingOut", 2}, {"Hen", -2}, {"Egg", -2}, {"Lost", -2}}) {
    EXPECT_EQ(ColumnOf(mission), column) << mission;
    game.Click(std::string("MQ-") + mission);
  }
}

}  // namespace

}  // namespace gearlock
