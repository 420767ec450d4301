#include "engine/tween/Tween.h"

#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class Lamp : public Component, public IColored, public IRectangle {
  ENGINE_CLASS(Lamp, Component)

 public:
  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }
  Vector2 GetAnchoredPosition() const override { return place; }
  void SetAnchoredPosition(const Vector2& value) override { place = value; }
  Vector2 GetSizeDelta() const override { return size; }
  void SetSizeDelta(const Vector2& value) override { size = value; }

  void Note(const char* what) { notes += what; }
  void Ended() { notes += "end "; }
  Routine Wait(Tween tween) {
    co_await tween;
    notes += "waited ";
  }

  Color color = Color::White();
  Vector2 place, size;
  int money = 0;
  std::string notes;
};
DESCRIBE(Lamp) {}

struct TweenTest : testing::Test {
  TestGame game;
  Ref<Lamp> lamp = NewObject("Lamp")->Add<Lamp>();
  SceneObject& object = lamp->GetObject();
};

}  // namespace

TEST_F(TweenTest, ReachesTheEndInTimeWhateverMovesMeanwhile) {
  Tween move = Tween::Position(lamp, {4, 0, 0}, 1).SetEase(Ease::Linear).SetDelay(0.5f).OnEnd({&*lamp, &Lamp::Ended});
  Tween::To(lamp, &Lamp::money, 10, 1);
  Tween::Alpha(lamp, 0, 1).SetEase(Ease::Linear);
  lamp->StartRoutine(lamp->Wait(move));
  game.Step();
  object.SetPosition({2, 0, 0});  // before the delay is over: there it starts
  object.SetActive(false);
  object.SetActive(true);
  game.StepSeconds(1);
  EXPECT_NEAR(object.Position().x, 3, 0.05f);
  EXPECT_EQ(lamp->money, 10);
  EXPECT_EQ(lamp->color.a, 0);
  EXPECT_EQ(lamp->notes, "");
  game.StepSeconds(0.5f);
  EXPECT_EQ(object.Position().x, 4);
  EXPECT_EQ(lamp->notes, "end ");
  EXPECT_TRUE(move.IsDone());
}
