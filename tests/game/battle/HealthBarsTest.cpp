/*
 * Drives two health bars without a battle, by changing the model or the enemy behind them and
 * reading back widths, fill and colour. The hero's bar follows its observable values by itself,
 * while the boss's bar has to be told with UpdateHealth after a blow.
 */
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/hud/BossHealthUI.h"
#include "game/battle/hud/UICharHealthController.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/enemy/EnemyBehaviour.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

TEST(HealthBars, AHerosBarWarnsAtAFifthRoundedUp) {
  TestGame game(WithContent());
  game.Load(R"([ { "template": "Character/Prefab_Character_Health", "name": "Bar" } ])");
  const Shared<UICharHealthModel> model = UICharHealthModel::OfPlayer(1);
  game.Get<UICharHealthController>("Bar").SetModel(model);
  // The limit is max / 5 rounded up: 7 / 5 gives 2, so 2 of 7 warns, while 3 of 10 is above its
  // limit of 2. The second 3 of 10 follows 3 of 15, so there only the maximum changes. With a
  // maximum of 0 the bar is empty and warns.
  const struct {
    int health, max;
    bool isDying;
  } cases[] = {{3, 10, false}, {2, 10, true}, {3, 15, true}, {3, 10, false}, {2, 7, true}, {0, 0, true}};
  for (const auto& [health, max, isDying] : cases) {
    model->CharHealth->SetValue(health);
    model->CharMaxHealth->SetValue(max);
    EXPECT_EQ(game.Get<SceneObject>("Glow").IsActiveSelf(), isDying) << health << " of " << max;
    EXPECT_FLOAT_EQ(game.Get<Image>("Fill").FillAmount(), max > 0 ? static_cast<float>(health) / max : 0);
  }
}

TEST(HealthBars, ABossBarFadesInOnceAndItsTrailCatchesUp) {
  TestGame game(WithContent());
  game.Load(
      R"([ { "template": "UI/Health/BossHealth", "name": "Bar" }, { "name": "Boss", "components": { "EnemyBehaviour": {} } } ])");
  BossHealthUI& bar = game.Get<BossHealthUI>("Bar");
  const Rectangle &health = game.Get<Rectangle>("Health"), &trail = game.Get<Rectangle>("Decay");
  const float whole = health.Width();
  bar.SetBoss(&game.Get<EnemyBehaviour>("Boss"));
  bar.ToggleDisplay(true);
  game.Step(5);
  // Comes in the middle of the fade, which must still run to full opacity.
  bar.ToggleDisplay(false);
  game.StepSeconds(1);
  EXPECT_EQ(game.Get<Image>("Health").GetColor().a, 1);

  game.Get<EnemyBehaviour>("Boss").TryGetDamaged(25);
  bar.UpdateHealth();
  game.Step();
  EXPECT_FLOAT_EQ(health.Width(), whole * 0.75f);
  // In one frame the trail closes a sixth of the gap: from a width of 240 the health drops to 180
  // and the trail only to 230.
  EXPECT_NEAR(trail.Width(), whole - whole / 4 / 6, 0.1f);
  game.StepSeconds(1);
  EXPECT_FLOAT_EQ(trail.Width(), health.Width());
}

}  // namespace

}  // namespace gearlock
