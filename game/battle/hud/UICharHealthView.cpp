#include "game/battle/hud/UICharHealthView.h"

#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/character/CharacterView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameCharacterVariable.h"

namespace gearlock {

DESCRIBE(UICharHealthView) {
  FIELDS(healthColorGradation, healthFill, healthFrame, healthRedBG, healthRedGlow, yOffsetFromCharacter);
  REQUIRED(healthFill, healthFrame, healthRedBG, healthRedGlow);
}

void UICharHealthView::Init(Shared<UICharHealthModel> model) { Bind(std::move(model)); }

void UICharHealthView::OnEnabled() {
  if (Model()) Invalidate();
}

void UICharHealthView::Invalidate() {
  Unsubscribe();
  if (Model() && Model()->CharacterVar) {
    _heard = Model();
    for (const Ref<IntVariable>& value : {_heard->CharHealth, _heard->CharMaxHealth})
      value->SetOnValueChange({this, &Self::UpdateHealthFill});
    UpdateHealthFill();
    if (!_heard->CharacterVar->Deathable) Deactivate();
  }
  BaseView::Invalidate();
}

void UICharHealthView::Unsubscribe() {
  if (const Shared<UICharHealthModel> heard = std::exchange(_heard, {}))
    for (const Ref<IntVariable>& value : {heard->CharHealth, heard->CharMaxHealth})
      value->UnsetOnValueChange({this, &Self::UpdateHealthFill});
}

void UICharHealthView::Activate() {
  if (!Model() || Model()->CharacterVar->Deathable) ShowImages(true);
}

void UICharHealthView::ShowImages(bool areShown) {
  for (const Ref<Image>& image : {healthFill, healthFrame, healthRedBG, healthRedGlow}) image->SetEnabled(areShown);
}

void UICharHealthView::UpdateHealthFill() {
  const auto health = static_cast<float>(Model()->CharHealth->Value()),
             max = static_cast<float>(Model()->CharMaxHealth->Value());
  const float share = max > 0 ? health / max : 0;
  healthFill->SetFillAmount(share);
  healthFill->SetColor(healthColorGradation.Evaluate(share));
  if (isDying == (health <= std::ceil(max * 0.2f))) return;
  isDying = !isDying;
  glowTimer = 0;
  Logger::Log(isDying ? "Dying" : "No longer dying");
  healthRedBG->SetActive(isDying);
  healthRedGlow->SetActive(isDying);
}

void UICharHealthView::OnUpdate() {
  if (!isDying) return;
  glowTimer += Time::Delta() * 5;
  healthRedGlow->SetColor({1, 1, 1, (std::sin(glowTimer) + 1) / 2});
}

void UICharHealthView::OnLateUpdate() {
  const Ref<CharacterView> hero = _heard ? _heard->CharacterVar->Value : nullptr;
  const bool isInSight = hero && hero->GetObject().IsActiveInHierarchy() && Camera::Main();
  healthFrame->SetActive(isInSight);
  if (!isInSight) return;
  PlaceOverFloor(*Find<Rectangle>(), hero->Position() + Vector3::Up() * yOffsetFromCharacter, *Camera::Main());
}

}  // namespace gearlock
