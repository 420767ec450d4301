/*
 * Edits a list of strings and raises OnChanged after Add, after Empty and after a Remove that
 * succeeds. Clear and SortContent change the content without raising it.
 */
#include "game/data/registry/StringsVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(StringsVariable) {
  FIELDS(Values);
  OPERATIONS(Add, Remove, Empty, Clear, SortContent);
}

void StringsVariable::Add(const std::string& newValue) {
  Values.Add(newValue);
  OnChanged();
}

void StringsVariable::Remove(const std::string& removedValue) {
  // A value that isn't in the list leaves the subscribers undisturbed.
  if (Values.Remove(removedValue)) OnChanged();
}

void StringsVariable::Empty() {
  Values.Clear();
  OnChanged();
}

void StringsVariable::Clear() {
  Values.Clear();
  OnChanged.Clear();
}

void StringsVariable::SortContent() { Values.Sort(); }

}  // namespace gearlock
