#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the projectiles that guests own in a run like the host's, who alone drafts, shops and has chance decide.
class ProjectileBankMirror : public NetworkBehaviour {
  ENGINE_CLASS(ProjectileBankMirror, NetworkBehaviour)

  void OnLateUpdate() override;

  Replicated<List<std::string>> _hostIds;
};

}  // namespace gearlock
