/*
 * Tweens that brighten, tilt or enlarge an object and leave it at its normal look, so they can be
 * played again.
 */
#include "game/rewards/gains/IObjectProgressionView.h"

#include "engine/render/Material.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"

namespace gearlock {

// Needs no reset at the end, as the tween itself runs from double brightness down to white.
void PieceMotion::Flash(Image& image, float duration) {
  image.OwnMaterial()->SetMainColor({2, 2, 2, 1});
  Tween::MaterialColor(image.OwnMaterial(), "_Color", Color::White(), duration);
}

void PieceMotion::Wobble(SceneObject& object, float duration) {
  object.SetLocalEulerAngles({0, 0, 5});
  Tween::LocalRotation(&object, {}, duration).SetEase(Ease::OutBack);
}

void PieceMotion::Blaze(Image& image, float duration) {
  const Ref<Material> material = image.OwnMaterial();
  material->SetMainColor(Color::White());
  Tween::MaterialColor(material, "_Color", {5, 5, 5, 1}, duration).SetEase(Ease::InExpo).OnEnd([material] {
    material->SetMainColor(Color::White());
  });
}

// Grows to 1.2 and snaps to 1, so it suits only objects that rest at scale 1.
void PieceMotion::Swell(SceneObject& object, float duration) {
  Tween::Scale(&object, {1.2f, 1.2f, 1}, duration).SetEase(Ease::InExpo).OnEnd([swollen = Ref(&object)] {
    swollen->SetLocalScale(Vector3::One());
  });
}

}  // namespace gearlock
