/*
 * Turns the linked class nodes into a registry that can be searched by name, and describes a class
 * when its members are first asked for. All walks the nodes once and sorts them, and Find builds
 * its map from that. Describe makes a prototype and passes it to the class's describing function,
 * whose calls on Description fill the member tables.
 */
#include "engine/object/Class.h"

#include <algorithm>
#include <unordered_map>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"

namespace engine {

std::string ShortTypeName(std::string_view pretty) {
  size_t at = pretty.find("[T = ");
  // In "X [T = engine::Door]" the match is at 2 and the size 20, so 12 characters from 7 on
  // remain: "engine::Door". The 6 taken off are the five of the prefix and the closing bracket.
  std::string_view name = at == std::string_view::npos ? pretty : pretty.substr(at + 5, pretty.size() - at - 6);
  std::string text(name);
  for (std::string_view scope : {"gearlock::", "engine::", "std::", "__cxx11::", "(anonymous namespace)::"})
    text = Replace(text, scope, "");
  return Replace(text, "basic_string<char>", "string");
}

void ClassNode::Fill(Class& entry, std::string_view prettyName, const Class* base, Object* (*create)(),
                     void (*describe)(Object&, Description&)) {
  entry.name = ShortTypeName(prettyName);
  size_t colon = entry.name.rfind(':');
  // "Doors::Lock" gives "Lock"; a name without a colon stays whole. The view points into name,
  // which mustn't change afterwards.
  entry.shortName = std::string_view(entry.name).substr(colon == std::string::npos ? 0 : colon + 1);
  entry.base = base;
  entry.create = create;
  entry._describe = describe;
}

Class::Class() = default;
Class::~Class() = default;

bool Class::IsA(const Class& other) const {
  // Starts with the class itself, so a class is also one of its own kind.
  for (const Class* c = this; c; c = c->base)
    if (c == &other) return true;
  return false;
}

void Class::Describe() const {
  // An abstract class keeps these tables empty, without a prototype.
  auto members = std::make_unique<Members>();
  if (create && _describe) {
    members->prototype.reset(create());
    Description description(*members, *members->prototype);
    _describe(*members->prototype, description);
    // Inherited operations are in this list too and get this class as owner, not the base that
    // declares them.
    for (Operation& operation : members->operations) operation.owner = this;
  }
  // Stored only when complete, so an error on the way leaves the class undescribed and the next
  // request starts afresh. While describing runs, nothing may ask this class for its members, or
  // it would begin again.
  _members = std::move(members);
}

const Field* Class::FindField(std::string_view fieldName) const {
  const std::vector<Field>& fields = Fields();
  // Base classes add their fields first, so from the back a derived class's field is found before
  // a base's of the same name.
  for (size_t i = fields.size(); i-- > 0;)
    if (fields[i].name == fieldName) return &fields[i];
  return nullptr;
}

const Operation* Class::FindOperation(std::string_view operationName,
                                      const std::vector<const Type*>* parameters) const {
  const std::vector<Operation>& operations = Operations();
  // Without parameters the name alone decides and the one added last wins: of Open() and then
  // Open(int), it is Open(int).
  for (size_t i = operations.size(); i-- > 0;)
    if (operations[i].name == operationName && (!parameters || operations[i].parameters == *parameters))
      return &operations[i];
  return nullptr;
}

const std::vector<const Class*>& Class::All() {
  // Made on the first call and never destroyed. A node linked after that call would be missing.
  static const std::vector<const Class*>& all = *[] {
    auto* classes = new std::vector<const Class*>;
    for (ClassNode* node = ClassNode::first; node; node = node->next) classes->push_back(&node->get());
    std::sort(classes->begin(), classes->end(), [](const Class* a, const Class* b) { return a->name < b->name; });
    // Sorting has put equal names side by side, so comparing neighbours is enough.
    for (size_t i = 1; i < classes->size(); ++i)  // content would get the wrong one
      if ((*classes)[i]->name == (*classes)[i - 1]->name)
        throw std::logic_error("two classes are named " + (*classes)[i]->name + ": rename one, in tests too");
    return classes;
  }();
  return all;
}

const Class* Class::Find(std::string_view name) {
  static const auto& byName = *[] {
    // The keys are views into the names of the classes, so those must stay alive and unchanged.
    auto* names = new std::unordered_map<std::string_view, const Class*>;
    for (const Class* c : All()) {
      if (c->shortName != c->name) {
        auto [found, added] = names->emplace(c->shortName, c);
        // With Red::Door and Blue::Door the second finds "Door" taken and turns it to null; a
        // third leaves it null.
        if (!added) found->second = nullptr;
      }
    }
    // Comes after the short names, so a class called just Door wins over the short name of
    // Red::Door.
    for (const Class* c : All()) (*names)[c->name] = c;  // a full name is never ambiguous
    return names;
  }();
  auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

void Description::AddField(std::string_view name, const void* member, const Type& type) {
  // Measured from the prototype's Object part, so whoever adds the offset to another object must
  // start from its Object part too.
  auto offset = static_cast<const char*>(member) - reinterpret_cast<const char*>(&_prototype);
  _members.fields.push_back({name, &type, static_cast<uint32_t>(offset)});
}

void Description::AddCheck(std::string_view name, const void* member, std::string_view nameKind,
                           decltype(FieldCheck::run) run) {
  auto offset = static_cast<const char*>(member) - reinterpret_cast<const char*>(&_prototype);
  _members.checks.push_back({name, static_cast<uint32_t>(offset), nameKind, run});
}

void Description::Names(std::string_view kind, std::string_view name, const std::string& member) {
  // Captures nothing, as it has to become a plain function pointer; the kind reaches it through
  // the check.
  AddCheck(name, &member, kind, [](const FieldCheck& check, const void* value, ContentFaults& faults) {
    faults.ExpectName(check.nameKind, *static_cast<const std::string*>(value));
  });
}

void Description::Names(std::string_view kind, std::string_view name, const List<std::string>& member) {
  AddCheck(name, &member, kind, [](const FieldCheck& check, const void* value, ContentFaults& faults) {
    for (const std::string& each : *static_cast<const List<std::string>*>(value))
      faults.ExpectName(check.nameKind, each);
  });
}

void Description::AddOperation(std::string_view name, const void* member, size_t size, engine::Operation::Invoke invoke,
                               std::vector<const Type*> parameters) {
  engine::Operation& operation = _members.operations.emplace_back();
  operation.name = name;
  operation.parameters = std::move(parameters);
  operation.invoke = invoke;
  // The target has 16 bytes, so size mustn't exceed that.
  std::memcpy(operation.member, member, size);
}

void Description::Replicated(std::string_view name, const void* member, void (*notify)(Object& self)) {
  auto offset = static_cast<const char*>(member) - reinterpret_cast<const char*>(&_prototype);
  _members.replicated.push_back({name, static_cast<uint32_t>(offset), notify});
}

void Description::Remote(int callers, int targets, RemoteOperation::Receive receive) {
  // Belongs to the operation added last, so one must exist. With three operations and one remote
  // already there, it gets index 2 and number 1.
  _members.remotes.push_back({_members.operations.back().name, static_cast<uint32_t>(_members.operations.size()) - 1,
                              static_cast<uint8_t>(_members.remotes.size()), static_cast<uint8_t>(callers),
                              static_cast<uint8_t>(targets), receive});
}

}  // namespace engine
