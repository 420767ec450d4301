/*
 * Shows one gained modifier or projectile as a picture with a text above and one below. Both ways
 * look the item up, fill the view and end in ShowPartGainAnimation, which runs the animation and
 * raises the end trigger after it. The view is reached through View(), which makes it when needed,
 * so no method depends on another having run before.
 */
#include "game/rewards/gains/GenericObjectGainController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/gains/GenericObjectGainView.h"

namespace gearlock {

DESCRIBE(GenericObjectGainController) {
  FIELDS(_genericObjectGainView);
  OPERATIONS(ShowGainMod, ShowGainProjectile, Hide);
}

Ref<GenericObjectGainView> GenericObjectGainController::View() {
  if (!_genericObjectGainView) {
    // A new copy is hidden at once, so that it doesn't show before its picture and texts are set.
    // A view that was set in the field is returned as it is.
    _genericObjectGainView = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<GenericObjectGainView>();
    _genericObjectGainView->Hide();
  }
  return _genericObjectGainView;
}

void GenericObjectGainController::ShowGainMod(const std::string& modID) {
  // The result is used without a test, so modID must name an existing modifier.
  const Ref<ModifierData> modifier = ModifierExtension::GetModifier(modID);
  View()->SetCenterImage(modifier->iconName, "Atlas_Modifier");
  View()->SetUpperText(FormatPattern(GameTextManager::GetText("research-relic-success-up"), modifier->ModifierName()));
  View()->SetBottomText(GameTextManager::GetText("research-relic-success-bottom"));
  ShowPartGainAnimation();
}

void GenericObjectGainController::ShowGainProjectile(const std::string& projectileID) {
  // As with modifiers, the id must name an existing projectile.
  const Ref<ItemResourceData> projectile = ProjectileExtension::GetProjectile(projectileID);
  View()->SetCenterImage(projectile->TankSpriteName, "Atlas_Bullet_Inside");
  View()->SetUpperText(
      FormatPattern(GameTextManager::GetText("research-projectile-success-up"), projectile->GetName()));
  View()->SetBottomText(GameTextManager::GetText("research-projectile-success-bottom"));
  ShowPartGainAnimation();
}

void GenericObjectGainController::ShowPartGainAnimation(Callback<void()> onFinished) {
  Activate();
  View()->SetupEvent({});
  // onFinished runs before the trigger is raised, so those who listen to the trigger find the
  // caller's own work done.
  View()->ShowGainAnimation(Color::White(), [onFinished] {
    onFinished();
    EndTrigger()->Raise();
  });
}

// Hiding before anything was shown makes the view first, as this too goes through View().
void GenericObjectGainController::Hide() { View()->Hide(); }

}  // namespace gearlock
