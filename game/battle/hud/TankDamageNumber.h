#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

/// A number that pops up over a tank and floats away. It is used again and again.
class TankDamageNumber : public Component {
  ENGINE_CLASS(TankDamageNumber, Component)

 public:
  void DisplayNormalDamage(int damage, Vector3 initialPosition);
  void DisplayWeakDamage(int damage, Vector3 initialPosition);
  void DisplaySuperDamage(int damage, Vector3 initialPosition);
  void DisplayBurnDamage(int damage, Vector3 initialPosition);
  void HideAllBG();
  void DisplayDamage(int damage, Vector3 initialPosition);

  Ref<SceneObject> bgImage;  // holds the four backgrounds
  Ref<Image> bgNormalDamage, bgWeakDamage, bgSuperDamage, bgBurnDamage;
  Ref<Label> text;
  bool networkSpawnFlags = false;  // it has its mirror

 private:
  void Dress(Image& background, const Color& textColor);
  void Hide() {
    HideAllBG();  // else its next use would begin with the last one's
    SetActive(false);
  }

  Color textColorNormal = Color::White(), textColorWeak = Color::White(), textColorSuper = Color::White();
};

}  // namespace gearlock
