#pragma once
#include "engine/ui/Image.h"
#include "game/core/input/InputHold.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// Fills an image while a button is held, and reports when it is full.
class HoldProgressView : public BaseView {
  ENGINE_CLASS(HoldProgressView, BaseView)

 public:
  /// `onSuccess` runs at every change of the model while the image is full.
  void Init(Shared<InputHold> model, Callback<void()> onSuccess);
  void Invalidate() override;

 private:
  void AdditionalBaseModelSet(const Shared<IBaseModel>& model) override;
  void OnUpdate() override;

  Ref<Image> _holdImage;
  int _checkedButton = 0;
  bool _oppositeButton = false;  // the other direction of an axis
  float _waitingTime = 1;        // seconds

  Shared<InputHold> _holdModel;
  Callback<void()> _inputSuccess;
  bool _wasShown = false;
};

}  // namespace gearlock
