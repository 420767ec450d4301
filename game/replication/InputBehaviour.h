#pragma once
#include "engine/net/Session.h"
#include "game/core/Core.h"
#include "game/replication/PlayerInput.h"

namespace gearlock {

class InputController;

/// Beside the runner: gives the session this peer's input, once a tick. Heroes read their controllers themselves; this
/// is the copy for the other peers. It stays at rest until the first button is pressed.
class InputBehaviour : public Component, public SessionCallbacks {
  ENGINE_CLASS(InputBehaviour, Component)

 public:
  static inline GameLocal<Ref<InputBehaviour>> Instance;

  InputBehaviour();
  ~InputBehaviour() override;

  bool isReady() const { return static_cast<bool>(_inputController); }

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroyed() override;
  void OnInput(Ref<NetworkRunner> runner, NetworkInput& input) override;
  void OnFirstPress();
  void Sample();

  Shared<InputController> _inputController;
  PlayerInput _sample;  // of the latest frame
  int setupHandle = 0;
};

}  // namespace gearlock
