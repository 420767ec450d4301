#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/merchant/MerchantServiceView.h"
#include "game/mainmenu/merchant/MerchantServices.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GameEvent;
class HeroAmmoDetailView;
class SwipeTouchInputDetect;

/// A carousel of the crew's projectiles; the one in front can be upgraded.
class UIMerchantUpgradeView : public View<UIMerchantUpradeModel, MerchantServiceView> {
  ENGINE_CLASS(UIMerchantUpgradeView, MerchantServiceView)

 public:
  void Invalidate() override;
  void AnimRight() { Move(1); }
  void AnimLeft() { Move(-1); }
  void ButtonBuyItemUprade();
  /// The one in front.
  MerchantUpradeData Selected() const;

  /// On guests. The slide is 1 to the right, -1 to the left or 0.
  void SetImageDataFromRPC(const std::string& projectileID, int price, int slide);

 private:
  void OnWake() override;
  void OnUpdate() override;
  void Move(int step);
  void Upgrade();
  void Show(const MerchantUpradeData& slot, int slide);
  void Slide(int direction);

  Ref<AtlasUIPicker> _selectedImage, _nextImage;
  Ref<Label> _upgradePriceText;
  Ref<Button> _upgradeButton;
  List<Ref<SceneObject>> _shownWithUpgrade;
  Ref<SceneObject> _noUpgradeText;
  Ref<HeroAmmoDetailView> _projectileDetailView;  // of what it can become
  // Optional.
  Ref<SceneObject> vfxUpgradeTemplate;
  Ref<GameEvent> _eventOnChange, _eventOnUpgrade;
  Ref<SwipeTouchInputDetect> _swipeTouchInputDetect;

  int _currentSelected = 0;
  Tween _slide;
};

}  // namespace gearlock
