#pragma once
#include "game/core/observable/ObservableObject.h"

namespace gearlock {

class IObserverBinder : public Record {
 public:
  /// False once the binder is finished.
  virtual bool Refresh() = 0;
};

/// Calls back whenever a watched value has changed, for as long as its owner exists.
template <class T>
class DataBinder : public IObserverBinder {
 public:
  DataBinder(ObservableObject<T> source, Callback<void(T)> binder)
      : source(std::move(source)), binder(std::move(binder)) {}

  bool Refresh() override {
    if (!source.owner) return false;
    if (T value{}; source.IsDirty(value)) binder(value);
    return true;
  }

 private:
  ObservableObject<T> source;
  Callback<void(T)> binder;
};

using FloatDataBinder = DataBinder<float>;
using IntDataBinder = DataBinder<int>;
using StringDataBinder = DataBinder<std::string>;
using BoolDataBinder = DataBinder<bool>;

/// Looks at all watched values once a frame.
class ObserverManager : public Component {
  ENGINE_CLASS(ObserverManager, Component)

 public:
  static inline GameLocal<Ref<ObserverManager>> instance;

  template <class T>
  Shared<DataBinder<T>> Bind(ObservableObject<T> source, std::type_identity_t<Callback<void(T)>> callback) {
    const auto binder = Make<DataBinder<T>>(std::move(source), std::move(callback));
    observerBinders.Add(binder);
    return binder;
  }

 private:
  void OnWake() override;
  void OnUpdate() override;

  List<Shared<IObserverBinder>> observerBinders;
};

}  // namespace gearlock
