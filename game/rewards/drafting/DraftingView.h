/*
 * Declares a draft card and the model it reads. The model's defaults are empty, so a kind of draft
 * overrides what it wants shown. The controller binds a model through Init and then, if the card
 * can be chosen, gives it an action.
 */
#pragma once
#include "engine/ui/UiEvents.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;

/// What one card offers.
class DraftingItemModel : public IBaseModel {
 public:
  virtual std::string ID() const { return {}; }
  virtual std::string Name() const { return {}; }
  virtual std::string Description() const { return {}; }
  /// A card without a picture is hidden.
  virtual std::string ImageID() const { return {}; }
  // White with zero alpha, so a model without a colour of its own leaves the tinted images
  // transparent.
  virtual Color DraftColor() const { return {1, 1, 1, 0}; }
  virtual int Tier() const { return 0; }
};

/// One card of a draft.
class DraftingView : public View<DraftingItemModel>, public IControlListener {
  ENGINE_CLASS(DraftingView, BaseView)

 public:
  void Init(Shared<DraftingItemModel> model);
  /// What confirming the card does. A card without it can only be looked at.
  void SetupEvent(Callback<void()> action) { _pressedAction = std::move(action); }
  void Invalidate() override;
  void Deactivate() override;

  void OnConfirmed();
  void Select();
  bool IsSelected() const;
  void OnPointerEnter(const PointerEvent& event) override;

  bool Picked() const { return _isPicked; }
  void SetPicked(bool isPicked);
  void TogglePick() { SetPicked(!_isPicked); }
  bool Unselectable() const { return _isUnselectable; }
  void SetUnselectable(bool isUnselectable);
  void AnimateTake();
  std::string ItemName() const;

  // Read by the controller before it toggles a pick; OnConfirmed does not look at it.
  bool Interactible = true;

 protected:
  void OnEnabled() override { ShowTier(); }

  Ref<Label> _textDescription;

 private:
  void PostAwake() override;
  void ShowTier();

  Ref<Button> _button;
  Ref<AtlasUIPicker> _imagePicker;
  Ref<Label> _textName;
  Ref<Image> _borderRarityColor;
  Ref<SceneObject> _pickedFlag, _unselectedFlag;
  List<Ref<Image>> _colorChangedBasedOnRarityImages;

  // Init leaves this as it is, so binding another model keeps the action.
  Callback<void()> _pressedAction;
  bool _isPicked = false, _isUnselectable = false;
};

}  // namespace gearlock
