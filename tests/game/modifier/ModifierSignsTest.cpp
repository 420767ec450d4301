// What players are told and shown of modifiers.
#include "engine/object/LayerMask.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/hud/Danger.h"
#include "game/battle/hud/Named.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/modifier/ModifiersInBattle.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct ModifierSigns : ModifiersInBattle {};

TEST_F(ModifierSigns, EveryModifierHasItsTextsAndItsOwnIcon) {
  for (const Ref<ModifierData>& modifier : Shipped()) {
    EXPECT_NE(modifier->ModifierName(), "!notFound") << modifier->ID();
    EXPECT_NE(modifier->ModifierDescription(), "!notFound") << modifier->ID();
    EXPECT_EQ(modifier->iconName, modifier->ID());
    EXPECT_TRUE(AssetStore::Current().Index().Find("Modifiers/" + modifier->iconName)) << modifier->ID();
  }
}

TEST_F(ModifierSigns, IconsFollowTheCoinsAndStayLitWithoutACondition) {
  Start({"LuckyFive", "Avarice", "LoneWolf"});
  std::map<std::string, bool> lit{{"LoneWolf", true}};
  const auto listening = Make<Record>();
  Ally()->OnModUpdateInEffect +=
      {listening.Get(), [&](Ref<ModifierData> modifier, bool isInEffect) { lit[modifier->ID()] = isInEffect; }};
  const struct {
    int coins;
    bool luckyFive, avarice;
  } cases[] = {{30, true, true}, {31, false, true}, {25, true, false}, {0, false, false}};
  for (const auto& [coins, luckyFive, avarice] : cases) {
    Money().SetValue(coins);
    EXPECT_EQ(lit["LuckyFive"], luckyFive) << coins;
    EXPECT_EQ(lit["Avarice"], avarice) << coins;
  }
  Fire("EmberShell");
  EXPECT_TRUE(lit["LoneWolf"]);
}

TEST_F(ModifierSigns, ALineBelowTheFloorTellsOfAChangedFloorAndGoesAgain) {
  Start({}, "Modifier_Portal");
  const SceneObject& line = *game.Get<SceneObject>("Floor plan").FindChild("Line");
  game.StepSeconds(2);
  EXPECT_TRUE(line.IsActiveSelf());
  EXPECT_EQ(line.FindChild("Title")->Find<Label>()->GetText(), "Portals");
  EXPECT_TRUE(line.FindChild("Icon")->Find<Image>()->GetSprite());
  game.StepSeconds(5);
  EXPECT_FALSE(line.IsActiveSelf());
}

TEST_F(ModifierSigns, IconsStayWhileOthersComeAndGo) {
  Start({"LoneWolf", "Grudge"});
  const auto icons = [] {
    Map<std::string, Ref<UIModIconOnBattleView>> shown;
    for (const auto& icon : SceneManager::FindAll<UIModIconOnBattleView>())
      if (icon->IsAlly() && icon->Figures().isShown) shown.Add(icon->Modifier()->ID(), icon);
    return shown;
  };
  game.StepSeconds(1);
  const Ref<UIModIconOnBattleView> kept = icons().Get("Grudge");
  ASSERT_TRUE(kept);
  Remove("LoneWolf");
  Add("Scavenger");
  game.StepSeconds(1);
  const auto now = icons();
  EXPECT_EQ(now.Count(), 2);
  EXPECT_TRUE(now.Get("Scavenger"));
  EXPECT_EQ(now.Get("Grudge"), kept);
}

TEST_F(ModifierSigns, EachIsNamedOnceInItsFirstBattle) {
  Start({"LoneWolf", "Grudge"});
  SetNamed("trouble-Asleep");  // stands in the same place
  const auto namesWithin = [&](int seconds) {
    SceneManager::Load("GameplayScene");
    List<std::string> names;
    for (int second = 0; second < seconds; ++second, game.StepSeconds(1)) {
      const Ref<SceneObject> sign = SceneManager::FindByName("Relic");
      if (!sign || !sign->IsActiveInHierarchy()) continue;
      const std::string text = PlainText(sign->FindChild("Text")->Find<Label>()->GetText());
      const std::string name = text.substr(0, text.find(':'));
      EXPECT_GT(text.size(), name.size() + 2) << "and what it does";
      if (names.IsEmpty() || names.Last() != name) names.Add(name);
    }
    return names;
  };
  EXPECT_EQ(namesWithin(24), (List<std::string>{"Lone Wolf", "Grudge"}));
  EXPECT_TRUE(namesWithin(18).IsEmpty());
}

