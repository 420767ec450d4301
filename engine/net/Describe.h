#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/object/Describe.h"

namespace engine {

template <class T>
class TypeImpl<Replicated<T>> : public TypeWithValue<Replicated<T>> {
 public:
  static constexpr bool kInContent = TypeImpl<T>::kInContent;
  TypeImpl() : TypeWithValue<Replicated<T>>(TypeOf<T>().name) {}
  void Read(void* value, const Json& node, ContentContext& context) const override {
    TypeOf<T>().Read(&static_cast<Replicated<T>*>(value)->Raw(), node, context);
  }
  Json Write(const void* value, ContentContext& context) const override {
    return TypeOf<T>().Write(&static_cast<const Replicated<T>*>(value)->Raw(), context);
  }
  void Copy(void* to, const void* from, CopyContext& context) const override {
    TypeOf<T>().Copy(&static_cast<Replicated<T>*>(to)->Raw(), &static_cast<const Replicated<T>*>(from)->Raw(), context);
  }
};

template <int N>
class TypeImpl<NetworkText<N>> : public TypeWithValue<NetworkText<N>> {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue<NetworkText<N>>("string") {}
  void Read(void* value, const Json& node, ContentContext& context) const override {
    std::string text;
    TypeOf<std::string>().Read(&text, node, context);
    *static_cast<NetworkText<N>*>(value) = text;
  }
  Json Write(const void* value, ContentContext& context) const override {
    return TypeOf<std::string>().Write(&static_cast<const NetworkText<N>*>(value)->Text(), context);
  }
};

template <class C, class... Parameters>
void DescribeRemote(Description& description, std::string_view name, void (C::*operation)(Parameters...),
                    RemoteCaller callers, RemoteTarget targets) {
  description.Operation(name, operation);
  description.Remote(static_cast<int>(callers), static_cast<int>(targets),
                     [](Object& target, const char* member, WordReader& reader) {
                       void (C::*call)(Parameters...);
                       std::memcpy(&call, member, sizeof call);
                       std::tuple<std::decay_t<Parameters>...> arguments;
                       std::apply([&](auto&... each) { (ReadWords(reader, each), ...); }, arguments);
                       if (!reader.IsAtEnd()) ThrowBadValue("more arguments than there are");
                       std::apply([&](auto&... each) { (static_cast<C&>(target).*call)(each...); }, arguments);
                     });
}

}  // namespace engine

#define REPLICATED(...) ENGINE_EACH(ENGINE_REPLICATED_, __VA_ARGS__)
#define ENGINE_REPLICATED_(member)          \
  description.Field(#member, this->member); \
  description.Replicated(#member, static_cast<const ::engine::ReplicatedBase*>(&this->member));
/// The operation runs on clients when a new value has arrived, on the host at the end of the frame.
#define REPLICATED_WITH_NOTICE(member, operation)                                              \
  description.Field(#member, this->member);                                                    \
  description.Replicated(#member, static_cast<const ::engine::ReplicatedBase*>(&this->member), \
                         [](::engine::Object& self) { static_cast<Self&>(self).operation(); });
#define REMOTE(operation, callers, targets)                                                            \
  ::engine::DescribeRemote(description, #operation, &Self::operation, ::engine::RemoteCaller::callers, \
                           ::engine::RemoteTarget::targets);
