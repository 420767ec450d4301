#include "engine/object/WiredEvent.h"

#include <stdexcept>

#include "engine/object/Types.h"

namespace engine {

namespace {

/// Whether a payload fits an operation, so that it can be passed on.
bool Fits(const Operation& operation, const std::vector<const Type*>& payload) {
  if (operation.parameters.size() != payload.size()) return false;
  for (size_t i = 0; i < payload.size(); ++i) {
    const Type *wanted = operation.parameters[i], *given = payload[i];
    bool numbers = wanted == &TypeOf<float>() && given == &TypeOf<int>();
    if (wanted != given && !numbers && !(wanted->IsReference() && given->IsReference())) return false;
  }
  return true;
}

std::vector<const Operation*> Named(const Object& target, std::string_view name) {
  std::vector<const Operation*> found;
  const std::vector<Operation>& operations = target.GetClass().Operations();
  for (size_t i = operations.size(); i-- > 0;)
    if (operations[i].name == name) found.push_back(&operations[i]);
  return found;
}

const Operation* ForPayload(const std::vector<const Operation*>& candidates, const std::vector<const Type*>& payload) {
  const Operation* without = nullptr;
  for (const Operation* operation : candidates) {
    if (!payload.empty() && Fits(*operation, payload)) return operation;
    if (operation->parameters.empty() && !without) without = operation;
  }
  return without;
}

}  // namespace

void WiredListener::Call(const std::vector<const Type*>& payloadTypes, void* const* payload) const {
  if (!target) return;
  std::vector<void*> arguments;
  std::vector<std::shared_ptr<void>> converted;
  if (passesPayload) {
    for (size_t i = 0; i < operation->parameters.size(); ++i) {
      if (operation->parameters[i] == payloadTypes[i]) {
        arguments.push_back(payload[i]);
        continue;
      }
      converted.push_back(NewValue(*operation->parameters[i]));
      if (!operation->parameters[i]->Convert(converted.back().get(), *payloadTypes[i], payload[i]))
        throw std::runtime_error("the event's payload is no " + operation->parameters[i]->name);
      arguments.push_back(converted.back().get());
    }
  } else {
    for (const std::shared_ptr<void>& constant : constants) arguments.push_back(constant.get());
  }
  operation->Call(*target, arguments.data());
}

void WiredListeners::Invoke(const std::vector<const Type*>& payloadTypes, void* const* payload) const {
  const auto keep = _listeners;  // a listener may change or destroy the event
  for (const WiredListener& listener : All()) listener.Call(payloadTypes, payload);
}

const std::vector<WiredListener>& WiredListeners::All() const {
  static const std::vector<WiredListener> none;
  return _listeners ? *_listeners : none;
}
void WiredListeners::Set(std::vector<WiredListener> listeners) {
  _listeners = listeners.empty() ? nullptr : std::make_shared<const std::vector<WiredListener>>(std::move(listeners));
}

void WiredListeners::Read(const Json& node, const std::vector<const Type*>& payload, ContentContext& context) {
  if (!node.IsArray()) ThrowContentError(node, "expected a list of { \"to\", \"call\", \"args\" }");
  std::vector<WiredListener> listeners;
  for (const Json& item : node.Items()) {
    const Json *to = item.Find("to"), *call = item.Find("call"), *args = item.Find("args");
    if (!to || !call || !call->IsText()) ThrowContentError(item, "a listener needs \"to\" and \"call\"");
    for (const Json::Member& member : item.Members())
      if (member.first != "to" && member.first != "call" && member.first != "args")
        ThrowContentError(member.second, "a listener has no \"" + member.first + "\"");

    WiredListener listener;
    TypeOf<Ref<Object>>().Read(&listener.target, *to, context);
    if (!listener.target) ThrowContentError(*to, "a listener needs a target");
    std::vector<const Operation*> candidates = Named(*listener.target, call->AsText());
    if (candidates.empty())
      ThrowContentError(*call, listener.target->GetClass().name + " has no operation \"" + call->AsText() + "\"");

    if (!args) {
      listener.operation = ForPayload(candidates, payload);
      if (!listener.operation)
        ThrowContentError(*call,
                          "\"" + call->AsText() + "\" takes arguments that the event doesn't carry: give \"args\"");
      listener.passesPayload = !listener.operation->parameters.empty();
    } else {
      std::string problem =
          "\"" + call->AsText() + "\" doesn't take " + std::to_string(args->Items().size()) + " arguments";
      for (const Operation* operation : candidates) {
        if (operation->parameters.size() != args->Items().size()) continue;
        try {
          std::vector<std::shared_ptr<void>> constants;
          for (size_t i = 0; i < operation->parameters.size(); ++i) {
            constants.push_back(NewValue(*operation->parameters[i]));
            operation->parameters[i]->Read(constants.back().get(), args->Items()[i], context);
          }
          listener.constants = std::move(constants);
          listener.operation = operation;
          break;
        } catch (const JsonError& error) {
          problem = error.what();
        }
      }
      if (!listener.operation) ThrowContentError(*args, problem);
    }
    listeners.push_back(std::move(listener));
  }
  Set(std::move(listeners));
}

Json WiredListeners::Write(ContentContext& context) const {
  Json list = Json::MakeArray();
  for (const WiredListener& listener : All()) {
    Json item = Json::MakeObject();
    item.Set("to", listener.target ? context.NameOf(listener.target) : Json());
    item.Set("call", listener.operation->name);
    if (!listener.constants.empty()) {
      Json& args = item.Set("args", Json::MakeArray());
      for (size_t i = 0; i < listener.constants.size(); ++i)
        args.Add(listener.operation->parameters[i]->Write(listener.constants[i].get(), context));
    }
    list.Add(std::move(item));
  }
  return list;
}

/// Such a constant names no object, so copies share it.
static bool IsPlain(const Type& type) {
  return &type == &TypeOf<bool>() || &type == &TypeOf<int>() || &type == &TypeOf<float>() ||
         &type == &TypeOf<std::string>();
}

void WiredListeners::Copy(const WiredListeners& from, CopyContext& context) {
  std::vector<WiredListener> listeners;
  listeners.reserve(from.All().size());
  for (const WiredListener& original : from.All()) {
    WiredListener copy = original;
    if (original.target) copy.target = context.CopyOf(original.target);
    for (size_t i = 0; i < original.constants.size(); ++i) {
      if (IsPlain(*original.operation->parameters[i])) continue;
      copy.constants[i] = NewValue(*original.operation->parameters[i]);
      original.operation->parameters[i]->Copy(copy.constants[i].get(), original.constants[i].get(), context);
    }
    listeners.push_back(std::move(copy));
  }
  Set(std::move(listeners));
}

void WiredListeners::Add(const Ref<Object>& target, std::string_view operation,
                         const std::vector<const Type*>& payload) {
  WiredListener listener;
  listener.target = target;
  listener.operation = ForPayload(Named(*target, operation), payload);
  if (!listener.operation)
    throw std::runtime_error(target->GetClass().name + " has no fitting " + std::string(operation));
  listener.passesPayload = !listener.operation->parameters.empty();
  std::vector<WiredListener> listeners = All();
  listeners.push_back(std::move(listener));
  Set(std::move(listeners));
}

}  // namespace engine
