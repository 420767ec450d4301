// The settings, reached from the real main menu, and what is left of them after a restart.
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/online/Application.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/UIAspectRatio.h"
#include "game/core/input/InputMappingDatabase.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameButtonMapping.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/screens/ScreenAdjustController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/settings/DisplaySelector.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Heard.h"
#include "tests/support/Operate.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct Settings : testing::Test {
  Settings() { std::filesystem::create_directories(folder); }
  ~Settings() override {
    game.reset();
    std::filesystem::remove_all(folder);
  }

  void Start() {
    game.reset();
    game.emplace(GameSettings{.contentFolder = content, .preferenceFile = folder / "progress.save", .randomSeed = 1});
    SceneManager::Load("LoadingScene");
    game->Play("await text Play on this device", 60);
  }
  void Open() {
    VariableGetter::GetEventTrigger("UI/Trigger_Request_Setting_Open")->Raise();
    game->Step(5);
  }
  void Press(std::initializer_list<const char*> keys) {
    for (const char* key : keys) game->Play(fmt::format("press {}", key), 30);
  }
  void Submit(const char* control) {
    game->Get<Selectable>(control).Select();
    Press({"Return"});
  }
  static std::string KeyOf(const char* mapping) {
    return VariableGetter::GetInputMappingDatabase()->FindField(mapping)->GetKeyweaveKey();
  }
  static SettingData& Saved() { return SaveGameSettingVariable::Get()->Data(); }

  std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("gearlock-settings-{}", getpid());
  std::filesystem::path content = "content";
  std::optional<TestGame> game;
};

TEST_F(Settings, TakeEffectAtOnceAndAreThereAfterARestart) {
  const auto expectChosen = [] {
    EXPECT_NEAR(Audio::Current().CategoryVolume("Music"), 0.5f, 0.001f);
    EXPECT_NEAR(Audio::Current().CategoryVolume("SFX_UI"), 0.8f, 0.001f);
    EXPECT_EQ(Saved().DifficultyType, 2);
    EXPECT_EQ(Application::Current().ScreenWidth(), 800);
    EXPECT_FALSE(Application::Current().IsFullScreen());
    EXPECT_EQ(ScreenAdjustController::Scale(), 0.9f);
  };
  Start();
  Open();
  Press({"Left", "Left", "Down", "Right", "Down", "Left", "Down", "Down", "Right"});
  EXPECT_TRUE(Application::Current().IsFullScreen());
  Press({"Right", "Down", "Right", "Down", "Return", "Left", "Left", "Left", "Return"});
  Press({"Return", "Right", "Escape"});  // put back, and only the adjustment closes
  expectChosen();
  EXPECT_TRUE(Shows("Easy"));
  Press({"Escape"});
  EXPECT_TRUE(road::ShowsTitle());

  Start();
  expectChosen();
  Open();
  Heard heard;
  Press({"Escape"});
  EXPECT_EQ(heard.Take().find("Trigger_Setting_Save"), std::string::npos) << "nothing has changed";
}

TEST_F(Settings, ChangesAreKeptWithoutAskingAndCanBeTakenBack) {
  Start();
  Open();
  Heard heard;
  Press({"Left", "Escape"});
  EXPECT_NE(heard.Take().find("Trigger_Setting_Save"), std::string::npos) << "so that no crash can lose them";
  EXPECT_NEAR(Saved().BGM_Volume, 0.6f, 0.001f);
  const List<ChoiceData> choices = ButtonChoiceVariable::Get()->Choices;
  ASSERT_EQ(choices.Count(), 2);
  choices.First().Action();
  EXPECT_NEAR(Saved().BGM_Volume, 0.7f, 0.001f);
}

TEST_F(Settings, ASwipeMovesTheRowOnWhichItBegins) {
  Start();
  Open();
  const auto [music, sounds] = std::pair(Saved().BGM_Volume, Saved().SFX_Volume);
  const Rectangle& row = game->Get<Rectangle>("Effects");
  const Vector2 middle = row.LocalToScreen(row.LocalRect().Center());
  const int x = ToInt(middle.x), y = ToInt(RenderSystem::Current().ScreenSize().y - middle.y);
  game->Play(fmt::format("touch {0} {1}\nwait 2\ndrag {2} {1}\nwait 2\nlift", x, y, x - 150), 20);
  EXPECT_EQ(Saved().BGM_Volume, music);
  EXPECT_LT(Saved().SFX_Volume, sounds);
}