TEST_F(ModifierSigns, ARelicThatHasBeenNamedIsNotToldAgainWhenItActs) {
  for (int battle = 0; battle < 2; ++battle) {
    Start({"LoneWolf"});
    game.StepSeconds(8);
    EXPECT_EQ(Bonus("Trash"), 2);
    game.StepSeconds(1);
    EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf()) << battle;
  }
}

TEST_F(ModifierSigns, WhatAnyOfThemDoesFitsItsLineInEveryLanguage) {
  Start();
  Label& line = *game.Get<SceneObject>("Relic").FindChild("Text")->Find<Label>();
  line.SetFontSize(line.smallestSize);
  for (const char* language : {"English", "Germany", "France"}) {
    GameTextManager::LoadLanguage(language);
    for (const Ref<ModifierData>& modifier : Shipped()) {
      line.SetText(modifier->ModifierName() + ": " + modifier->ModifierDescription());
      EXPECT_LE(line.wraps ? 0 : line.PreferredWidth(), line.GetRectangle().Width()) << line.GetText();
      EXPECT_LE(line.PreferredHeight(), line.GetRectangle().Height()) << line.GetText();
    }
  }
}

TEST_F(ModifierSigns, WhatARelicDoesIsToldWhenNothingMoreUrgentIs) {
  Start({"LoneWolf"});
  const auto& sign = game.Get<SceneObject>("Relic");
  game.StepSeconds(3);
  EXPECT_TRUE(sign.IsActiveSelf());
  AssetStore::Current().AddTemplate("Lesson", R"({ "components": { "FloorFoot": { "_height": 100 } } })");
  const auto lesson = Copy(AssetStore::Load<SceneObject>("Lesson"));
  game.StepSeconds(6);
  EXPECT_FALSE(sign.IsActiveSelf());
  lesson->SetActive(false);
  game.StepSeconds(1);
  EXPECT_TRUE(sign.IsActiveSelf());
}

TEST_F(ModifierSigns, WhatElseChangesAShotsDamageIsToldAtOnce) {
  Start();
  game.StepSeconds(5);
  for (int shot = 0; shot < 10; ++shot, game.StepSeconds(1)) Fire("Piledriver");
  EXPECT_GT(InFlight(), 0);
  EXPECT_TRUE(Shows(GameTextManager::GetText("FullSteam-desc")));
}

TEST_F(ModifierSigns, TheVersusScreenTellsOfOneNewRelicAtATimeBeforeItsTips) {
  for (const char* id : {"LoneWolf", "Grudge"})
    VariableGetter::GetAllyActiveModifier()->Add(ModifierExtension::GetModifier(id));
  game.Load(
      R"([ { "name": "Screen", "components": { "Canvas": {} }, "children": [{ "template": "Tutorial/Hints" }] } ])");
  SceneObject& hints = game.Get<SceneObject>("Hints");
  const auto toldWithin = [&](float seconds) {
    hints.SetActive(false);
    hints.SetActive(true);
    game.StepSeconds(seconds);
    const std::string text = PlainText(hints.FindChild("Panel/Text")->Find<Label>()->GetText());
    return hints.FindChild("Panel/Icon")->IsActiveSelf() ? text.substr(0, text.find(':')) : "";
  };
  EXPECT_EQ(toldWithin(1), "Lone Wolf");
  EXPECT_EQ(toldWithin(4), "Lone Wolf") << "it was gone too soon";
  EXPECT_EQ(toldWithin(4), "Grudge");
  EXPECT_EQ(toldWithin(4), "");
}

