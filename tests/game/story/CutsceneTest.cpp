/*
 * Plays cutscenes in a single game, both those of the content and small scripts written on the
 * spot, and checks what is shown, what lasts and what is put back. The fixture sets up a camera, a
 * menu with a button and the cutscene player. `Write` turns script lines into data, `Play` starts
 * it and counts its completions, and key, pad, touch or click scripts move it on. Afterwards the
 * camera, music and menu must be as they were. The last two tests do without the fixture: one
 * feeds faulty scripts to the content check, the other times the typing of text.
 */
#include "engine/audio/Audio.h"
#include "engine/data/Json.h"
#include "engine/object/ContentFaults.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/ObjectBuilder.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/character/rebinding/InputMappingModel.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/drafting/DraftingView.h"
#include "game/rewards/gains/GainInfoView.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/SkipConfirmationBox.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"
#include "game/story/cutscene/dialogue/TypedText.h"
#include "game/story/cutscene/vn/VNCharacter.h"
#include "game/story/cutscene/vn/VNProps.h"
#include "tests/support/Heard.h"
#include "tests/support/Seat.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// Escape brings up the question, which gets 20 frames to appear; Left moves to the yes and Return
// confirms it.
constexpr const char* kSkip = "press Escape\nwait 20\npress Left\nwait 2\npress Return";

class Cutscene : public testing::Test {
 protected:
  Cutscene() {
    // The place (1, 2, 3) and the size 7 are marks that `ExpectAllRestored` looks for, so both
    // must be changed together. The button is the preferred focus of its screen.
    game.Load(R"([
      { "name": "Eye", "position": [1, 2, 3], "components": { "Camera": { "orthographicSize": 7 }, "CameraBrain": {} } },
      { "template": "Theme/Events" }, { "template": "Gameplay/StageManager" }, { "template": "Story/CutscenePlayer" },
      { "template": "Theme/Screen", "name": "Menu", "components": { "ScreenFocus": { "_preferred": ["Button"] } },
        "children": [{ "template": "Theme/Button" }] } ])");
    game.Step();
    // A key or tap that leaks through a running cutscene to the menu shows up in this count.
    game.Get<Button>("Menu/Button").onClick += [this] { ++menuClicks; };
  }

  static CutscenePlayer& Player() { return *CutscenePlayer::instance.Get(); }
  // Takes one or more JSON objects parted by commas, without the brackets around them.
  static Ref<CutsceneData> Write(const std::string& lines) {
    AssetStore::Current().AddData("Cutscenes",
                                  R"({ "Test": { "class": "CutsceneData", "_commands": [)" + lines + "] } }");
    return CutscenePlayer::GetCutsceneData("Test");
  }
  // The count is cleared before the start, because a cutscene may end within the call and because
  // `PressOn` stops as soon as the count is above zero.
  void Play(const Ref<CutsceneData>& data) {
    completions = 0;
    Player().PlayCutscene(data, [this] { ++completions; });
  }
  /// Stops early when the cutscene is over.
  void PressOn(int times) {
    // A Return after the end would land on the menu's button and spoil the count of its clicks.
    for (int i = 0; i < times && completions == 0; ++i) game.Play("press Return\nwait 8");
  }
  // The raw text of the label, with its markup. Empty if no box is open.
  static std::string ShownText() {
    const auto box = SceneManager::FindFirst<DialogueBox>();
    return box ? box->GetObject().FindChild("Body/Text")->Find<WorldLabel>()->GetText() : "";
  }

  // Expects the caller to have started the forest music before the cutscene. The wait at the top
  // leaves time for closing before anything is compared.
  void ExpectAllRestored() {
    game.StepSeconds(0.6f);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(CutsceneExtension::IsCutscenePlaying());
    EXPECT_FALSE(Player().rootTransform->IsActiveSelf());
    EXPECT_FALSE(SceneManager::FindFirst<VNCharacter>(true));
    EXPECT_EQ(Camera::Main()->Position(), Vector3(1, 2, 3));
    EXPECT_EQ(Camera::Main()->GetOrthographicSize(), 7);
    EXPECT_TRUE(Camera::Main()->Find<CameraBrain>()->IsEnabled());
    EXPECT_EQ(Audio::Current().CurrentMusic()->Id(), "BGM World forest");
    EXPECT_TRUE(game.Get<Button>("Menu/Button").IsInteractable());
    EXPECT_EQ(menuClicks, 0);
  }

  TestGame game{WithContent()};
  // `Play` resets the completions, but the menu clicks add up over every cutscene of a test.
  int completions = 0, menuClicks = 0;
};

