/*
 * Puts two heroes on opposite sides of a fire and records, for each player, the last text that
 * this player's debuff trigger raised. When one hero walks away, that one's entry must become
 * empty while the other's stays.
 */
#include "game/character/CharacterView.h"
#include "game/data/registry/GameplayExtension.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

using ButtonsAtThings = YardTest;

TEST_F(ButtonsAtThings, AtAFireAreShownToEveryHeroThereWhoeverComesOrGoes) {
  Enter(2);
  const auto heard = std::make_shared<std::array<std::string, 2>>();  // also while the game ends
  const std::array<std::string, 2>& seen = *heard;
  // Players count from 1 in the registry and from 0 in the array.
  for (const int player : {0, 1})
    GameplayExtension::GetPlayerSeenDebuffTrigger(player + 1)->RegisterOnRaise([heard, player](std::string hazard) {
      (*heard)[player] = hazard;
    });
  const Vector3 place(16.5f, 0, 19.5f);
  Copy(AssetStore::Load<SceneObject>("Stage/Hazards/Fire"), {.position = place});
  // Warps a hero beside the fire, turned towards it: the offset (0, 0, -2) makes it face along +z.
  // The 0.3 s let the triggers answer before the checks.
  const auto stand = [&](int player, Vector3 offset) {
    Hero(player).Warp(place + offset);
    Hero(player).SetDirection((-offset).XZ().Normalized());
    game.StepSeconds(0.3f);
  };
  stand(1, {0, 0, -2});
  stand(2, {0, 0, 2});
  EXPECT_EQ(seen[0], "Burn");
  EXPECT_EQ(seen[1], "Burn");
  stand(1, {0, 0, -9});
  EXPECT_EQ(seen[0], "");
  EXPECT_EQ(seen[1], "Burn");
}

}  // namespace
}  // namespace gearlock