TEST_F(ModifierSigns, TheFirstEnemyShotThatSwervesIsExplainedWhileItFlies) {
  for (int battle = 0; battle < 2; ++battle) {
    Start();
    game.StepSeconds(5);
    Fire("ThunderCoil", VariableGetter::GetEventEnemyShoot());
    game.StepSeconds(1);
    EXPECT_GT(InFlight(), 0);
    EXPECT_EQ(Shows(GameTextManager::GetText("projectile-thunder-coil-description")), battle == 0);
    game.StepSeconds(8);
  }
}

TEST_F(ModifierSigns, AnIconOfTheEnemysIsToldAfterAWhileWithoutOtherNews) {
  Start({"LoneWolf"});
  game.StepSeconds(15);
  EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf());
  game.StepSeconds(15);
  EXPECT_TRUE(Shows(GameTextManager::GetText("FullSteam-desc")));
  game.StepSeconds(30);
  EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf());
}

TEST_F(ModifierSigns, AMachineIsNamedWhileSomebodyFirstStandsByIt) {
  ScriptedPlayer player(game);
  Start({"BeltSpeed"});
  const Ref<SceneObject> sign = Machine("BeltSpeed")->FindChild("Name tag")->FindChild("Sign");
  game.StepSeconds(1);
  EXPECT_FALSE(sign->IsActiveInHierarchy());
  SceneManager::FindFirst<CharacterView>()->Warp(Machine("BeltSpeed")->Position() + Vector3::Back() * 3);
  game.StepSeconds(1);
  EXPECT_TRUE(sign->IsActiveInHierarchy());
  EXPECT_EQ(sign->FindBelow<Label>(true)->GetText(), GameTextManager::GetText("BeltSpeed-use"));
  game.StepSeconds(4);
  EXPECT_FALSE(sign->IsActiveInHierarchy());
}

TEST_F(ModifierSigns, TheAnvilTellsItsUseWhileABoarderIsAboutAndToWhoStandsByIt) {
  Start();
  const Ref<SceneObject> tag = SceneManager::FindByName("Anvil")->FindChild("Name tag"), sign = tag->FindChild("Sign");
  const auto isShown = [&] { return sign->IsActiveInHierarchy() && tag->Find<CanvasGroup>()->alpha == 1; };
  const Ref<CharacterView> hero = SceneManager::FindFirst<CharacterView>();
  hero->Warp(tag->Parent()->Position() + Vector3(0, 0, 6));
  game.StepSeconds(1);
  EXPECT_FALSE(isShown());
  const Ref<SceneObject> boarder =
      Copy(AssetStore::Load<SceneObject>("Enemy/Gremlin"), {.position = tag->Parent()->Position() + Vector3(6, 0, 0)});
  game.StepSeconds(0.5f);
  EXPECT_TRUE(isShown());
  Destroy(boarder);
  game.StepSeconds(0.5f);
  EXPECT_FALSE(isShown());
  hero->Warp(tag->Parent()->Position() + Vector3(0, 0, 3));
  game.StepSeconds(0.5f);
  EXPECT_TRUE(isShown());
}

TEST_F(ModifierSigns, ASignLeavesTheLineBelowTheFloorToBeRead) {
  Start();
  const Ref<SceneObject> anvil = SceneManager::FindByName("Anvil"), foe = NewObject("Foe");
  foe->SetPosition(anvil->Position() + Vector3(12, 0, 0));
  foe->SetLayer(LayerByName("Enemy"));
  foe->Add<Danger>();
  for (int x : {-1, 0, 1})  // so that only the place below it is free
    for (int z : {0, 1})
      if (x || z)
        ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(),
                                         anvil->Position() + Vector3(float(3 * x), 0, float(3 * z)), 0);
  SceneManager::FindFirst<CharacterView>()->Warp(anvil->Position() + Vector3(0, 0, 2));
  const Ref<SceneObject> tag = anvil->FindChild("Name tag");
  const Rectangle& sign = *tag->FindChild("Sign")->Find<Rectangle>();
  for (int frame = 0; frame < 60; ++frame) {
    game.Step();
    if (!sign.GetObject().IsActiveSelf() || tag->Find<CanvasGroup>()->alpha == 0) continue;
    const float bottom = sign.AnchorMin().y - sign.Height() / sign.Parent()->Height() / 2;
    ASSERT_GE(bottom, GetFloorBottom()) << frame;
  }
}

}  // namespace
}  // namespace gearlock
