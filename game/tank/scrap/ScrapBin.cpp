#include "game/tank/scrap/ScrapBin.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/tank/scrap/ProjectileCrafter.h"

namespace gearlock {

DESCRIBE(ScrapBin) {}

Ref<Collider> ScrapBin::FindSpawner() const {
  constexpr float kNextCell = 3.5f;
  for (const Ref<ProjectileCrafter>& spawner : ProjectileCrafter::ActiveProjectileCrafter())
    if (Distance(spawner->Position(), Position()) < kNextCell) return spawner->Find<Collider>();
  return {};
}

Ref<Collider> ScrapBin::StruckThrough(const Ref<Collider>& body) {
  const Ref<ScrapBin> bin = body->Find<ScrapBin>();
  const Ref<Collider> spawner = bin ? bin->FindSpawner() : nullptr;
  return spawner ? spawner : body;
}

List<Ref<Collider>> ScrapBin::StruckThrough(List<Ref<Collider>> bodies) {
  for (Ref<Collider>& body : bodies) body = StruckThrough(body);
  return bodies;
}

}  // namespace gearlock
