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
  /// What is told only once: it isn't dropped, and waits for a battle's end.
  void RequestShowLasting(const std::string& text);
  /// What was news on the road lies over no battle, and doesn't follow the crew home.
  void DropAll();

 private:
  struct Notice {
    Callback<void()> show;
    bool isLasting = false;
  };

  void OnWake() override { _view->Init(); }
  void OnUpdate() override;
  void ShowInTurn(const Notice& notice);
  void Show(const Notice& notice);
  bool IsCrewBusy(bool isLasting) const;

  Ref<QueuePopUpView> _view;

  List<Notice> _waiting;
  bool _isCatchingUp = false;  // one that has waited is on the screen
  bool _showsLasting = false;
  bool _isMerchantsAnswer = false;  // the latest, which comes at the stall
  float _quietSeconds = 0;
};

}  // namespace gearlock
