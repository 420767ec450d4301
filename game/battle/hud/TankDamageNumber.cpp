#include "game/battle/hud/TankDamageNumber.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace gearlock {

DESCRIBE(TankDamageNumber) {
  FIELDS(bgImage, bgNormalDamage, bgWeakDamage, bgSuperDamage, bgBurnDamage, textColorNormal, textColorWeak,
         textColorSuper, text);
  REQUIRED(bgImage, bgNormalDamage, bgWeakDamage, bgSuperDamage, bgBurnDamage, text);
}

void TankDamageNumber::DisplayNormalDamage(int damage, Vector3 initialPosition) {
  Dress(*bgNormalDamage, textColorNormal);
  DisplayDamage(damage, initialPosition);
}

void TankDamageNumber::DisplayWeakDamage(int damage, Vector3 initialPosition) {
  Dress(*bgWeakDamage, textColorWeak);
  DisplayDamage(damage, initialPosition);
}

void TankDamageNumber::DisplaySuperDamage(int damage, Vector3 initialPosition) {
  Dress(*bgSuperDamage, textColorSuper);
  DisplayDamage(damage, initialPosition);
}

void TankDamageNumber::DisplayBurnDamage(int damage, Vector3 initialPosition) {
  Dress(*bgBurnDamage, textColorSuper);
  DisplayDamage(damage, initialPosition);
}

void TankDamageNumber::HideAllBG() {
  for (const Ref<Image>& background : {bgNormalDamage, bgWeakDamage, bgSuperDamage, bgBurnDamage})
    background->SetActive(false);
}

void TankDamageNumber::Dress(Image& background, const Color& textColor) {
  HideAllBG();
  background.SetActive(true);
  text->SetColor(textColor);
}

void TankDamageNumber::DisplayDamage(int damage, Vector3 initialPosition) {
  for (SceneObject* part : {bgImage.Get(), &text->GetObject(), &GetObject()}) Tween::KillAllOf(part);

  bgImage->SetLocalScale({});
  bgImage->SetLocalEulerAngles({});
  Tween::Scale(bgImage, 1, 0.4f).SetEase(Ease::OutBack).SetDelay(0.1f);
  Tween::ShakeRotation(bgImage, 0.4f, {10, 10, 10}, 50);

  text->SetNumber(damage);
  Tween::Scale(text, 1, 0.4f).SetFrom(Vector3(2, 2, 2)).SetEase(Ease::InQuad);

  SetPosition(initialPosition);
  Tween::Position(this, initialPosition + Vector3(0, 1, 0.1f), 1.5f).SetEase(Ease::OutSine).OnEnd({this, &Self::Hide});
}

}  // namespace gearlock
