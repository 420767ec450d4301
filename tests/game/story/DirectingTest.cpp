/*
 * Sends heroes, followers and cutscene characters through commands in a running game, steps
 * simulated time, and reads off where they stand, whether input is back and how often callbacks
 * ran. The Directing tests enter a yard through their shared fixture, some with a cutscene player
 * or other objects added to the scene. The tests after them load scenes or data of their own. An
 * expectation that follows a call without a step between them demands that the call itself does
 * the work, so inserting steps there would weaken the test.
 */
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "game/character/control/CharacterActionController.h"
#include "game/character/control/IAnimatable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameChapter.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/CutsceneRunners.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/Texts.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

using Directing = YardTest;

TEST_F(Directing, EveryMoveCompletesOnceAndGivesTheHeroBack) {
  Enter();
  CharacterActionController& hero = *Hero().CharacterActionController_;
  // Completions append their letters here, so the string shows order as well as number: "abc"
  // rules out a lost, a doubled and a swapped completion alike.
  std::string done;
  const auto moveTo = [&](Vector3 place, char name) {
    // The letter is captured by value because the callback may run after moveTo has returned; the
    // string outlives the command and can be captured by reference.
    hero.CommandMoveTo(
        place, [&done, name] { done += name; }, 1);
  };
  moveTo({3, 0, 3}, 'a');
  game.Step(10);
  EXPECT_FALSE(Hero().IsInputEnabled());
  // No step separates this command from the check, so the move it replaces must complete inside
  // the call and not a frame later.
  moveTo({30, 0, 16}, 'b');
  EXPECT_EQ(done, "a");
  game.StepSeconds(4);
  EXPECT_LT(Distance(Hero().Position(), {30, 0, 16}), 0.3f);

  moveTo({3, 0, 3}, 'c');
  game.Step(10);
  // An interrupted move counts as completed too. The check below also covers 'b', which must have
  // completed once on arrival.
  hero.InterruptCommand();
  game.Step(2);
  EXPECT_EQ(done, "abc");

  // At speed zero the hero can't arrive, so only a time limit can complete this move: it must lie
  // between four and six seconds.
  hero.SetMovementSpeed(0);
  moveTo({3, 0, 3}, 'd');
  game.StepSeconds(4);
  EXPECT_EQ(done, "abc");
  game.StepSeconds(2);
  EXPECT_EQ(done, "abcd");
  EXPECT_TRUE(Hero().IsInputEnabled());
}

TEST_F(Directing, AHeroWhoDancesStopsToWalkWhereTheyAreSent) {
  Enter();
  // Half a second more than the idle time, so that the dance has begun. Without the assertion
  // below, running at the end would prove nothing about leaving the dance.
  game.StepSeconds(Tuning().idleTimeBeforeDance + 0.5f);
  ASSERT_EQ(Hero().animator()->StateName(), "dance");
  Hero().CharacterActionController_->CommandMoveTo({30, 0, 16}, {}, 1);
  game.StepSeconds(0.5f);
  EXPECT_EQ(Hero().animator()->StateName(), "run");
}

TEST_F(Directing, HeroesStandStillDuringACutscene) {
  Enter(1, R"({ "template": "Story/CutscenePlayer" })");
  // D is never released, so the hero has a reason to walk through the whole test. Standing still
  // is then due to the cutscene, and walking on afterwards needs no new press.
  Play("hold D\nwait 20");
  CutscenePlayer::instance->PlayCutscene("Defeat");
  game.StepSeconds(0.5f);
  // The place is taken half a second into the cutscene, which gives the hero time to come to rest;
  // from then on it must not change at all.
  const Vector3 place = Hero().Position();
  game.StepSeconds(0.5f);
  EXPECT_EQ(Hero().Position(), place);
  CutscenePlayer::instance->StopCutsceneFromRPC();
  game.StepSeconds(0.5f);
  EXPECT_GT(Hero().Position().x, place.x + 1);
}

