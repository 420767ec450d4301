/*
 * Builds a class's member tables out of macros in its source. DESCRIBE defines what ENGINE_CLASS
 * has declared and links the class into the program; the braces after it become the body of
 * Describe_. Inside, FIELDS, OPERATIONS and their like become calls on `description`, which take
 * addresses within the prototype and store offsets, types and functions in Class::Members. This
 * runs when the members are first asked for, base classes before derived ones, so inherited
 * members come first in each table.
 */
#pragma once
#include <cstring>
#include <new>
#include <type_traits>

#include "engine/object/Class.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Macros.h"
#include "engine/object/Types.h"

namespace engine {

// The names are enough here: is_base_of accepts an incomplete base, and the hook tests that use
// the colliders are compiled for components alone. A class that is no component can thus be
// described without these definitions.
class Collider;
class Collider2D;
class Component;

/// Collects a class's members while its prototype describes itself.
class Description {
 public:
  // Holds references only, so tables and prototype must outlive it. Each member passed in later
  // must lie inside this very prototype, because its address becomes an offset.
  explicit Description(Class::Members& members, Object& prototype) : _members(members), _prototype(prototype) {}

  // The type is deduced from the member, so the table can't disagree with the declaration. Its
  // value doesn't matter here, only its address.
  template <class T>
  void Field(std::string_view name, const T& member) {
    AddField(name, &member, TypeOf<T>());
  }
  // C is the class that declares the operation, which may be a base of the one described.
  // Parameter types are listed decayed: for `const std::string&` the table says std::string, and a
  // caller must supply the address of one.
  template <class C, class R, class... A>
  void Operation(std::string_view name, R (C::*operation)(A...)) {
    AddOperation(name, &operation, sizeof operation, &Invoke<C, decltype(operation), A...>,
                 {&TypeOf<std::decay_t<A>>()...});
  }
  // A pointer to a const operation is a type of its own, which the overload above doesn't match.
  // Passing on decltype(operation) keeps the const for Invoke.
  template <class C, class R, class... A>
  void Operation(std::string_view name, R (C::*operation)(A...) const) {
    AddOperation(name, &operation, sizeof operation, &Invoke<C, decltype(operation), A...>,
                 {&TypeOf<std::decay_t<A>>()...});
  }
  template <class T>
  void Required(std::string_view name, const T& member) {
    AddCheck(name, &member, {}, [](const FieldCheck& check, const void* value, ContentFaults& faults) {
      // The value is that of the object under check, not the prototype's. Its type survives only
      // in this lambda, which casts the bare address back to T.
      if (!IsSet(*static_cast<const T*>(value))) faults.Add(std::string(check.name) + " must be set");
    });
  }
  void Names(std::string_view kind, std::string_view name, const std::string& member);
  void Names(std::string_view kind, std::string_view name, const List<std::string>& member);
  // For engine/net/Describe.h: the operation added last can be called by peers; a member travels between them.
  void Remote(int callers, int targets, RemoteOperation::Receive receive);
  void Replicated(std::string_view name, const void* member, void (*notify)(Object& self) = nullptr);
  // Requirements of base classes land in the same list, and one that a derived class repeats
  // stands there twice.
  void Require(const Class& component) { _members.required.push_back(&component); }
  // Replaces the bits instead of adding to them. Hooks_ is worked out for the described class
  // itself and already sees what its bases override.
  void SetHooks(uint32_t hooks) { _members.hooks = hooks; }

 private:
  template <class C, class Member, class... A>
  static void Invoke(Object& target, const char* member, void* const* arguments) {
    Member operation;
    // Restores the pointer from the bytes that AddOperation stored. Member must be exactly the
    // type they came from; they are copied because a char array needn't be aligned for it.
    std::memcpy(&operation, member, sizeof operation);
    // Pairs each parameter with the pointer at its index: for (int, std::string) it reads
    // arguments[0] as an int and arguments[1] as a std::string. There must be one pointer for each
    // parameter, to just that type. The operation gets the caller's values themselves, not moved,
    // and its result is dropped.
    [&]<size_t... I>(std::index_sequence<I...>) {
      (static_cast<C&>(target).*operation)(*static_cast<std::decay_t<A>*>(arguments[I])...);
    }
    (std::index_sequence_for<A...>());
  }

