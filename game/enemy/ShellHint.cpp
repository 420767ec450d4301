#include "game/enemy/ShellHint.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(Shell) {}

bool Shell::IsAnyAboard() {
  // The mirror of a boarder that is still on its way has no size.
  return _worn->Any([](const Ref<Shell>& shell) { return shell && shell->GetObject().WorldScale() != Vector3(); });
}

DESCRIBE(ShellHint) {
  FIELDS(_sign);
  REQUIRED(_sign);
}

void ShellHint::OnUpdate() {
  constexpr float kLifted = 0.5f;  // above the floor; on a client nothing else tells that it is carried or flies
  _sign->SetActive(Position().y < kLifted && Shell::IsAnyAboard());
}

}  // namespace gearlock