TEST_F(Directing, AFollowerKeepsItsDistanceAndIsGivenBack) {
  Enter(1, R"({ "name": "Leader", "position": [28, 0, 16.5] })");
  CharacterActionController& hero = *Hero().CharacterActionController_;
  SceneObject& leader = game.Get<SceneObject>("Leader");
  hero.CommandFollow(&leader, 1);
  // The leader first stays where it was loaded, then jumps 10.5 units along z, from 16.5 to 6.
  // Both times the hero must end up between 0.7 and 2.3 units away.
  for (const Vector3& place : {Vector3(28, 0, 16.5f), Vector3(28, 0, 6)}) {
    leader.SetPosition(place);
    game.StepSeconds(2.5f);
    EXPECT_NEAR(Distance(Hero().Position(), place), 1.5f, 0.8f);
    EXPECT_FALSE(Hero().IsInputEnabled());
  }
  // Nothing else ends the follow command here, so losing its target has to return the input. The
  // reference to the leader must not be used from here on.
  Destroy(&leader);
  game.Step(3);
  EXPECT_TRUE(Hero().IsInputEnabled());
}

TEST_F(Directing, AStandaloneCutsceneHidesTheHeroesUntilItIsOver) {
  Enter(1,
        R"({ "template": "Story/CutscenePlayer" }, { "name": "Runner", "components": { "StandaloneCutscenePlayer": {},
    "CutsceneLinker": { "cutscenePieces": ["Cutscenes/Defeat", null, "Cutscenes/Border", null] } } })");
  // The linker lists two cutscenes and two nulls. Joining must pass over the nulls and leave a
  // single reset in the combined list.
  const Ref<CutsceneData> joined = game.Get<CutsceneLinker>("Runner").JoinPieces();
  EXPECT_EQ(std::ranges::count(joined->Commands(), CutsceneCommandType::resetCutscene,
                               [](const auto& command) { return command->_commandType; }),
            1);
  // Playing twice before a step checks that hiding doesn't add up: the single stop below must
  // bring the hero back, and without waiting for a frame.
  for (int time = 0; time < 2; ++time) game.Get<StandaloneCutscenePlayer>("Runner").PlayCutscene(joined);
  game.Step(5);
  EXPECT_FALSE(Hero().GetObject().IsActiveSelf());
  CutscenePlayer::instance->StopCutsceneFromRPC();
  EXPECT_TRUE(Hero().GetObject().IsActiveSelf());
}

TEST_F(Directing, AClipPlaysOnceWithoutAnActionController) {
  Enter(1, R"({ "template": "Story/CutscenePlayer" })");
  const auto cheer = AssetStore::Load<AnimationClip>("Animation/Hero/Cheer");
  int completions = 0;
  CutscenePlayer& player = *CutscenePlayer::instance.Get();
  // The routine must run up to its first wait inside StartRoutine, as the flag is expected before
  // the game has stepped.
  player.StartRoutine(player.CustomAnimCorout(Hero().Find<IAnimatable>(), cheer, [&] { ++completions; }));
  EXPECT_TRUE(Hero().FindBelow<Animator>()->GetBool("csAction"));
  game.StepSeconds(cheer->Length() + 0.1f);
  EXPECT_FALSE(Hero().FindBelow<Animator>()->GetBool("csAction"));
  EXPECT_EQ(completions, 1);
}

TEST(CutsceneManager, StartsAGroupWhenTheOneBeforeHasCompleted) {
  // Execute only counts and never completes the command, so the test itself decides when a command
  // is over.
  struct Noted : CutsceneCommand {
    void Execute() override { ++executions; }
    int executions = 0;
  };
  TestGame game;
  game.Load(R"([ { "name": "Runner", "components": { "CutsceneManager": {} } } ])");
  const auto first = Make<Noted>(), late = Make<Noted>(), next = Make<Noted>();
  // This puts the second command in the first one's group, to start a second later. The third is
  // not marked and waits for that whole group.
  late->_isParallelWithPrevious = true;
  late->_activationDelay = 1;
  // The digits are the executions of first, late and next. After 0.5 s the delay still runs:
  // "100". At 1.5 s late has started, but next waits for it although first is complete: "110".
  // Once late completes too, next follows: "111".
  const auto after = [&](float seconds) {
    game.StepSeconds(seconds);
    return fmt::format("{}{}{}", first->executions, late->executions, next->executions);
  };
  game.Get<CutsceneManager>("Runner").RunCommands({first, late, next});
  EXPECT_EQ(after(0.5f), "100");
  first->Complete();
  EXPECT_EQ(after(1), "110");
  late->Complete();
  EXPECT_EQ(after(0.1f), "111");
}

