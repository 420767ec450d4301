#pragma once
#include <memory>

namespace engine {

class Component;
class Scene;
class SceneObject;

/// A service that every running game has one of, called at its place in the frame. Game code reaches it through
/// Game::Current().Get<T>().
///
///   class PhysicsSystem : public System { ENGINE_SYSTEM(PhysicsSystem) … };   in the header
///   ENGINE_SYSTEM_NODE(PhysicsSystem, 20)                                     in the source; lower numbers go first
class System {
 public:
  virtual ~System() = default;

  /// Once, when all systems and the asset store exist.
  virtual void OnGameStarted() {}
  /// Before the systems go; scenes are gone already.
  virtual void OnGameEnding() {}

  // The steps of a frame, in this order.
  virtual void SampleInput() {}
  virtual void Receive() {}          // network messages, session callbacks, remote calls, ticks; finished requests
  virtual void SimulatePhysics() {}  // one physics step, after the components' own
  virtual void MoveAgents() {}       // once a frame, after the physics steps
  virtual void BeforeUpdates() {}    // after the starts, before the components' updates
  virtual void AdvanceTweens() {}
  virtual void Animate() {}  // animation and particles, then their events and notices
  virtual void Layout() {}
  virtual void Draw() {}
  virtual void EndFrame() {}  // after deferred destruction and scene changes
  virtual void Send() {}      // the last thing in a frame

  /// The objects of a scene exist, and none of their code has run.
  virtual void OnSceneBuilt(Scene&) {}
  /// A destroy call begins, or a scene is about to go; everything can still be used.
  virtual void OnDestroying(SceneObject& object, bool withScene) {}
};

/// Links a system into the program.
struct SystemNode {
  SystemNode(int order, std::unique_ptr<System> (*create)());
  int order;
  std::unique_ptr<System> (*create)();
  int index;
  SystemNode* next;
  static inline SystemNode* first = nullptr;
  static int Count();
};

}  // namespace engine

#define ENGINE_SYSTEM(Name) \
 public:                    \
  static int SystemIndex(); \
                            \
 private:

#define ENGINE_SYSTEM_NODE(Name, order)                                                       \
  static ::engine::SystemNode systemNode_##Name(                                              \
      order, []() -> std::unique_ptr<::engine::System> { return std::make_unique<Name>(); }); \
  int Name::SystemIndex() { return systemNode_##Name.index; }
