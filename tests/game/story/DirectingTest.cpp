#include "game/character/control/CharacterActionController.h"
#include "game/gameplay/GameplayManager.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/GameChapter.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

using Directing = YardTest;

TEST_F(Directing, EveryMoveCompletesOnceAndGivesTheHeroBack) {
  Enter();
  CharacterActionController& hero = *Hero().CharacterActionController_;
  std::string done;
  const auto moveTo = [&](Vector3 place, char name) {
    hero.CommandMoveTo(
        place, [&done, name] { done += name; }, 1);
  };
  moveTo({3, 0, 3}, 'a');
  game.Step(10);
  EXPECT_FALSE(Hero().IsInputEnabled());
  moveTo({30, 0, 16}, 'b');
  EXPECT_EQ(done, "a");
  game.StepSeconds(4);
  EXPECT_LT(Distance(Hero().Position(), {30, 0, 16}), 0.3f);

  moveTo({3, 0, 3}, 'c');
  game.Step(10);
  hero.InterruptCommand();
  game.Step(2);
  EXPECT_EQ(done, "abc");

  hero.SetMovementSpeed(0);
  moveTo({3, 0, 3}, 'd');
  game.StepSeconds(4);
  EXPECT_EQ(done, "abc");
  game.StepSeconds(2);
  EXPECT_EQ(done, "abcd");
  EXPECT_TRUE(Hero().IsInputEnabled());
}

TEST_F(Directing, HeroesStandStillDuringACutscene) {
  Enter(1, R"({ "template": "Story/CutscenePlayer" })");
  Play("hold D\nwait 20");
  CutscenePlayer::instance->PlayCutscene("Defeat");
  game.StepSeconds(0.5f);
  const Vector3 place = Hero().Position();
  game.StepSeconds(0.5f);
  EXPECT_EQ(Hero().Position(), place);
  CutscenePlayer::instance->StopCutsceneFromRPC();
  game.StepSeconds(0.5f);
  EXPECT_GT(Hero().Position().x, place.x + 1);
}

TEST(Chapter, PlaysItsPiecesAsOneAndEachEventOnce) {
  TestGame game(WithContent());
  ScriptedPlayer player(game);
  game.Load(R"([{ "template": "Story/CutscenePlayer" }])");
  SceneManager::Load("GameplayScene");
  game.StepSeconds(2);
  const auto chapter = AssetStore::Load<GameChapter>("Chapters/Boarding");
  const auto pressOn = [&] {
    for (int i = 0; i < 40 && CutsceneExtension::IsCutscenePlaying(); ++i) game.Play("press Return\nwait 15");
  };
  chapter->Begin(true);
  EXPECT_TRUE(chapter->isRunningOpeningSequence);
  pressOn();
  EXPECT_FALSE(chapter->isRunningOpeningSequence);
  EXPECT_EQ(SceneManager::FindAll<CharacterView>().Count(), 1);

  int completions = 0;
  for (int time = 0; time < 2; ++time) {
    chapter->InvokeChapterEvent(1, [&] { ++completions; });
    EXPECT_EQ(CutsceneExtension::IsCutscenePlaying(), time == 0);
    pressOn();
  }
  EXPECT_EQ(completions, 1);
}

}  // namespace
}  // namespace gearlock