TEST_F(Cutscene, ALineShowsTheKeyThatThePlayerHasChosen) {
  InputMappingModel keys;
  keys.RestartModel();
  keys.ChangeMapping("mapping-grab", KeyCode::F);
  keys.SaveMapping();
  Play(Write(R"({ "say": "", "text": "tutorial-carry" })"));
  game.StepSeconds(6);
  // The key's name stands between two tags, so the brackets on either side make sure that F is the
  // whole name and not a letter in the sentence.
  EXPECT_NE(ShownText().find(">F<"), std::string::npos) << ShownText();
}

TEST_F(Cutscene, TheBubbleHasRoomForTheKeysInItsText) {
  Play(Write(R"({ "say": "", "text": "story-Tutorial_Map-3" })"));
  game.StepSeconds(6);
  const SceneObject& body = *SceneManager::FindFirst<DialogueBox>()->GetObject().FindChild("Body");
  EXPECT_GT(body.FindChild("Bubble")->Find<SpriteRenderer>()->size.y,
            body.FindChild("Text")->Find<WorldLabel>()->TextBounds().height + 0.5f);
}

TEST_F(Cutscene, TheButtonThatGoesOnIsThatOfTheDeviceInUse) {
  Play(Write(R"({ "say": "", "text": "story-Opening-1" })"));
  game.Play("wait 30");
  const auto prompt = SceneManager::FindFirst<DialogueBox>()->GetObject().FindChild("Prompt")->Find<WorldLabel>();
  // Taken while the keyboard is in use, to be compared with the sheet after a button of the pad
  // was pressed.
  const Ref<GlyphSheet> keys = prompt->GetGlyphs();
  game.Play("pad 1 plug\nwait 2\npad 1 press x\nwait 5");
  EXPECT_NE(prompt->GetGlyphs(), keys);
}

List<Ref<CutsceneData>> All() {
  const auto all = AssetStore::LoadFolder<CutsceneData>("Cutscenes");
  // An empty folder would let the tests that loop over the cutscenes pass without having played
  // one.
  EXPECT_FALSE(all.IsEmpty());
  return all;
}

// Takes every lasting command other than a raised event for one that opens a screen. Such
// cutscenes need choices, which pressing Return alone may not make, so the two sweeps below leave
// them out.
bool OpensAScreen(const CutsceneData& data) {
  return data.Commands().Any([](const Shared<CutsceneCommand>& command) {
    return command->HasLastingEffect() && command->_commandType != CutsceneCommandType::raiseEvent;
  });
}

TEST_F(Cutscene, EveryOneCanBePlayedThrough) {
  Audio::Current().PlayMusic("BGM World forest");
  for (const Ref<CutsceneData>& data : All()) {
    if (OpensAScreen(*data)) continue;
    SCOPED_TRACE(data->Name());
    Play(data);
    // The 200 presses are only a limit; pressing stops at the end, and a cutscene that needs more
    // fails on its count of completions.
    PressOn(200);
    ExpectAllRestored();
  }
}

