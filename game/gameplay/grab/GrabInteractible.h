#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class AuthorityHandler;
class GameEvent;

ENGINE_ENUM(GrabInteractibleType, grabable, channeling, toggle);

/// Whatever answers to the grab button. It is highlighted while any character has it as the nearest candidate.
class GrabInteractible : public NetworkBehaviour {
  ENGINE_CLASS(GrabInteractible, NetworkBehaviour)

 public:
  void AddObserver(Ref<SceneObject> seeingGameObject);
  void RemoveObserver(Ref<SceneObject> seeingGameObject);

  Vector3 GetPosition() const { return Position(); }
  Ref<SceneObject> GetGameobject() const { return &GetObject(); }
  bool IsCurrentlyInteracted() const { return isInteracted; }
  /// Among candidates the higher one wins.
  int Priority() const { return _priority; }
  Ref<AuthorityHandler> authorityHandler() const { return _authorityHandler; }

  void RequestAuthorityToGrab(Callback<void()> onAuthorized, Callback<void()> onUnauthorized);
  /// Has the host finish the repair of whatever this object is.
  void RPC_FinishHazard();

  GrabInteractibleType interactionType = GrabInteractibleType::grabable;
  bool isInteracted = false;  // held or channelled

 protected:
  void OnSpawned() override;

 private:
  WiredEvent<> _onStartHighlight, _onStopHighlight;  // from the first observer to the last
  WiredEvent<Ref<SceneObject>> _onStartHighlightWithTransform, _onStopHighlightWithTransform;  // for each
  Ref<GameEvent> _onHighlightedEvent;
  Ref<AuthorityHandler> _authorityHandler;
  int _priority = 0;

  Replicated<bool> isWaitingForAuthority;
  List<Ref<SceneObject>> _observingActor;
};

}  // namespace gearlock
