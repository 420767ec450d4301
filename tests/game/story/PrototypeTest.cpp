/*
 * Plays two prototype scenes from the outside, with scripted keys and clicks, and follows them by
 * the texts on screen and the state of quests. The waits between inputs are part of the tests: a
 * click is meant to be ignored at one moment and to count at a later one.
 */
#include "engine/quest/Quest.h"
#include "engine/quest/QuestJournal.h"
#include "engine/render/Camera.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/story/prototype/GoalAI.h"
#include "tests/game/tools/ToolScene.h"

namespace gearlock {

namespace {

TEST(StoryPrototype, PlaysToItsEnd) {
  ToolScene game;
  game.Open("StoryPrototype");
  game.Await("text cold night");
  game.Play("wait 5\npress Return\nawait text stove", 3);
  EXPECT_FALSE(Shows("cold night")) << "the bubble of the speaker before goes";
  // This click falls into the slide of the panels and must be lost. The next script repeats it
  // after 40 frames, when it has to work.
  game.Play("press Return\nwait 5\npress Return\nawait text Five logs\nclick 640 300", 3);
  EXPECT_FALSE(Shows("seat by the stove")) << "no click counts while the panels slide";
  game.Play("wait 40\nclick 640 300\nawait text seat by the stove\nwait 40\nclick 640 300\nawait text Chop chop", 2);
  EXPECT_LT(Distance(SceneManager::FindFirst<CharacterView>()->Position(), Vector3(13.5f, 0, 10.5f)), 1);
  EXPECT_GT(game.Get<SceneObject>("Morv").Position().x, 31);

  game.Play("hold A\nwait 38\nrelease A\nwait 20\npress K\nwait 40\nhold D\nwait 120\nrelease D\nwait 10\npress K", 60);
  const auto logs = game.Get<SceneObject>("Lumber yard").FindAllBelow<GrabableComponent>();
  // One log has been delivered with the keys, so the count starts at 1 / 5. The loop reads the
  // count before it adds a log: at i = 4 it still shows 4 / 5, and that log makes five.
  for (int i = 1; i < 5; ++i) {
    EXPECT_TRUE(Shows(FormatPattern("Collect Lumber : {0} / 5", i)));
    EXPECT_FALSE(Shows("Warm at last"));
    game.Get<GrabableAbsorber>("Box").AbsorbGrabable(logs[i - 1]);
    game.Step(5);
  }
  game.Play("await text Warm at last\nwait 5\npress Return\nawait scene QuestPrototype", 5);
}

TEST(QuestPrototype, TheAgentFinishesQuestsAndTheKnightBreaksABarrel) {
  ToolScene game;
  game.Open("QuestPrototype");
  GoalAI& agent = game.Get<GoalAI>("Agent");
  for (int round = 0; round < 3; ++round) {
    for (int frame = 0; frame < 900 && !agent.ActiveQuest(); ++frame) game.Step();
    // The quest is held here because the agent has no active quest any more once it is finished,
    // and its final state is still to be read.
    const Ref<Quest> quest = agent.ActiveQuest();
    ASSERT_TRUE(quest);
    for (int frame = 0; frame < 1800 && agent.ActiveQuest(); ++frame) game.Step();
    EXPECT_EQ(quest->State(), QuestState::Successful);
  }

  const Ref<SceneObject> barrel = SceneManager::FindByName("Barrel");
  const Vector3 point = Camera::Main()->WorldToScreenPoint(barrel->Position() + Vector3::Right());
  const Rect screen = Camera::Main()->PixelRect();
  // The camera measures y from the bottom and a click from the top, hence the subtraction: in a
  // view 720 high, a point at 200 is clicked at 520.
  game.Play(FormatPattern("click {0} {1}", RoundToInt(point.x), RoundToInt(screen.height - point.y)), 120);
  // The reference turns false when the barrel is destroyed. It must still hold after the walk, so
  // that the blow below is what breaks it.
  ASSERT_TRUE(barrel);
  Input::Current().Mouse()->SetElement(1, true);
  game.StepSeconds(0.7f);
  EXPECT_FALSE(barrel);
}

}  // namespace

}  // namespace gearlock
