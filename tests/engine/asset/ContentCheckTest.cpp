#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/asset/ContentCheck.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class CheckedLamp : public Component {
  ENGINE_CLASS(CheckedLamp, Component)

  Ref<SceneObject> bulb;
  std::string hum;
  float watts = 0;
};
DESCRIBE(CheckedLamp) {
  FIELDS(bulb, hum, watts);
  REQUIRED(bulb);
  SOUND_IDS(hum);
}

using Files = std::vector<std::pair<std::string, std::string>>;

/// Without the folder's name.
std::vector<std::string> FaultsOf(const Files& files) {
  static int count = 0;
  const std::string folder = fmt::format("{}content-{}-{}", testing::TempDir(), getpid(), ++count);
  std::filesystem::create_directories(folder + "/sounds");
  for (const auto& [name, text] : files) {
    std::filesystem::create_directories(std::filesystem::path(folder + "/" + name).parent_path());
    std::ofstream(folder + "/" + name) << text;
  }
  TestGame game({.contentFolder = folder});
  std::vector<std::string> faults = CheckContent();
  for (std::string& fault : faults)
    for (size_t at; (at = fault.find(folder + "/")) != fault.npos;) fault.erase(at, folder.size() + 1);
  std::filesystem::remove_all(folder);
  return faults;
}

std::string Svg(const std::string& body) { return "<svg width=\"9\" height=\"9\">\n" + body + "</svg>"; }

}  // namespace

