// What lets a layout differ by language. Only content names these classes, so they have no header.
#include "engine/ui/Button.h"
#include "game/core/Core.h"
#include "game/presentation/text/zuSystemLanguage.h"

namespace gearlock {

/// Content's names for zuSystemLanguage::eLanguage.
ENGINE_ENUM(LayoutLanguage, NOT_SUPPROT = -1, JAPANESE, ENGLISH, CHINESE, TRADITIONAL_CHINESE, FRANCE, GERMANY, MAX);

/// Moves or scales its object when the scene starts in a certain language.
class zuTransformAdjust : public Component {
  ENGINE_CLASS(zuTransformAdjust, Component)

  static bool IsInUse(LayoutLanguage language) {
    return language != LayoutLanguage::MAX &&
           zuSystemLanguage::IsUseLanguage(static_cast<zuSystemLanguage::eLanguage>(language));
  }

  void OnStart() override {
    if (!Find<Rectangle>()) return;
    if (IsAdjustPos && IsInUse(AdjustPosLanguage))
      GetObject().SetLocalPosition(GetObject().LocalPosition() + AdjustPos);
    if (IsAdjustScale && IsInUse(AdjustScaleLanguage)) GetObject().SetLocalScale(AdjustScale);
  }

  bool IsAdjustPos = false, IsAdjustScale = false;
  Vector3 AdjustPos, AdjustScale;
  LayoutLanguage AdjustPosLanguage = LayoutLanguage::NOT_SUPPROT, AdjustScaleLanguage = LayoutLanguage::NOT_SUPPROT;
};
DESCRIBE(zuTransformAdjust) {
  FIELDS(IsAdjustPos, AdjustPos, AdjustPosLanguage, IsAdjustScale, AdjustScale, AdjustScaleLanguage);
}

// These two only hold notes for translators' tools.
class zuVisibleControl : public Component {
  ENGINE_CLASS(zuVisibleControl, Component)

 public:
  bool IsVisibleControl = false, IsVisible = false, AllLanguage = false;
  LayoutLanguage VisibleControlLanguage = LayoutLanguage::NOT_SUPPROT;
};
DESCRIBE(zuVisibleControl) { FIELDS(IsVisibleControl, IsVisible, AllLanguage, VisibleControlLanguage); }

class UILocalizationButtonFromSetting : public Component {
  ENGINE_CLASS(UILocalizationButtonFromSetting, Component)

 public:
  Ref<Button> _localizationButton;
};
DESCRIBE(UILocalizationButtonFromSetting) { FIELDS(_localizationButton); }

}  // namespace gearlock
