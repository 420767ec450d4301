#pragma once
#include <string>

#include "engine/net/NetworkBehaviour.h"
#include "engine/object/Map.h"

namespace engine {

class Animator;

/// Repeats the triggers and parameters of an animator on every peer. It follows the peer with input authority, or the
/// host when nobody has it. A peer that joins late, has led before, or whose animator comes late or was off, asks for
/// the parameters. Numbers arrive rounded to a 256th.
class NetworkAnimator : public NetworkBehaviour {
  ENGINE_CLASS(NetworkAnimator, NetworkBehaviour)

 public:
  Ref<Animator> GetAnimator() const { return animator; }
  void SetAnimator(Ref<Animator> value);
  /// Does nothing on a peer that follows.
  void SetTrigger(const std::string& name);

 private:
  void OnEnabled() override { _hasAsked = false; }
  void OnNetworkTick() override;
  bool Leads() const;
  void SendParameters();
  void RPC_RequestParameters();
  void RPC_SetParameters(List<int> placesAndSteps);
  void RPC_SetTrigger(std::string name);
  bool FollowsSender() const;

  Ref<Animator> animator;
  Map<int, int> _known;  // steps that a leader has told all, by the place of the parameter; the next one goes on there
  bool _hasAsked = false, _isAsked = false;
};

}  // namespace engine