TEST(ContentCheck, NamesEachFaultWithFileAndLine) {
  const struct {
    Files files;
    std::vector<std::string> faults;
  } cases[] = {
      {{{"templates/A.json", "{\n\"components\": { \"CheckedLamp\": {} } }"}},
       {"templates/A.json:2: CheckedLamp \"A\": bulb must be set"}},
      {{{"templates/A.json", R"({ "components": { "CheckedLamp": { "bulb": ".", "hum": "Humm" } } })"}},
       {"templates/A.json:1: CheckedLamp \"A\": there is no sound \"Humm\""}},
      {{{"templates/A.json", R"({ "components": { "GameTextLektReplacer": { "textId": "helo" } } })"},
        {"texts/Languages/English.txt", "hello,Hello"}},
       {"templates/A.json:1: GameTextLektReplacer \"A\": there is no text \"helo\""}},
      {{{"layers.json", R"({ "names": ["Default"], "sorting": ["Sky", "Default"] })"},
        {"templates/A.json", R"({ "components": { "SpriteRenderer": { "sortingLayer": "Sky" } } })"},
        {"templates/B.json", R"({ "components": { "SpriteRenderer": { "sortingLayer": "Skye" } } })"}},
       {"templates/B.json:1: SpriteRenderer \"B\": there is no sorting layer \"Skye\""}},
      {{{"data/A.json",
         R"({ "Bell": "GameEvent", "Verdict": "GameEventBool", "Lesson": { "class": "TutorialData", "_datas": [
                             { "ForceEndOnEvent": ["Bell", "Verdict_True", "Bell_True"] } ] },
                             "Ding": { "class": "SingleAudioData", "TriggerList": ["Bel", "Verdict"] } })"}},
       {"data/A.json:1: TutorialData \"Lesson\": there is no channel \"Bell_True\"",
        "data/A.json:3: SingleAudioData \"Ding\": there is no channel \"Bel\""}},
      {{{"templates/A.json",
         "{ \"components\": { \"Lamb\": {},\n\"CheckedLamp\": { \"bulb\": \".\",\n\"wats\": 1 } } }"}},
       {"templates/A.json:1: there is no component class \"Lamb\"",
        "templates/A.json:3: CheckedLamp has no field \"wats\""}},
      {{{"templates/A.json", R"({ "components": { "Animator": {} }, "children": [ { "name": "Head" } ] })"},
        {"data/C.json", R"({ "Nod": { "class": "AnimationClip", "length": 1, "keys": { "Head": { "position.y": [0, 1] },
                             "Haed": { "position.y": [0, 1] } } } })"}},
       {"data/C.json:2: Nod: no animator has an object at \"Haed\""}},
      // A gap may be left for whoever builds on the template, who then has to fill it.
      {{{"templates/A.json", R"({ "components": { "CheckedLamp": {} } })"},
        {"scenes/S.json", R"({ "objects": [ { "template": "A", "components": { "CheckedLamp": { "bulb": "." } } },
                                            { "template": "A" } ] })"}},
       {"scenes/S.json:2: CheckedLamp \"A\": bulb must be set"}},
      // One for each template in a folder, built on it and named like it.
      {{{"templates/Door/Oak.json", "{}"},
        {"templates/Lit.json", R"({ "forEach": "Door", "components": { "CheckedLamp": {} } })"}},
       {"templates/Lit.json:1: CheckedLamp \"Oak\": bulb must be set"}},
      {{{"scenes/S.json", R"({ "objects": [ { "name": "Yeti", "components": { "EnemyBehaviour": {} } } ] })"}},
       {"scenes/S.json:1: EnemyBehaviour \"Yeti\": guests would see another kind: name it like its template in "
        "\"Enemy\""}},
      {{{"data/A.json", R"({ "Idle": "EnemyState" })"}},
       {"data/A.json:1: EnemyState \"Idle\": nothing could kill an enemy in it: it has to answer the signal \"Die\""}},
      {{{"texts/Languages/English.txt", "A-name,A\nA-desc,A"},
        {"sprites/Modifiers/A.svg", Svg("")},
        {"data/Game/Variable/Global/A.json", R"({ "Database_Relic": "RelicDatabase" })"},
        {"data/Game/Variable/Treasure/A.json", R"({ "Treasure_Global": "UnlockableRewardDatabase" })"},
        {"data/Game/Variable/Modifiers/Type/A.json",
         R"({ "A": { "class": "ModifierData", "_type": "Mod", "iconName": "A", "IsDraftable": true } })"}},
       {"data/Game/Variable/Modifiers/Type/A.json:1: ModifierData \"A\": missing in "
        "Variable/AllData/Variable_All_Relics, from which it is won",
        "data/Game/Variable/Modifiers/Type/A.json:1: ModifierData \"A\": missing in what unlocks it: "
        "Variable/Startstate/Variable_Starting_Relics at once, the chest Variable/Treasure/Treasure_Global "
        "(data/Game/Variable/Treasure/A.json:1), or Variable/Global/Database_Relic "
        "(data/Game/Variable/Global/A.json:1) "
        "with a mission that offers it"}},
      // A section of a mission, and a shot.
      {{{"data/Game/Variable/Global/A.json", R"({ "Database_Tank": "TankVariableDatabase" })"},
        {"data/Missions/A.json", R"({ "Errand": { "class": "MissionSingle", "Mission": {
          "_forceUnlockReward": [{ "_type": "Enemy", "_name": "Wasp" }], "Biomes": [
          { "_biomeType": { "Value": "swamp" }, "_overrideBoss": { "Value": "Moth" }, "_stageModifiersOnBoss": ["Haze"] } ] } } })"},
        {"sprites/Projectiles/Dart.svg", Svg("")},
        {"data/B.json",
         R"({ "Dart": { "class": "ItemResourceData", "TankSpriteName": "Dart", "MidAirSpriteName": "Drat" } })"}},
       {"data/B.json:1: ItemResourceData \"Dart\": there is no projectile's drawing \"Drat\"",
        "data/Missions/A.json:1: MissionData \"\": there is no tank \"Wasp\"",
        "data/Missions/A.json:3: MissionBiome \"\": there is no landscape \"swamp\"",
        "data/Missions/A.json:3: MissionBiome \"\": there is no modifier \"Haze\"",
        "data/Missions/A.json:3: MissionBiome \"\": there is no tank \"Moth\""}},
      {{{"data/A.json", R"({ "Moor": { "class": "BiomeVariable", "BiomeMonsterData": [{ "_monsterId": "Yeti" }] } })"}},
       {"data/A.json:1: BiomeVariable \"Moor\": there is no boarder \"Yeti\""}},
      {{{"data/Game/Variable/Global/A.json", R"({ "Database_Relic": "RelicDatabase" })"},
        {"data/Game/Variable/Modifiers/Pools/A.json",
         R"({ "Machines": { "class": "StringsVariable", "Values": ["Clam"] } })"}},
       {"data/Game/Variable/Global/A.json:1: RelicDatabase \"Database_Relic\": Variable/Modifiers/Pools/Machines "
        "(data/Game/Variable/Modifiers/Pools/A.json:1) names \"Clam\", which no modifier is called"}},
      {{{"sprites/A.svg", Svg("<g><rect/>")}}, {"sprites/A.svg:2: </svg> closes nothing that is open"}},
      {{{"sprites/A.svg", Svg("<rect x=\"1/>")}}, {"sprites/A.svg:2: <rect> is malformed"}},
      {{{"sprites/A.svg", Svg("<use/>\n<text>a</text>\n<g clip-path='url(#a)'\nfilter='url(#b)'/>")}},
       {"sprites/A.svg:2: <use> is not drawn", "sprites/A.svg:3: <text> is not drawn",
        "sprites/A.svg:4: \"clip-path\" is not drawn", "sprites/A.svg:5: \"filter\" is not drawn"}},
      {{{"sprites/A.svg", Svg("<!-- <use> --><g><path d='M0 0'/></g>")}}, {}},
  };
  for (const auto& one : cases) EXPECT_EQ(FaultsOf(one.files), one.faults) << one.files.back().second;
}