TEST(CSECommand, RefreshesOnceAfterAChange) {
  TestGame game;
  game.Load(R"([ { "name": "Preview", "components": { "CSECommand": { "isDirty": true } } } ])");
  // Three frames with one log entry mean that the refresh happens once for the change and not in
  // each frame.
  game.Step(3);
  EXPECT_EQ(std::ranges::count(game->Log().Entries(), "Update Preview After Set Dirty", &LogEntry::text), 1);
}

TEST(Actors, ABoarderWalksAsItIsToldAndHarmsNobody) {
  TestGame game(WithContent());
  ScriptedPlayer player(game);
  game.Load(R"([{ "template": "Story/CutscenePlayer" }])");
  TankData::GetEnemyTank()->SetTank("Empty Enemy");
  SceneManager::Load("GameplayScene");
  game.StepSeconds(3);
  // The first move gives no duration and the second takes two seconds. The spoken line at the end
  // keeps the cutscene open until Return is pressed, which is why there is no completion before
  // that.
  AssetStore::Current().AddData("Cutscenes", R"({ "Visitor": { "class": "CutsceneData", "_commands": [
    { "charMove": "Enemy/Mite", "at": [4.5, 0, 7.5] },
    { "charMove": "Enemy/Mite", "at": [10.5, 0, 7.5], "seconds": 2 },
    { "charAnimate": "Enemy/Mite", "action": "jump" },
    { "charTalk": "Enemy/Mite", "text": "cutscene-skip" } ] } })");
  int completions = 0;
  CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Visitor"), [&] { ++completions; });
  game.StepSeconds(1);
  const Ref<EnemyBehaviour> mite = SceneManager::FindFirst<EnemyBehaviour>();
  ASSERT_TRUE(mite);
  // One second into a two-second walk from x 4.5 to 10.5 is the middle, 7.5. The tolerance of 1.2
  // allows for about 0.4 s at three units a second.
  EXPECT_NEAR(mite->Position().x, 7.5f, 1.2f);
  game.StepSeconds(6);
  EXPECT_LT(Distance(mite->Position(), {10.5f, 0, 7.5f}), 0.5f) << "it doesn't go for the hero beside it";
  // A mite scaled to zero would pass the check of its position and yet be invisible.
  EXPECT_NE(mite->GetObject().LocalScale(), Vector3());
  EXPECT_EQ(completions, 0);
  game.Play("press Return", 5);
  EXPECT_EQ(completions, 1);
}

TEST(Chapter, PlaysItsPiecesAsOneAndEachEventOnce) {
  TestGame game(WithContent());
  ScriptedPlayer player(game);
  game.Load(R"([{ "template": "Story/CutscenePlayer" }])");
  SceneManager::Load("GameplayScene");
  game.StepSeconds(2);
  AssetStore::Current().AddData("Chapters", R"({ "Tale": { "class": "GameChapter",
    "startingCutscenes": ["Border", "Boarding"],
    "events": [{ "eventActivatorId": 1, "cutscenes": ["Boarding_Vault"] }] } })");
  const auto chapter = AssetStore::Load<GameChapter>("Chapters/Tale");
  // Presses through whatever is playing, at most 40 times, so a cutscene that never ends fails an
  // expectation instead of hanging the test.
  const auto pressOn = [&] {
    for (int i = 0; i < 40 && CutsceneExtension::IsCutscenePlaying(); ++i) game.Play("press Return\nwait 15");
  };
  // The object must be found while it is inactive as well, since the opening switches it off and
  // the result is dereferenced unchecked.
  const auto followsHeroes = [] { return SceneManager::FindByName("Follow", true)->IsActiveSelf(); };
  chapter->Begin(true);
  EXPECT_TRUE(chapter->isRunningOpeningSequence);
  EXPECT_FALSE(followsHeroes());
  pressOn();
  EXPECT_FALSE(chapter->isRunningOpeningSequence);
  EXPECT_TRUE(followsHeroes());
  // The cutscenes must leave no second character behind in the scene.
  EXPECT_EQ(SceneManager::FindAll<CharacterView>().Count(), 1);

  int completions = 0;
  // The first call starts the event's cutscene and completes once it is over. The second must
  // neither play anything nor call its callback, so the count stays at one.
  for (int time = 0; time < 2; ++time) {
    chapter->InvokeChapterEvent(1, [&] { ++completions; });
    EXPECT_EQ(CutsceneExtension::IsCutscenePlaying(), time == 0);
    pressOn();
  }
  EXPECT_EQ(completions, 1);
}

}  // namespace
}  // namespace gearlock