TEST_F(Settings, SavedNonsenseFallsBackOneByOne) {
  Start();
  SaveGameSettingVariable::Get()->SetData({.BGM_Volume = 40,
                                           .SFX_Volume = 0.2f,
                                           .Language = "../Martian",
                                           .ResolutionType = 7680,
                                           .FullScreen = false,
                                           .DifficultyType = 9,
                                           .CurrentAspectRatio = 5});
  const auto key = [](const char* id, int code) { return ButtonMappingData{id, code, code}; };
  SaveGameExtension::GetButtonMappingSave()->ApplyChanges(
      {key("mapping-grab", int(KeyCode::F)), key("mapping-up", 9999), key("mapping-down", int(KeyCode::Escape)),
       key("mapping-throw", int(KeyCode::W)), key("mapping-dance", int(KeyCode::X))});
  VariableGetter::GetEventTrigger("UI/Trigger_Setting_Save")->Raise();
  game->Step(30);

  Start();
  EXPECT_EQ(Saved().BGM_Volume, 0.7f);
  EXPECT_EQ(Saved().SFX_Volume, 0.2f);
  EXPECT_EQ(Saved().Language, "English");
  EXPECT_EQ(Saved().DifficultyType, 0);
  EXPECT_EQ(Application::Current().ScreenWidth(), 1440);
  EXPECT_EQ(ScreenAdjustController::Scale(), 1);
  EXPECT_EQ(KeyOf("mapping-grab") + KeyOf("mapping-up") + KeyOf("mapping-down") + KeyOf("mapping-throw"), "FWSL");
}

TEST_F(Settings, KeysAreChangedOnlyWhenEveryActionHasOne) {
  Start();
  Open();
  Submit("Rows/Keys");
  Press({"Right", "Return", "Escape"});
  EXPECT_TRUE(Shows("can't be given away"));
  Press({"Return", "K"});  // Grab's key, for Attack
  Submit("Panel/Apply");
  EXPECT_TRUE(Shows("Every action needs a key"));
  EXPECT_EQ(KeyOf("mapping-attack"), "J");
  Press({"Return", "Up", "Up", "Up", "Up", "Up", "Return", "F"});
  Submit("Panel/Apply");
  EXPECT_EQ(KeyOf("mapping-attack") + KeyOf("mapping-grab"), "KF");

  Start();
  InputPlayer& player = *Input::Current().GetPlayer(1);
  player.AddController(Input::Current().Keyboard());
  game->Step();
  player.SetAllMapsEnabled(true);
  game->Play("hold F\nhold Left", 2);
  EXPECT_TRUE(player.GetButton("Grab"));
  EXPECT_EQ(player.GetAxis("Horizontal"), -1) << "the arrows stay";
  game->Play("release F\nrelease Left", 2);
  player.RemoveAllControllers();
  const std::string prompt = TextImageByPlatform::ChangeTextButtonsWithMappingIDs(
      R"(<sprite name="Grab"> <sprite name="Throw">)", {}, false, "", "", "");
  EXPECT_TRUE(prompt.find(">F<") != prompt.npos && prompt.ends_with(R"(<sprite name="Throw">)")) << prompt;

  Open();
  Submit("Rows/Keys");
  Submit("Panel/Default");
  Press({"Escape", "Escape"});  // asked, and not answered
  Press({"Escape", "Right", "Return"});
  EXPECT_EQ(KeyOf("mapping-grab"), "F");
  ASSERT_EQ(EventSystem::Current()->Selected()->Name(), "Keys");
  Press({"Return"});
  Submit("Panel/Default");
  Submit("Panel/Apply");
  EXPECT_EQ(KeyOf("mapping-grab"), "K");
}

TEST_F(Settings, TheKeyThatStandsInForALostGamepadIsNotGivenToAnAction) {
  Start();
  Open();
  Submit("Rows/Keys");
  std::optional<VirtualGamepad> pad(std::in_place);
  game->Step(3);
  pad->SetButton("a", true);
  game->Step(3);
  ASSERT_TRUE(Shows("Press a key to assign"));
  pad.reset();
  game->Step(60);
  ASSERT_TRUE(Shows("has lost"));
  Press({"Return"});
  EXPECT_TRUE(Shows("Press a key to assign") && !Shows("has lost"));
}

