#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// Keeps inactive copies of templates by name, for things that appear often.
class GlobalPool : public Component {
  ENGINE_CLASS(GlobalPool, Component)

 public:
  static constexpr int StartPoolCount = 10;
  /// The one that started last.
  static inline GameLocal<Ref<GlobalPool>> Instance;

  /// An active copy, or none when there is no such template. A pool that has run dry grows by `poolCount`.
  Ref<SceneObject> Fetch(const std::string& objectName, const std::string& folderPath, int poolCount = StartPoolCount);
  Ref<SceneObject> Fetch(Ref<SceneObject> templateObject, int poolCount = StartPoolCount);
  /// Leaves alone what bears the name of no pool.
  void ReturnToPool(Ref<SceneObject> returnedObject);

  using Component::GetObject;
  /// The copy that the next fetch would take; none when all are in use.
  Ref<SceneObject> GetObject(const std::string& itemID) const;

  /// More copies for a name that is known already; false when it isn't.
  bool CreateNewPool(const std::string& newPoolName, int poolCount);
  bool CreateNewPool(Ref<SceneObject> newPooledObject, int poolCount);

 private:
  struct Stock {
    Ref<SceneObject> source;
    List<Ref<SceneObject>> copies;  // those not handed out
  };

  void OnStart() override;
  Ref<SceneObject> PoolParent() const;
  Ref<SceneObject> HandOut(const std::string& name);

  Ref<SceneObject> _poolParent;    // of the free copies; the pool's own object unless set
  Ref<SceneObject> _activeParent;  // of those in use; goes with the scene
  Map<std::string, Stock> _pool;
};

/// Sits on every copy of the general pool and brings it back, by itself when its particles have stopped.
class GlobalPoolObject : public BaseView, public IParticleListener {
  ENGINE_CLASS(GlobalPoolObject, BaseView)

 public:
  void ReturnToPool();

 private:
  void OnParticlesStopped() override { ReturnToPool(); }
};

}  // namespace gearlock
