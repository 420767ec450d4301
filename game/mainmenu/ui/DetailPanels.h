#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}

namespace gearlock {

class AtlasPicker;
class ItemResourceData;
class ModifierData;

/// The three numbers of a projectile.
class ProjectileStatsView : public Component {
  ENGINE_CLASS(ProjectileStatsView, Component)

 public:
  /// Hidden for none.
  void Show(const Ref<ItemResourceData>& projectile);

 private:
  Ref<Label> _textSTR, _textDUR, _textSPD;
};

/// Tells of a projectile, or of a curse.
class HeroAmmoDetailView : public BaseView {
  ENGINE_CLASS(HeroAmmoDetailView, BaseView)

 public:
  /// Hidden for none.
  void UpdateData(Ref<ItemResourceData> projectile);
  /// Without numbers.
  void UpdateData(const std::string& name, const std::string& description, const std::string& spriteName);

 private:
  Ref<AtlasPicker> _imagePicker;  // optional
  Ref<Label> _textName, _textDescription;
  Ref<ProjectileStatsView> _stats;
  bool _animateOnIn = true;
};

/// Tells of a relic.
class ModifierDetailView : public BaseView {
  ENGINE_CLASS(ModifierDetailView, BaseView)

 public:
  /// Hidden for none.
  void UpdateData(Ref<ModifierData> modifier);

 private:
  Ref<Label> textModifierName, textModifierDescription;
};

}  // namespace gearlock
