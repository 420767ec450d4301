/*
 * Provides the root class descriptions, with Record below Object, and the functions that raise the
 * errors for empty references and for wrong use of lists and maps.
 */
#include "engine/object/Object.h"

#include <stdexcept>

#include "engine/object/Class.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/object/Types.h"

namespace engine {

namespace {

// The description is never deleted, so what StaticClass() returns stays good even while other
// statics are destroyed at exit.
Class& MakeRoot(const char* name, const Class* base) {
  Class& root = *new Class;
  ClassNode::Fill(root, name, base, nullptr, nullptr);
  return root;
}

}  // namespace

const Class& Object::StaticClass() {
  static const Class& root = MakeRoot("[T = engine::Object]", nullptr);
  return root;
}
std::string Object::DisplayName() const { return {}; }

const Class& Record::StaticClass() {
  // Asking for the base first makes Object's description exist before this one points to it.
  static const Class& root = MakeRoot("[T = engine::Record]", &Object::StaticClass());
  return root;
}

void ThrowEmptyReference(const char* prettyType) {
  throw std::runtime_error("an empty or destroyed reference to a " + ShortTypeName(prettyType) + " was used");
}
void ThrowChangedWhileWalked() { throw std::logic_error("a list or map changed its size while it was walked"); }
void ThrowOutOfRange(int index, int count) {
  throw std::out_of_range("index " + std::to_string(index) + " in a list of " + std::to_string(count));
}
void ThrowMissingKey() { throw std::out_of_range("the map has no such key"); }
void ThrowDuplicateKey() { throw std::invalid_argument("the map has this key already"); }

}  // namespace engine