  template <class T>
  static bool IsSet(const T& value) {
    // The first test that compiles decides: IsEmpty(), then empty(), then conversion to bool. A
    // std::string is set when it has characters, a pointer when it isn't null, and a number when
    // it isn't 0.
    if constexpr (requires { value.IsEmpty(); })
      return !value.IsEmpty();
    else if constexpr (requires { value.empty(); })
      return !value.empty();
    else
      return static_cast<bool>(value);
  }

  void AddCheck(std::string_view name, const void* member, std::string_view nameKind, decltype(FieldCheck::run) run);
  void AddField(std::string_view name, const void* member, const Type& type);
  // `member` is the address of the pointer to member, not the pointer itself, and size is the
  // number of its bytes.
  void AddOperation(std::string_view name, const void* member, size_t size, engine::Operation::Invoke invoke,
                    std::vector<const Type*> parameters);

  Class::Members& _members;
  Object& _prototype;
};

}  // namespace engine

// In a class's source, before its logic:
//   DESCRIBE(Door) {
//     FIELDS(sealsForUnlocking, _doorRenderer);
//     OPERATIONS(Unlock, Lock);
//   }
// An overloaded operation: OVERLOAD(AddModifier, void(Ref<ModifierData>)).
#define DESCRIBE(...) ENGINE_DESCRIBE_(__COUNTER__, __VA_ARGS__)
// This extra step turns __COUNTER__ into its number before ## joins it: 7 gives engineNode_7.
// Joined directly, the word itself would end up in the name, and two classes in one source would
// clash.
#define ENGINE_DESCRIBE_(counter, ...) ENGINE_DESCRIBE__(counter, __VA_ARGS__)
// The class comes last as __VA_ARGS__, so a template name with commas stays whole. The node holds
// a function; calling it makes the entry, after that of the base, and the entry is never deleted.
// Create_ uses a template lambda because `if constexpr` drops `new T` for an abstract class only
// inside a template. A hook counts as overridden unless the type of &Self_::OnUpdate still names
// Component. An overloaded or inaccessible name fails that test as well and sets the bit.
#define ENGINE_DESCRIBE__(counter, ...)                                                                          \
  static ::engine::ClassNode engineNode_##counter(                                                               \
      []() -> ::engine::Class& { return const_cast<::engine::Class&>(__VA_ARGS__::StaticClass()); });            \
  ::engine::Object* __VA_ARGS__::Create_() {                                                                     \
    return []<class T>() -> ::engine::Object* {                                                                  \
      if constexpr (std::is_abstract_v<T>)                                                                       \
        return nullptr;                                                                                          \
      else                                                                                                       \
        return new T;                                                                                            \
    }.template operator()<__VA_ARGS__>();                                                                        \
  }                                                                                                              \
  void __VA_ARGS__::DescribeAll(Self& self, ::engine::Description& description) {                                \
    Super::DescribeAll(self, description);                                                                       \
    self.Describe_(description);                                                                                 \
  }                                                                                                              \
  template <class Self_>                                                                                         \
  constexpr unsigned __VA_ARGS__::Hooks_() {                                                                     \
    unsigned hooks = 0;                                                                                          \
    if constexpr (std::is_base_of_v<::engine::Component, Self_>) {                                               \
      if constexpr (!requires {                                                                                  \
                      requires std::is_same_v<decltype(&Self_::OnUpdate), void (::engine::Component::*)()>;      \
                    })                                                                                           \
        hooks |= ::engine::kHookUpdate;                                                                          \
      if constexpr (!requires {                                                                                  \
                      requires std::is_same_v<decltype(&Self_::OnLateUpdate), void (::engine::Component::*)()>;  \
                    })                                                                                           \
        hooks |= ::engine::kHookLateUpdate;                                                                      \
      if constexpr (!requires {                                                                                  \
                      requires std::is_same_v<decltype(&Self_::OnPhysicsStep), void (::engine::Component::*)()>; \
                    })                                                                                           \
        hooks |= ::engine::kHookPhysicsStep;                                                                     \
      if constexpr (                                                                                             \
          !requires {                                                                                            \
            requires std::is_same_v<decltype(&Self_::OnTriggerInside),                                           \
                                    void (::engine::Component::*)(::engine::Collider&)>;                         \
          } ||                                                                                                   \
          !requires {                                                                                            \
            requires std::is_same_v<decltype(&Self_::OnTriggerInside2D),                                         \
                                    void (::engine::Component::*)(::engine::Collider2D&)>;                       \
          })                                                                                                     \
        hooks |= ::engine::kHookInside;                                                                          \
    }                                                                                                            \
    return hooks;                                                                                                \
  }                                                                                                              \
  ::engine::Class& __VA_ARGS__::StaticClass_() {                                                                 \
    static ::engine::Class& entry = *[] {                                                                        \
      auto* made = new ::engine::Class;                                                                          \
      ::engine::ClassNode::Fill(*made, ::engine::PrettyNameOf<__VA_ARGS__>(), &Super::StaticClass(),             \
                                std::is_abstract_v<__VA_ARGS__> ? nullptr : &Create_,                            \
                                [](::engine::Object& prototype, ::engine::Description& description) {            \
                                  auto& self = static_cast<__VA_ARGS__&>(prototype);                             \
                                  description.SetHooks(Hooks_<__VA_ARGS__>());                                   \
                                  DescribeAll(self, description);                                                \
                                });                                                                              \
      return made;                                                                                               \
    }();                                                                                                         \
    return entry;                                                                                                \
  }                                                                                                              \
  void __VA_ARGS__::Describe_([[maybe_unused]] ::engine::Description& description)

