#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

class ItemResourceData;

/// A column of slots for notices. One that finds no free slot is dropped.
class QueuePopUpView : public BaseView {
  ENGINE_CLASS(QueuePopUpView, BaseView)

 public:
  void Init();
  void AddItem(Ref<ItemResourceData> newProjectile);
  void AddItem(const std::string& newText);
  /// The last free slot, or -1.
  int GetEmptyQueue() const;

 private:
  template <class Notice, class Content>
  void Show(const std::string& templateName, const Content& content);

  Ref<SceneObject> _container;
  int _maxQueue = 8;

  List<Ref<SceneObject>> _queue;
};

class QueuePopUpController : public Component {
  ENGINE_CLASS(QueuePopUpController, Component)

 public:
  void RequestShowUpgrade(Ref<ItemResourceData> upgradedProjectile) { _view->AddItem(upgradedProjectile); }
  void RequestShowText(const std::string& text) { _view->AddItem(text); }

 private:
  void OnWake() override { _view->Init(); }

  Ref<QueuePopUpView> _view;
};

}  // namespace gearlock
