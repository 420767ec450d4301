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
  void Clear();
  /// The last free slot, or -1.
  int GetEmptyQueue() const;
  bool IsEmpty() const { return GetEmptyQueue() == _queue.Count() - 1; }

 private:
  template <class Notice, class Content>
  void Show(const std::string& templateName, const Content& content);

  Ref<SceneObject> _container;
  int _maxQueue = 8;

  List<Ref<SceneObject>> _queue;
};

/// While another screen has the crew's attention, notices wait. Then they come one after the other.
class QueuePopUpController : public Component {
  ENGINE_CLASS(QueuePopUpController, Component)

 public:
  /// Not to whoever has just chosen it from a screen that says as much.
  void RequestShowUpgrade(Ref<ItemResourceData> upgradedProjectile);
  void RequestShowText(const std::string& text);
  /// Of a shot that was new on the road nobody needs to hear in battle, or at home.
  void DropAll();

 private:
  void OnWake() override { _view->Init(); }
  void OnUpdate() override;
  void ShowInTurn(Callback<void()> notice);
  bool IsCrewBusy() const;

  Ref<QueuePopUpView> _view;
  bool _waitsForBattles = false;  // for what would be told only once, such as an achievement

  List<Callback<void()>> _waiting;
  bool _isCatchingUp = false;  // one that has waited is on the screen
  float _quietSeconds = 0;
};

}  // namespace gearlock
