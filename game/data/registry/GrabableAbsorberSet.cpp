/*
 * Keeps a list of absorbers and invokes onValueChange after each edit, when the list is already up
 * to date.
 */
#include "game/data/registry/GrabableAbsorberSet.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GrabableAbsorberSet) { FIELDS(onValueChange); }

void GrabableAbsorberSet::SetItems(const List<Ref<GrabableAbsorber>>& items) {
  _items = items;
  onValueChange.Invoke();
}

void GrabableAbsorberSet::AddItem(Ref<GrabableAbsorber> absorber) {
  _items.Add(absorber);
  onValueChange.Invoke();
}

void GrabableAbsorberSet::RemoveItem(Ref<GrabableAbsorber> absorber) {
  // The event follows even if the absorber wasn't listed.
  _items.Remove(absorber);
  onValueChange.Invoke();
}

}  // namespace gearlock