// The results are statements that need `description` and `this`, so this belongs in the body after
// DESCRIBE or ENGINE_TEMPLATE.
#define FIELDS(...) ENGINE_EACH(ENGINE_FIELD_, __VA_ARGS__)
// The field's name is the member's spelling, so renaming the member changes what FindField finds.
// `this->` also reaches members of a base that depends on a template parameter.
#define ENGINE_FIELD_(member) description.Field(#member, this->member);
/// Fields that the class can't do without: the check of the content names them where they are empty.
#define REQUIRED(...) ENGINE_EACH(ENGINE_REQUIRED_, __VA_ARGS__)
// Adds a check but no field: Fields() has the member only if FIELDS lists it too.
#define ENGINE_REQUIRED_(member) description.Required(#member, this->member);
/// Fields that hold the id of a text or a sound, or a list of them. Empty ones pass.
#define TEXT_IDS(...) ENGINE_EACH(ENGINE_TEXT_ID_, __VA_ARGS__)
// The member must itself be a std::string or a List<std::string>. Anything converted to one would
// be a temporary, whose address gives no usable offset.
#define ENGINE_TEXT_ID_(member) description.Names("text", #member, this->member);
#define SOUND_IDS(...) ENGINE_EACH(ENGINE_SOUND_ID_, __VA_ARGS__)
// The kind has to be spelled as in the NameKind that answers for it.
#define ENGINE_SOUND_ID_(member) description.Names("sound", #member, this->member);
#define OPERATIONS(...) ENGINE_EACH(ENGINE_OPERATION_, __VA_ARGS__)
// The name must stand for a single function; with several, the compiler can't deduce which is
// meant, and OVERLOAD has to pick one.
#define ENGINE_OPERATION_(operation) description.Operation(#operation, &Self::operation);
// OVERLOAD(Add, void(int)) casts to void (Self::*)(int), which selects that one. The table gets
// the bare name, so overloads share it and differ by their parameters.
#define OVERLOAD(operation, ...) \
  description.Operation(#operation, static_cast<::engine::MemberOf<Self, __VA_ARGS__>>(&Self::operation));
/// Components that the engine adds beside this one.
#define REQUIRES(...) ENGINE_EACH(ENGINE_REQUIRE_, __VA_ARGS__)
// Makes the other class's entry if need be, but doesn't describe its members.
#define ENGINE_REQUIRE_(component) description.Require(component::StaticClass());

namespace engine {
// Stands below OVERLOAD without harm, since a macro's names are looked up where it is used.
template <class C, class Signature>
struct MemberOfT;
// Splits a function type: Door and void(int) give void (Door::*)(int). A signature that ends in
// const has no match here and doesn't compile.
template <class C, class R, class... A>
struct MemberOfT<C, R(A...)> {
  using type = R (C::*)(A...);
};
template <class C, class Signature>
using MemberOf = typename MemberOfT<C, Signature>::type;
}  // namespace engine