TEST_F(Settings, KeysAreLeafedThroughAlsoAfterTwoQuickClicks) {
  Start();
  Open();
  Submit("Rows/Keys");
  const auto category = [&] { return game->Get<Label>("Keys screen(Clone)/Panel/Category").GetText(); };
  for (int click = 0; click < 2; ++click) {
    Operate("Keys screen(Clone)", "TurnCategory", 1);
    game->Step(5);
  }
  const std::string last = category();
  game->Step(60);
  Press({"Left"});
  EXPECT_NE(category(), last);
}

TEST_F(Settings, TheKeysScreenSaysYesOrNoAndNeverBoth) {
  Start();
  Open();
  Submit("Rows/Keys");
  Press({"Right", "Return", "K"});  // Grab's key, for Attack
  Heard heard;
  const auto answerTo = [&](const char* button) {
    game->Get<Selectable>(button).Select();
    heard.Take();
    Press({"Return"});
    std::istringstream names(heard.Take());
    std::string answer;
    for (std::string name; names >> name;)
      if (name == "Trigger_UI_Confirm" || name == "Trigger_UI_Cancel") answer += name.substr(11);
    return answer;
  };
  EXPECT_EQ(answerTo("Panel/Apply"), "Cancel");
  Press({"Return"});
  for (const char* button : {"Panel/Default", "Panel/Apply", "Panel/Back"})
    EXPECT_EQ(answerTo(button), "Confirm") << button;
}

TEST_F(Settings, NoKeyBothActsAndWorksTheLessons) {
  Start();
  Open();
  Submit("Rows/Keys");
  Press({"Right", "Return", "Z"});
  EXPECT_TRUE(Shows("can't be given away"));
  Press({"Return", "E"});  // which turned a page
  Submit("Panel/Apply");
  EXPECT_TRUE(Shows("Every action needs a key"));
}

TEST_F(Settings, AnotherLanguageShowsAtOnceAndStays) {
  content = folder / "content";
  std::filesystem::copy("content", content, std::filesystem::copy_options::recursive);
  std::ofstream(content / "texts/Languages/Zzz.txt") << "language-name,Arr\nsetting-music,Shanties\n";
  Start();
  Open();
  Press({"Down", "Down", "Down", "Left"});
  EXPECT_TRUE(Shows("Arr") && Shows("Shanties"));
  Press({"Escape"});

  Start();
  Open();
  EXPECT_TRUE(Shows("Shanties"));
  Press({"Down", "Down", "Down", "Right"});
  EXPECT_TRUE(Shows("English") && Shows("Music"));
}

TEST(Resolutions, FitTheDisplay) {
  TestGame game;
  game.Load(R"([ { "name": "Screen", "components": { "UIAspectRatio": {} } } ])");
  game.Step();
  const auto sizes = [&](bool fullscreen) {
    std::string text;
    for (const Vector2Int& size : game.Get<UIAspectRatio>("Screen").Resolutions(fullscreen))
      text += fmt::format("{}x{} ", size.x, size.y);
    return text;
  };
  EXPECT_EQ(sizes(false), "600x450 800x600 1024x768 ");
  EXPECT_EQ(sizes(true), "600x338 800x450 960x540 1024x576 1280x720 1400x788 1920x1080 ");
  EXPECT_EQ(Application::Current().ScreenWidth(), 1024);
  Application::Current().display = {1366, 768};
  EXPECT_EQ(sizes(true), "600x337 683x384 800x450 1024x576 1366x768 ") << "moved to another display";
}

TEST(Resolutions, LeadOnPastThoseThatTheDisplayLacks) {
  TestGame game{WithContent()};
  game.Load(R"([ { "template": "UI/Global/Display", "children": [
    { "name": "Row", "components": { "DisplaySelector": { "_text": "Text" } }, "children": [{ "name": "Text", "components": { "Label": {} } }] } ] } ])");
  std::set<int> chosen;
  for (int press = 0; press < 4; ++press) {
    Application::Current().SetResolution(1024, 768, true);  // its smallest, which it shows instead of smaller ones
    game.Get<DisplaySelector>("Row").OnSwipeTouchAction(-1);
    chosen.insert(SaveGameSettingVariable::Get()->Data().ResolutionType);
  }
  EXPECT_EQ(chosen.size(), 4u);
}

}  // namespace
}  // namespace gearlock