TEST_F(Cutscene, SkippingAtAnyLineRestoresAll) {
  Audio::Current().PlayMusic("BGM World forest");
  for (const Ref<CutsceneData>& data : All()) {
    if (OpensAScreen(*data)) continue;
    bool isOverBefore = false;
    // Plays the cutscene anew for each point of skipping, three presses later every time, until it
    // is over before the skip. With two presses to a line, none leaves the first line being typed,
    // 3 leave the second shown whole and 6 leave the fourth just begun.
    for (int presses = 0; !isOverBefore; presses += 3) {
      SCOPED_TRACE(data->Name() + " after " + std::to_string(presses));
      Play(data);
      PressOn(presses);
      game.StepSeconds(0.3f);
      isOverBefore = completions > 0;
      // Escape is sent only into a running cutscene, as otherwise it would reach the menu.
      if (!isOverBefore) game.Play("press Escape\nwait 20");
      const Ref<SkipConfirmationBox> question = SceneManager::FindFirst<SkipConfirmationBox>();
      if (question) game.Play("press Left\nwait 2\npress Return");
      // If no question came up there was nothing to confirm, and the cutscene gets up to 300
      // frames to end by itself.
      for (int frame = 0; frame < (question ? 40 : 300) && completions == 0; ++frame) game.Step();
      ExpectAllRestored();
      // Stops at the first failure. A cutscene that never ends would otherwise keep this loop
      // going for good, as `isOverBefore` would stay false.
      ASSERT_FALSE(HasFailure());
    }
  }
}

TEST_F(Cutscene, FirstPressShowsTheLineAndTheSecondGoesOn) {
  Play(Write(R"({ "say": "", "text": "story-Opening-1" }, { "say": "", "text": "cutscene-skip-yes" })"));
  game.StepSeconds(0.4f);
  // The part not yet typed stays in the label behind a fully transparent colour tag, so finding
  // the tag means that the line is still being typed.
  EXPECT_TRUE(ShownText().find("<color=#00000000>") != std::string::npos);
  game.Play("press Return", 30);
  EXPECT_TRUE(ShownText().ends_with("in the land."));
  // Once the line is whole, neither tags nor pause marks may be left in it.
  EXPECT_EQ(ShownText().find_first_of("<{"), std::string::npos);
  game.Play("press Return", 60);
  EXPECT_EQ(ShownText(), "Skip");
  // The last line was typed in full but has no time of its own, so it still waits for a press.
  EXPECT_EQ(completions, 0);
}

