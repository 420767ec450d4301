/*
 * Checks that an Activity takes back its settings when the coroutine holding it ends, whichever
 * way that happens. Glow sets a plain flag and a contested colour, then waits while the tests end
 * it and read both again. Colour changes and end hooks go into one log string, so their order can
 * be compared.
 */
#include "engine/object/Describe.h"
#include "engine/scene/Activity.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class MoodLight : public Component {
  ENGINE_CLASS(MoodLight, Component)

 public:
  Routine Glow(std::string color, float seconds) {
    Activity glow(*this);
    glow.Set(this, &MoodLight::color, color);
    glow.Set(this, &MoodLight::isHot, true);
    glow.AtEnd({this, [this, color] { log += "-" + color; }});
    co_await Seconds(seconds);
  }

  bool isHot = false;
  std::string log;
  Contested<std::string> color{"grey", {this, [this](const std::string& now) { log += " " + now; }}};
};
DESCRIBE(MoodLight) {}

}  // namespace

TEST(Activity, TakesBackWhatItSetHoweverItEnds) {
  TestGame game;
  game.Load(R"([ { "name": "MoodLight", "components": { "MoodLight": {} } } ])");
  MoodLight& lamp = game.Get<MoodLight>("MoodLight");
  game.Step();

  const struct {
    const char* how;
    // The last case switches the lamp on again at once, so the routine must not carry on with it.
    std::function<void(const Routine&)> end;
  } cases[] = {{"by itself", [&](const Routine&) { game.StepSeconds(2); }},
               {"stopped", [](const Routine& glow) { glow.Stop(); }},
               {"switched off", [&](const Routine&) { lamp.SetActive(false), lamp.SetActive(true); }}};
  for (const auto& [how, end] : cases) {
    const Routine glow = lamp.StartRoutine(lamp.Glow("red", 1));
    EXPECT_TRUE(lamp.isHot) << how;
    EXPECT_EQ(lamp.color.Get(), "red") << how;
    end(glow);
    game.Step();
    EXPECT_FALSE(lamp.isHot) << how;
    EXPECT_EQ(lamp.color.Get(), "grey") << how;
  }
}

TEST(Activity, OfSeveralWishesTheLatestThatStillStandsCounts) {
  TestGame game;
  game.Load(R"([ { "name": "MoodLight", "components": { "MoodLight": {} } } ])");
  MoodLight& lamp = game.Get<MoodLight>("MoodLight");
  game.Step();

  const Routine red = lamp.StartRoutine(lamp.Glow("red", 10));
  const Routine blue = lamp.StartRoutine(lamp.Glow("blue", 10));
  lamp.color = "white";  // what shines once nobody wants anything else
  red.Stop();
  EXPECT_EQ(lamp.color.Get(), "blue");
  blue.Stop();
  // Stopping red logs only its end hook, as blue still holds the colour. White, set beneath both,
  // shows after "-blue", once blue lets go.
  EXPECT_EQ(lamp.log, " red blue-red-blue white");
}
