/*
 * Shows the picture of the current biome and fits it to the camera. The sprite follows the biome
 * variable, while size and place are worked out again only when the camera's orthographic size
 * changes.
 */
#include "engine/render/Camera.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

/// The biome behind the tank, kept as high as the camera's picture.
class GameplayBackgroundView : public Component {
  ENGINE_CLASS(GameplayBackgroundView, Component)

  void OnEnabled() override {
    if (!_biomeVariable) _biomeVariable = VariableGetter::GetCurrentBiomeID();
    WhileEnabled(_biomeVariable->OnValueChange(), {this, &Self::ShowBiome});
    // The listener hears only later changes, so the present value has to be shown here.
    ShowBiome();
  }

  void ShowBiome() { _backgroundAtlas->ChangeSprite("BG_InTank_" + _biomeVariable->Value()); }

  void OnLateUpdate() override {
    // Returns before the size is stored, so a missing renderer only delays the fit to a later
    // frame.
    if (!cam || cam->orthographicSize == prefOrthoSize || !Find<SpriteRenderer>()) return;
    prefOrthoSize = cam->orthographicSize;
    // The width assumes a 16:9 picture. Size 5.4 with a height of 1080 gives half width 9.6 and
    // scale 1.
    const float halfWidth = prefOrthoSize * 16 / 9, scale = prefOrthoSize / backgroundSize.y * 200;
    Vector3 position = GetObject().LocalPosition();
    position.x = isTemporaryFullScreen ? 0 : halfWidth - 0.005f * backgroundSize.x * scale;
    GetObject().SetLocalPosition(position);
    GetObject().SetLocalScale(isTemporaryFullScreen ? Vector3(halfWidth / backgroundSize.x * 200, scale, 1)
                                                    : Vector3::One() * scale);
  }

  Ref<Camera> cam;  // without one the picture keeps its size
  Ref<AtlasPicker> _backgroundAtlas;
  Ref<StringVariable> _biomeVariable;
  Vector2 backgroundSize{1920, 1080};
  bool isTemporaryFullScreen = false;  // centred and stretched; else it ends at the right edge

  // Negative, so that the first real size counts as a change.
  float prefOrthoSize = -1;
};

DESCRIBE(GameplayBackgroundView) {
  FIELDS(cam, _backgroundAtlas, _biomeVariable, backgroundSize, isTemporaryFullScreen);
  REQUIRED(_backgroundAtlas);
}

}  // namespace gearlock
