/*
 * Lets a scripted crew of four play the gameplay scene for 20 seconds and checks six times a
 * second that no visible button image lies over any hero's face on the screen.
 */
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/presentation/hud/UIPlayerOnboardingView.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

TEST(ButtonsAtHeroes, NeverCoverAFace) {
  constexpr int kSeconds = 20, kLooksASecond = 6;
  // The face is taken to be 1.3 below the carrying slot.
  constexpr Vector3 kFromHandsToFace{0, -1.3f, 0};
  TestGame game(WithContent());
  ScriptedCrew crew(game, 4);
  SceneManager::Load("GameplayScene");
  int shown = 0;
  for (int look = 0; look < kSeconds * kLooksASecond; ++look) {
    // 60 / 6 gives 10 frames between looks, and 120 looks in all.
    for (int frame = 0; frame < 60 / kLooksASecond; ++frame) crew.Step();
    for (const Ref<UIPlayerOnboardingView>& buttons : SceneManager::FindAll<UIPlayerOnboardingView>()) {
      if (buttons->Find<CanvasGroup>()->alpha == 0) continue;
      for (const Ref<Image>& disc : buttons->GetObject().FindAllBelow<Image>()) {
        ++shown;
        for (const Ref<CharacterView>& hero : Crew()) {
          const Vector3 face = hero->itemGrabber()->itemCarrySlot->Position() + kFromHandsToFace;
          EXPECT_FALSE(disc->GetRectangle().ContainsScreenPoint(Camera::Main()->WorldToScreenPoint(face).XY()))
              << "player " << hero->PlayerNumber() << " below " << disc->GetObject().Name() << " of player "
              << buttons->Model()->playerId();
        }
      }
    }
  }
  // Without this the test would pass if hardly any buttons ever showed.
  EXPECT_GT(shown, 100);
}

}  // namespace
}  // namespace gearlock