// Bolt has never entered and no portrait is there, so most of these commands have nothing to act
// on. They must be passed over without using up their time: two of them ask for 9 seconds, yet the
// whole ends between 1 and 2 seconds, which is about the length of the last line.
TEST_F(Cutscene, TimedLinesAndCommandsThatCannotWorkNeedNoPlayer) {
  Play(Write(R"({ "charTalk": "Bolt", "text": "cutscene-skip" }, { "charMove": "Bolt", "at": [1, 0, 1] },
    { "charAnimate": "Bolt", "action": "jump" }, { "vnCharColor": "Story/Sparkle", "color": "red", "seconds": 9 },
    { "vnCameraPosition": [1, 0, -10], "seconds": 9 }, { "vnCameraShake": [1, 1, 0], "seconds": 0.2, "with": true },
    { "vnDialogueClose": "Bolt" }, { "say": "", "text": "cutscene-skip", "seconds": 1 })"));
  game.StepSeconds(1);
  EXPECT_EQ(completions, 0);
  game.StepSeconds(1);
  EXPECT_EQ(completions, 1);
}

TEST_F(Cutscene, SkippingNeitherLosesNorRepeatsWhatLasts) {
  // The closing brace is left off so that options can be added to the command before it is closed.
  const std::string raise = R"({ "raiseEvent": "Game/EventTrigger/Story/Trigger_Mainspring_Released")";
  int raised = 0;
  AssetStore::Load<GameEvent>("Game/EventTrigger/Story/Trigger_Mainspring_Released")->RegisterOnRaise([&] {
    ++raised;
  });
  // The event stands in three places: before the line, beside it with a delay of 30, and after it.
  // When the skip comes only the first has been raised. The skip must add the other two without
  // repeating the first, which makes 3.
  Play(Write(raise + R"(}, { "say": "", "text": "cutscene-skip" },)" + raise + R"(, "with": true, "after": 30 },)" +
             raise + "}"));
  game.Step(5);
  EXPECT_EQ(raised, 1);
  game.Play(kSkip, 60);
  EXPECT_EQ(completions, 1);
  EXPECT_TRUE(Player().wasLastCutsceneSkipped);
  EXPECT_EQ(raised, 3);
}

TEST_F(Cutscene, SkippingAGreetingStillOpensTheShop) {
  game.Load(R"([{ "template": "UI/Merchant/Merchants" }])");
  // The greeting and the shop belong to this character, so it is set before the visit starts.
  VariableGetter::GetCurrentNPCVariable()->value = NPCData::Get("Tinker");
  const Ref<CutsceneData> visit = CutsceneData::Create(CutscenePlayer::GetCutsceneData("Tinker-merchant"));
  // The visit is one cutscene made of greeting and farewell, with the shop opening in between.
  visit->Concatenate(CutscenePlayer::GetCutsceneData("Tinker-merchant-bye"));
  Play(visit);
  game.StepSeconds(1);
  game.Play(kSkip, 90);
  ASSERT_TRUE(UIMerchantMainController::Instance->IsOpen());
  // While the shop is open the cutscene has to let go of the controls and leave the screen
  // unfaded, though it is not over yet.
  EXPECT_FALSE(CutsceneExtension::HasControls());
  EXPECT_EQ(Player().fader->GetAlpha(), 0);
  EXPECT_EQ(completions, 0);
  UIMerchantMainController::Instance->Leave();
  // No key is pressed from here on, so the farewell may not wait for one after a skip.
  game.StepSeconds(2);
  EXPECT_FALSE(UIMerchantMainController::Instance->IsOpen());
  EXPECT_EQ(completions, 1);
}

TEST_F(Cutscene, AWreckGivesOneUpgradedShotAndShowsItsCard) {
  // Held by reference, so that the counts and the last entry below show the bank as it is at that
  // moment.
  const List<Ref<ItemResourceData>>& bank = VariableGetter::GetCurrentCurrentProjectileBank()->Value();
  for (const bool skips : {false, true}) {
    const Ref<ItemResourceData> best = ProjectileExtension::GetProjectile("ThunderCoil"),
                                plain = ProjectileExtension::GetProjectile(skips ? "IceSpike" : "EmberShell");
    // Five of the best shot and one plain one: the only find accepted below is the upgrade of the
    // plain one. The rounds use different plain shots, so a leftover of the first cannot pass for
    // the result of the second.
    VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew({best, best, best, best, best, plain});
    const int before = bank.Count();
    completions = 0;
    Play(CutscenePlayer::GetCutsceneData("Wreck"));
    const auto isShown = [] { return static_cast<bool>(SceneManager::FindFirst<GainInfoView>()); };
    // One round presses until the card is up. The other stops as soon as the bank has grown, so
    // that its skip comes after the gift was given and must neither give it again nor lose its
    // card.
    for (int i = 0; i < 60 && !(skips ? bank.Count() > before : isShown()); ++i) PressOn(1);
    if (skips) game.Play(kSkip, 90);
    ASSERT_TRUE(isShown());
    // The card gets time to open before the click in the middle that closes it.
    game.StepSeconds(1.5f);
    game.Play("click 640 360", 10);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(SceneManager::FindFirst<GainInfoView>(true));
    ASSERT_EQ(bank.Count(), before + 1);
    EXPECT_EQ(bank.Last()->GetID(), plain->upgradableInto->GetID());
  }
}

TEST_F(Cutscene, AFindIsNeverARelicThatIsAboard) {
  SitDown();
  SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Rivets", "Magnet", "Kindling"});
  // Three relics are unlocked and two of them are aboard, which leaves Magnet as the only one to
  // offer and makes the outcome certain.
  for (const char* held : {"Rivets", "Kindling"})
    VariableGetter::GetAllyActiveModifier()->Add(ModifierExtension::GetModifier(held));
  Play(Write(R"({ "modifierDraft": true })"));
  game.StepSeconds(1);
  const List<Ref<DraftingView>> cards = SceneManager::FindAll<DraftingView>();
  // Stops the test here if there is no card, since the next step reads the first one.
  ASSERT_EQ(cards.Count(), 1);
  EXPECT_EQ(cards.First()->Model()->ID(), "Magnet");
}

TEST_F(Cutscene, ScenesWithScreensEndWhenTheirChoicesAreMade) {
  SitDown();
  game.Load(R"([{ "template": "UI/Global/Confirmation" }])");
  // The menu is put away so that its button cannot take presses meant for the screens of the
  // cutscene.
  game.Get<SceneObject>("Menu").SetActive(false);
  for (const char* name : {"Cutscene_Mechanic", "Shrine", "Hitchhiker", "Pickpocket"}) {
    SCOPED_TRACE(name);
    Play(CutscenePlayer::GetCutsceneData(name));
    // Each round moves the selection and confirms, which serves for lines as well as for choices.
    // The limit of 100 rounds turns a scene that hangs into a failure.
    for (int i = 0; i < 100 && completions == 0; ++i) game.Play("press Right\nwait 20\npress Return\nwait 20");
    ASSERT_EQ(completions, 1);
  }
}

TEST_F(Cutscene, AFingerCanGoOnAndSkip) {
  // Touches the middle of the named rectangle. The touch script counts y from the top and the
  // screen point from the bottom, so at a height of 720 a point at 100 is touched at 620.
  const auto tap = [&](const char* name) {
    const Rectangle& target = *game.Get<SceneObject>(name).Find<Rectangle>();
    const Vector2 point = target.LocalToScreen(target.LocalRect().Center());
    game.Play(
        fmt::format("touch {} {}\nwait 2\nlift", int(point.x), RenderSystem::Current().ScreenSize().y - int(point.y)),
        30);
  };
  Play(Write(R"({ "say": "", "text": "cutscene-skip-yes" }, { "say": "", "text": "cutscene-skip-no" },
                { "say": "", "text": "cutscene-skip" })"));
  game.StepSeconds(1);
  // The finger lands where the menu's button is. The cutscene has to take the tap and go on to the
  // second line, and the button may not count a click.
  tap("Menu/Button");
  game.StepSeconds(1);
  EXPECT_EQ(ShownText(), "Keep watching");
  tap("Controls/Skip");
  tap("Question/Yes");
  game.StepSeconds(1);
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(menuClicks, 0);
}

TEST_F(Cutscene, EveryCallerHearsOfTheEndOnce) {
  const Ref<CutsceneData> defeat = CutscenePlayer::GetCutsceneData("Defeat");
  std::string heard;
  Player().PlayCutscene(defeat, [&] {
    heard += "stopped ";
    Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Toll"));
  });
  // Asks for the cutscene that is already running. It is not started again, and this caller is
  // told at once, before the first one, which is why "ignored" is heard ahead of "stopped".
  Player().PlayCutscene(defeat, [&] { heard += "ignored "; });
  game.Step(30);
  // The stop runs the first callback, which starts Toll. That new cutscene must outlive the stop
  // that brought it about.
  Player().StopCutsceneFromRPC();
  game.Step(30);
  EXPECT_EQ(heard, "ignored stopped ");
  EXPECT_EQ(Player().CutscenePlayed, "Toll");
}

TEST_F(Cutscene, OneThatHasStoppedRunningGivesWayToTheNext) {
  Play(Write(R"({ "say": "", "text": "cutscene-skip" })"));
  game.Step(5);
  EXPECT_TRUE(Player().HasUntimedDialogueBoxes());
  // Halts the player without finishing the cutscene, so its callback is still owed. The next start
  // has to pay that debt: the count is checked right after the call, with no frame in between.
  Player().StopRunning();
  Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Defeat"));
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(Player().CutscenePlayed, "Defeat");
}

TEST_F(Cutscene, SpeakersAreNamedInThePlayersLanguage) {
  // Voice carries the key of a text as its name. Duke is named through the text of a tank, and Pip
  // has to appear as written, so the three speakers cover three ways to a name.
  AssetStore::Current().AddTemplate("Voice", R"({ "components": { "VNSetupRenderer": {}, "SpriteRenderer": {},
    "VNCharacterInfo": { "characterName": "npc-Shrine-name" } } })");
  GameTextManager::LoadLanguage("Germany");
  // The lines run side by side through "with", so that all three names are on screen for the
  // check.
  Play(Write(
      R"({ "vnDialogue": "Duke", "text": "cutscene-skip" }, { "vnDialogue": "Pip", "text": "cutscene-skip", "with": true },
    { "vnDialogue": "Voice", "text": "cutscene-skip", "with": true })"));
  for (const std::string& name : {GameTextManager::GetText("tank-IronDuke-name"),
                                  GameTextManager::GetText("npc-Shrine-name"), std::string("Pip")})
    EXPECT_TRUE(SceneManager::FindAll<WorldLabel>().Any([&](const auto& label) { return label->GetText() == name; }))
        << name;
}

TEST_F(Cutscene, TheCrewsTankAndTheFoundShotStandAmongThePortraits) {
  TankData::GetAllyTank()->SetTank("Thornback");
  VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew(
      {VariableGetter::GetProjectileDatabase()->Get("EmberShell")});
  // The upgrade comes first, as the found shot is shown from its result: the bank holds only
  // EmberShell, which becomes BlazeBomb.
  Play(Write(R"({ "projectileUpgrade": true }, { "vnVFX": "Story/FoundShot" }, { "vnVFX": "Story/CrewTank" },
    { "say": "", "text": "cutscene-skip" })"));
  game.Step(5);
  EXPECT_EQ(SceneManager::FindFirst<VNCurrentProjectile>()->Find<AtlasPicker>()->AssetName(), "BlazeBomb");
  const Ref<SceneObject> tank = SceneManager::FindFirst<VNTank>()->tankObject;
  EXPECT_TRUE(tank->Name().starts_with("Thornback"));
  // The tank must be drawn in the layer of the portraits, or it would not stand among them.
  EXPECT_EQ(tank->FindBelow<SpriteRenderer>()->sortingLayer, "VN");
}

TEST_F(Cutscene, WhatItsCameraLeavesOutOfANarrowWindowIsCoveredAlsoWithoutBars) {
  RenderSystem::Current().SetResolution(960, 1050, false);
  Play(Write(R"({ "showAnamorphic": false }, { "say": "", "text": "story-Opening-1" })"));
  game.StepSeconds(1);
  const Rectangle& above = game.Get<Rectangle>("Above");
  EXPECT_TRUE(above.GetObject().IsActiveInHierarchy());
  // The lower edge of the cover may lie no higher than the top of the camera's picture, otherwise
  // a strip between them would stay open.
  EXPECT_LE(above.LocalToScreen(above.LocalRect().Min()).y, Player().cutsceneCamera->PixelRect().Max().y);
}

TEST_F(Cutscene, ItsBarsLeaveANarrowWindowByTheEdges) {
  RenderSystem::Current().SetResolution(600, 1050, false);
  Play(Write(R"({ "say": "", "text": "story-Opening-1", "seconds": 1 })"));
  for (int i = 0; i < 600 && completions == 0; ++i) game.Step();
  // Three frames after the end the bars are still on their way out, which is the moment to be
  // looked at.
  game.Step(3);
  int bars = 0;
  for (const Ref<Image>& bar : Player().rootTransform->FindAllBelow<Image>()) {
    if (!bar->GetObject().Name().ends_with(" bar")) continue;
    const Rectangle& area = *bar->GetObject().Find<Rectangle>();
    const float low = area.LocalToScreen(area.LocalRect().Min()).y, high = area.LocalToScreen(area.LocalRect().Max()).y;
    // In a window 1050 high a bar has to touch the bottom or the top within a pixel, so none may
    // float in the middle.
    EXPECT_TRUE(low < 1 || high > 1049) << low << " to " << high;
    // Counts only bars taller than a pixel. Expecting two proves that there was something to look
    // at.
    bars += high - low > 1;
  }
  EXPECT_EQ(bars, 2);
}

TEST_F(Cutscene, ActorsWalkForAsLongAsTheyAreTold) {
  // The move without a time puts Pip at -6 straight away. The next covers 12 units in 4 seconds, 3
  // a second, so he is near 0 after 2 seconds and at 6 after 4.5.
  Play(Write(R"({ "changeScene": "OpeningYard" }, { "charMove": "Pip", "at": [-6, 0, 0] },
    { "charMove": "Pip", "at": [6, 0, 0], "seconds": 4 })"));
  game.StepSeconds(2);
  EXPECT_NEAR(game.Get<SceneObject>("Pip-0").Position().x, 0, 1);
  EXPECT_EQ(completions, 0);
  game.StepSeconds(2.5f);
  EXPECT_NEAR(game.Get<SceneObject>("Pip-0").Position().x, 6, 0.1f);
  EXPECT_EQ(completions, 1);
}

TEST(CutsceneScript, FaultsAreFoundByTheCheckOfTheContent) {
  // Each script comes with a part of the message that it must cause.
  const std::pair<const char*, const char*> cases[] = {
      {R"({ "enter": "Nobody", "x": 1 })", "no actor or picture \"Nobody\""},
      {R"({ "enter": "Bolt", "x": 1, "mood": "purple" })", "no expression \"purple\""},
      {R"({ "say": "Bolt", "text": "cutscene-skip" })", "has not entered"},
      {R"({ "say": "", "text": "no-such-text" })", "no-such-text"},
      {R"({ "playSFX": "Hit", "loud": true })", "has no \"loud\""},
      {R"({ "changeScene": "Moon" })", "no stage \"Moon\""}};
  // Never used by name, but it has to live through the loop: the checks look up actors, texts and
  // stages in its content.
  TestGame game(WithContent());
  for (const auto& [line, fault] : cases) {
    ContentFaults faults;
    // Some faults are thrown while the script is read, others are gathered by the check
    // afterwards. Both end up in the same list, so the cases need not say which kind they are.
    try {
      AssetContext context;
      const Ref<CutsceneData> data = CutsceneData::Create();
      for (const auto& command : ReadCutsceneScript(Json::Parse("[" + std::string(line) + "]"), context))
        data->Add(command);
      data->CheckContent(faults);
    } catch (const JsonError& error) {
      faults.Add(error.what());
    }
    EXPECT_NE(Join(faults.All(), "\n").find(fault), std::string::npos) << line;
  }
}

TEST(TypedText, PausesAndKeepsCharactersAndTagsWhole) {
  // At 10 characters a second each takes 0.1 seconds, the sprite tag counts as one, and {500} is a
  // pause of half a second. So é is out at 0.1, the pause ends at 0.6, the sprite follows at 0.7
  // and b at 0.8. The looks come at 0.55, 0.75 and 0.85 seconds.
  TypedText text("é{500}<sprite name=Grab>b");
  text.Advance(0.15f, 10);
  text.Advance(0.4f, 10);
  EXPECT_EQ(text.Shown(), "é<color=#00000000><sprite name=Grab>b");
  text.Advance(0.2f, 10);
  EXPECT_EQ(text.Shown(), "é<sprite name=Grab><color=#00000000>b");
  EXPECT_FALSE(text.IsDone());
  text.Advance(0.1f, 10);
  EXPECT_TRUE(text.IsDone());
}

}  // namespace
}  // namespace gearlock
