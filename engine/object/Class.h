#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Object.h"
#include "engine/object/Ref.h"

namespace engine {

class Json;
class Type;
class WordReader;

/// What reads or writes content: knows where texts that name objects and assets lead.
class ContentContext {
 public:
  virtual ~ContentContext() = default;
  /// The thing that a text in content names. Raises an error when it leads nowhere.
  /// `wanted` is the class that the field asks for, null for an interface.
  virtual Ref<Object> Resolve(const Json& node, const Type& wanted) = 0;
  /// How a reference is written.
  virtual Json NameOf(const Ref<Object>& target) = 0;
  /// Absent from a record while reading: an error in authored content, skipped in stored documents.
  virtual bool IgnoresUnknownNames() const { return false; }
};

/// Where references lead while an object tree is copied: things inside the original become their copies.
class CopyContext {
 public:
  virtual ~CopyContext() = default;
  virtual Ref<Object> CopyOf(const Ref<Object>& original) = 0;
};

/// One kind of field value: bool, list of colours, reference to a door…
class Type {
 public:
  Type(std::string name, size_t size, size_t alignment) : name(std::move(name)), size(size), alignment(alignment) {}
  virtual ~Type() = default;

  virtual void Read(void* value, const Json& node, ContentContext& context) const = 0;
  virtual Json Write(const void* value, ContentContext& context) const = 0;
  virtual void Copy(void* to, const void* from, CopyContext& context) const = 0;

  // For arguments of operations that content binds.
  virtual void Construct(void* value) const = 0;
  virtual void Destroy(void* value) const = 0;
  /// Puts the value of another type into this one: equal types, whole numbers into fractions, references by class.
  virtual bool Convert(void* to, const Type& type, const void* from) const;
  /// For a reference: the object it names. Null for every other kind.
  virtual const Ref<Object>* AsReference(const void* value, Ref<Object>& storage) const { return nullptr; }
  /// The class of a reference's target, null for interfaces and other kinds.
  virtual const Class* ReferencedClass() const { return nullptr; }
  virtual bool IsReference() const { return false; }

  const std::string name;
  const size_t size, alignment;
};

template <class T>
const Type& TypeOf();

struct Field {
  std::string_view name;
  const Type* type;
  uint32_t offset;  // from the object's start

