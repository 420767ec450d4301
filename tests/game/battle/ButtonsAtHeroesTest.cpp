#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/battle/hud/UIPlayerOnboardingController.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

TEST(ButtonsAtHeroes, CoverNeitherFacesNorWhatLiesThere) {
  constexpr int kSeconds = 20, kLooksASecond = 6;
  constexpr Vector3 kFromHandsToFace{0, -1.3f, 0}, kMiddleOfPiece{0, 0.6f, 0}, kHalf{0.5f, 0, 0};
  TestGame game(WithContent());
  ScriptedCrew crew(game, 4);
  SceneManager::Load("GameplayScene");
  int shown = 0, coveringAPiece = 0;
  for (int look = 0; look < kSeconds * kLooksASecond; ++look) {
    for (int frame = 0; frame < 60 / kLooksASecond; ++frame) crew.Step();
    for (const Ref<UIPlayerOnboardingView>& buttons : SceneManager::FindAll<UIPlayerOnboardingView>()) {
      if (buttons->Find<CanvasGroup>()->alpha == 0) continue;
      for (const Ref<Image>& disc : buttons->GetObject().FindAllBelow<Image>()) {
        ++shown;
        const auto isCovered = [&](const Vector3& place) {
          return disc->GetRectangle().ContainsScreenPoint(Camera::Main()->WorldToScreenPoint(place).XY());
        };
        coveringAPiece += GlobalConstant::instance()->grabableOnGroudSet->items.Any([&](const auto& piece) {
          const Vector3 middle = piece->Position() + kMiddleOfPiece;
          return piece->GetObject().HasTag("Scrap") &&
                 (isCovered(middle) || isCovered(middle + kHalf) || isCovered(middle - kHalf));
        });
        for (const Ref<CharacterView>& hero : Crew()) {
          const Vector3 face = hero->itemGrabber()->itemCarrySlot->Position() + kFromHandsToFace;
          EXPECT_FALSE(isCovered(face)) << "player " << hero->PlayerNumber() << " below " << disc->GetObject().Name()
                                        << " of player " << buttons->Model()->playerId();
        }
      }
    }
  }
  EXPECT_GT(shown, 100);
  EXPECT_LT(coveringAPiece, shown / 100) << "of " << shown;  // one that has just come down
}

TEST(NumbersAtHeroes, DoNotLieOnMates) {
  constexpr int kLooks = 240, kFramesBetween = 15;
  constexpr Vector3 kFromHandsToFace{0, -1.3f, 0}, kFromHandsToChest{0, -2.1f, 0};
  constexpr float kHalfWidth = 0.7f;
  TestGame game(WithContent());
  ScriptedCrew crew(game, 4);
  SceneManager::Load("GameplayScene");
  int seen = 0, onMates = 0;
  for (int look = 0; look < kLooks; ++look) {
    for (int frame = 0; frame < kFramesBetween; ++frame) crew.Step();
    const auto inPicture = [&](const Vector3& place) {
      return Camera::Main()->GetObject().InverseTransformPoint(place).XY();
    };
    for (const Ref<CharacterView>& hero : Crew())
      for (const Ref<CharacterView>& mate : Crew()) {
        if (hero == mate) continue;
        ++seen;
        const Vector2 number = inPicture(hero->GetObject().FindChild("Mark")->Child(0)->Position());
        const Vector3 hands = mate->itemGrabber()->itemCarrySlot->Position();
        onMates += Distance(number, inPicture(hands + kFromHandsToFace)) < kHalfWidth ||
                   Distance(number, inPicture(hands + kFromHandsToChest)) < kHalfWidth;
      }
  }
  EXPECT_EQ(seen, kLooks * 4 * 3);
  EXPECT_LT(onMates, seen / 100) << "of " << seen;  // when a friend has just run there
}

using ButtonsAtThings = YardTest;

TEST_F(ButtonsAtThings, TellOfAPunchExactlyWhereItHitsTheLever) {
  Enter(1, R"({ "name": "Lever", "tag": "Lever", "position": [16.5, 0.7, 19], "components": {
    "BoxCollider": {}, "DamageableComponent": {} } })");
  int thrown = 0, seen = 0;
  game.Get<DamageableComponent>("Lever").SetOnDamage([&] { ++thrown; });
  const Ref<UIPlayerOnboardingController> buttons = SceneManager::FindFirst<UIPlayerOnboardingController>();
  for (const float x : {-2.5f, 0.0f, 1.5f}) {
    for (const float z : {-6.0f, -4.5f, -3.0f, -1.5f, 1.5f, 4.5f}) {
      for (const Vector2 way : {Vector2(0, 1), {0, -1}, {1, 0}}) {
        Hero().Warp({16.5f + x, 0, 19 + z});
        Hero().SetDirection(way);
        game.StepSeconds(0.3f);
        const bool isTold = buttons->ChoosePrompts().attack;
        thrown = 0;
        Press("J", 0.5f);
        EXPECT_EQ(thrown, isTold) << x << " " << z << " facing " << way.x << " " << way.y;
        seen += isTold;
      }
    }
  }
  EXPECT_GT(seen, 15);
  EXPECT_LT(seen, 45);
}

TEST_F(ButtonsAtThings, AtAFireAreShownToEveryHeroThereWhoeverComesOrGoes) {
  Enter(2);
  const auto heard = std::make_shared<std::array<std::string, 2>>();  // also while the game ends
  const std::array<std::string, 2>& seen = *heard;
  for (const int player : {0, 1})
    GameplayExtension::GetPlayerSeenDebuffTrigger(player + 1)->RegisterOnRaise([heard, player](std::string hazard) {
      (*heard)[player] = hazard;
    });
  const Vector3 place(16.5f, 0, 19.5f);
  Copy(AssetStore::Load<SceneObject>("Stage/Hazards/Fire"), {.position = place});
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
