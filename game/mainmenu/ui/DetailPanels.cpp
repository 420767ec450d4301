#include "game/mainmenu/ui/DetailPanels.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(ProjectileStatsView) {
  FIELDS(_textSTR, _textDUR, _textSPD);
  REQUIRED(_textSTR, _textDUR, _textSPD);
}
DESCRIBE(HeroAmmoDetailView) {
  FIELDS(_imagePicker, _textName, _textDescription, _stats, _animateOnIn);
  REQUIRED(_textName, _textDescription, _stats);
}
DESCRIBE(ModifierDetailView) {
  FIELDS(textModifierName, textModifierDescription);
  REQUIRED(textModifierName, textModifierDescription);
}

static void SwingIn(SceneObject* panel) {
  Tween::KillAllOf(panel);
  panel->SetLocalEulerAngles({0, 0, -6});
  panel->SetLocalScale({0.3f, 0.3f, 1});
  Tween::LocalRotation(panel, {}, 0.2f).SetEase(Ease::OutBack);
  Tween::Scale(panel, 1, 0.2f).SetEase(Ease::OutExpo);
}

void ProjectileStatsView::Show(const Ref<ItemResourceData>& projectile) {
  SetActive(static_cast<bool>(projectile));
  if (!projectile) return;
  _textSTR->SetNumber(projectile->Damage());
  _textDUR->SetNumber(projectile->MidAirDamage());
  _textSPD->SetText(GeneralText(projectile->AirSpeed()));
}

void HeroAmmoDetailView::UpdateData(Ref<ItemResourceData> projectile) {
  if (!projectile) return Deactivate();
  UpdateData(projectile->GetName(), projectile->GetDescription(), projectile->TankSpriteName);
  _stats->Show(projectile);
}

void HeroAmmoDetailView::UpdateData(const std::string& name, const std::string& description,
                                    const std::string& spriteName) {
  Activate();
  if (_animateOnIn) SwingIn(&GetObject());
  _textName->SetText(name);
  _textDescription->SetText(description);
  _stats->Show(nullptr);
  if (_imagePicker) _imagePicker->ChangeSprite(spriteName);
}

void ModifierDetailView::UpdateData(Ref<ModifierData> modifier) {
  if (!modifier) return Deactivate();
  Activate();
  SwingIn(&GetObject());
  textModifierName->SetText(modifier->ModifierName());
  textModifierDescription->SetText(modifier->ModifierDescription());
}

}  // namespace gearlock