  void* In(void* object) const { return static_cast<char*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// What a class asks of a field's value in content.
struct FieldCheck {
  std::string_view name;
  uint32_t offset;
  std::string_view nameKind;  // what the field's texts name; empty when it only has to be set
  void (*run)(const FieldCheck& check, const void* value, ContentFaults& faults);
};

/// A public operation that content can bind and peers can call.
struct Operation {
  using Invoke = void (*)(Object& target, const char* member, void* const* arguments);

  std::string_view name;
  std::vector<const Type*> parameters;
  Invoke invoke;
  char member[16] = {};  // the pointer to member function
  const Class* owner = nullptr;

  void Call(Object& target, void* const* arguments) const { invoke(target, member, arguments); }
};

/// A member whose value the host repeats on every peer; what it does lies in engine/net.
struct ReplicatedMember {
  std::string_view name;
  uint32_t offset;
  void (*notify)(Object& self);  // when a new value has arrived, may be null
};

/// An operation that peers may call on each other.
struct RemoteOperation {
  /// Reads the arguments that a peer has sent, then calls.
  using Receive = void (*)(Object& target, const char* member, WordReader& arguments);

  std::string_view name;
  uint32_t operation;  // index into the class's operations
  uint8_t number;      // within the class, in order of declaration; those of base classes come first
  uint8_t callers;     // engine/net gives these their meaning
  uint8_t targets;
  Receive receive;
};

// The hooks that a class overrides; the engine calls no others.
enum Hook : uint32_t {
  kHookUpdate = 1,
  kHookLateUpdate = 2,
  kHookPhysicsStep = 4,
  kHookStart = 8,
  kHookInside = 16,  // hears of each physics step inside a trigger
};

/// Everything the engine knows of a class, from its one description in the source.
class Class {
 public:
  Class();
  ~Class();

  /// As content writes it: without the outermost namespace.
  std::string name;
  std::string_view shortName;
  const Class* base = nullptr;
  Object* (*create)() = nullptr;  // null for abstract classes

  bool IsA(const Class& other) const;
  bool IsAbstract() const { return !create; }

  const std::vector<Field>& Fields() const { return Described().fields; }
  const std::vector<Operation>& Operations() const { return Described().operations; }
  const std::vector<ReplicatedMember>& Replicated() const { return Described().replicated; }
  const std::vector<RemoteOperation>& Remotes() const { return Described().remotes; }
  const std::vector<FieldCheck>& Checks() const { return Described().checks; }
  /// Classes that must sit beside a component of this one.
  const std::vector<const Class*>& Required() const { return Described().required; }
  uint32_t Hooks() const { return Described().hooks; }
  /// A never used instance that shows the defaults. Null for abstract classes.
  const Object* Prototype() const { return Described().prototype.get(); }

  const Field* FindField(std::string_view fieldName) const;
  /// The first operation of that name, or the one that takes just these types.
  const Operation* FindOperation(std::string_view operationName,
                                 const std::vector<const Type*>* parameters = nullptr) const;

  /// All classes that the program contains, by name.
  static const std::vector<const Class*>& All();
  /// By its full or its short name; null when there is none or the short name is ambiguous.
  static const Class* Find(std::string_view name);

 private:
  friend class Description;
  friend struct ClassNode;

  struct Members {
    std::vector<Field> fields;
    std::vector<Operation> operations;
    std::vector<ReplicatedMember> replicated;
    std::vector<RemoteOperation> remotes;
    std::vector<FieldCheck> checks;
    std::vector<const Class*> required;
    uint32_t hooks = 0;
    std::unique_ptr<Object> prototype;
  };
  const Members& Described() const {
    if (!_members) Describe();
    return *_members;
  }
  void Describe() const;

  void (*_describe)(Object&, Description&) = nullptr;
  mutable std::unique_ptr<Members> _members;
};

/// Static node that links a class into the program; nothing runs before main but this.
struct ClassNode {
  ClassNode(Class& (*get)()) : get(get), next(first) { first = this; }
  Class& (*get)();
  ClassNode* next;
  static inline ClassNode* first = nullptr;

  static void Fill(Class& entry, std::string_view prettyName, const Class* base, Object* (*create)(),
                   void (*describe)(Object&, Description&));
};

}  // namespace engine

// In a class's header: says its name and its base once. What follows is private until said otherwise.
#define ENGINE_CLASS(Name, Base)                                              \
 public:                                                                      \
  using Self = Name;                                                          \
  using Super = Base;                                                         \
  static const ::engine::Class& StaticClass() { return StaticClass_(); }      \
  const ::engine::Class& GetClass() const override { return StaticClass_(); } \
  static void DescribeAll(Name& self, ::engine::Description& description);    \
                                                                              \
 private:                                                                     \
  static ::engine::Class& StaticClass_();                                     \
  static ::engine::Object* Create_();                                         \
  template <class Self_>                                                      \
  static constexpr unsigned Hooks_();                                         \
  void Describe_(::engine::Description& description);

// In a class template that content never names, but whose members its descendants show. Needs engine/object/Describe.h
// and is followed by the body: `ENGINE_TEMPLATE(ScriptableVariable, DataAsset) { FIELDS(_value); }`.
#define ENGINE_TEMPLATE(Name, Base)                                         \
 public:                                                                    \
  using Self = Name;                                                        \
  using Super = Base;                                                       \
  static void DescribeAll(Name& self, ::engine::Description& description) { \
    Super::DescribeAll(self, description);                                  \
    self.Describe_(description);                                            \
  }                                                                         \
                                                                            \
 private:                                                                   \
  void Describe_(::engine::Description& description)
