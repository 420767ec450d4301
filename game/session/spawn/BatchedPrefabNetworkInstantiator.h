#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PrefabDatabase;

/// Marks a still object of the host that clients rebuild from its template, without a network object of its own.
/// It registers once in its life, and only if its database's manager exists by then.
class BatchedPrefabNetworkInstantiator : public Component {
  ENGINE_CLASS(BatchedPrefabNetworkInstantiator, Component)

 public:
  Ref<PrefabDatabase> DatabaseUsed() const { return _databaseUsed; }
  int DatabaseEntryIndex() const { return _index; }
  void SetIndex(int index) { _index = index; }
  void SetDatabase(Ref<PrefabDatabase> database) { _databaseUsed = database; }
  /// Removes the marks below this one: children come with their parent's template.
  void CleanNestedScript();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  Ref<PrefabDatabase> _databaseUsed;
  int _index = 0;
  bool _staysWhileHidden = false;  // clients keep it until it is destroyed

  bool hasRegistered = false;
};

}  // namespace gearlock
