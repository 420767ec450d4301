#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

/// Base of every screen. A controller binds a model with SetBaseModel, then calls Initiated; from then on the view
/// redraws whenever the model turns dirty.
class BaseView : public Component {
  ENGINE_CLASS(BaseView, Component)

 public:
  const Shared<IBaseModel>& BaseModel() const { return _baseModel; }
  void SetBaseModel(Shared<IBaseModel> model);
  void Initiated();
  /// Both of the above, in place of the model that it showed before.
  void Bind(Shared<IBaseModel> model);
  /// Before the view is bound to another model.
  void ClearValidateEvent();

  /// Redraws from the model. Overrides end by calling this, which marks the model as drawn.
  virtual void Invalidate();
  virtual void Activate();
  virtual void Deactivate();
  /// The own flag of the object that is shown and hidden, whatever its parents are.
  virtual bool IsActive() const;

 protected:
  virtual void AdditionalBaseModelSet(const Shared<IBaseModel>& model) {}
  virtual void PostAwake() {}
  void OnWake() override;

  Ref<SceneObject> _actingParent;  // shown and hidden in place of the view's own object

 private:
  SceneObject& Shown() const { return _actingParent ? *_actingParent : GetObject(); }

  Shared<IBaseModel> _baseModel;
};

/// A view of one kind of model. Its class still names BaseView as its base: ENGINE_CLASS(ShopView, BaseView).
template <class M, class Base = BaseView>
class View : public Base {
 public:
  /// None before one is bound, or when it is of another kind.
  Shared<M> Model() const { return this->BaseModel().template As<M>(); }
};

}  // namespace gearlock
