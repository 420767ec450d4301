#pragma once
#include "engine/net/Player.h"
#include "engine/scene/Component.h"

namespace engine {

class NetworkBehaviour;
class NetworkRunner;

/// Makes an object known to every peer of a session once the host has spawned it, or when it stands in a loaded scene.
/// Until then it is an ordinary component: not valid, and nobody has authority.
class NetworkObject : public Component {
  ENGINE_CLASS(NetworkObject, Component)

 public:
  bool IsValid() const { return _id != 0; }
  NetworkId Id() const { return _id; }
  std::string IdText() const { return std::to_string(_id); }
  Ref<NetworkRunner> Runner() const { return _runner; }

  bool HasStateAuthority() const;
  bool HasInputAuthority() const;
  PlayerRef InputAuthority() const { return _inputAuthority; }
  /// The host alone decides; a client's attempt is ignored. No player takes it from everybody.
  void AssignInputAuthority(PlayerRef player);
  void RemoveInputAuthority() { AssignInputAuthority({}); }

 private:
  friend class Replication;
  friend class NetworkBehaviour;

  NetworkId _id = 0;
  PlayerRef _inputAuthority;
  Ref<NetworkRunner> _runner;

  // Noted on templates and on scenes before they wake, so that every peer counts alike whatever hooks do later.
  List<Ref<NetworkBehaviour>> _behaviours;
  List<Ref<NetworkObject>> _nested;
  NetworkId _placeId = 0;        // of an object that stands in a scene
  Ref<SceneObject> _copiedTree;  // in which it stands there, when each peer copies that for itself
  bool _isSurveyed = false;
};

}  // namespace engine
