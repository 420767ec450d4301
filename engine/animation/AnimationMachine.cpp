/*
 * Compiles the text of an animation machine into a plan of numbered parameters, clips and states,
 * so that names and conditions are parsed at loading. OnLoaded numbers the parameters, then
 * AddLayer turns each layer's states and conditions into entries that refer to each other by
 * index. Errors in the text are thrown as ContentError with the state they belong to. Override
 * sets lie over a machine or over each other and answer which clip replaces a named slot, with a
 * version that tells of changes.
 */
#include "engine/animation/AnimationMachine.h"

#include <algorithm>

#include "engine/animation/MachinePlan.h"
#include "engine/asset/Assets.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(StateBehaviour) {}
DESCRIBE(AnimationController) {}
DESCRIBE(AnimationMachine) { FIELDS(parameters, states, any, layers); }
DESCRIBE(AnimationOverrides) { FIELDS(over, clips); }

// The kind follows from how the first value is written: 3 makes an Int, 0.5 a Float. Each kind is
// held as a float, with true as 1, and a trigger starts unset at 0.
void ReadValue(AnimationParameter& value, const Json& node) {
  if (node.IsText() && node.AsText() == "trigger")
    value = {ParameterKind::Trigger, 0};
  else if (node.IsBool())
    value = {ParameterKind::Bool, node.AsBool() ? 1.0f : 0.0f};
  else if (node.IsNumber())
    value = {node.kind() == Json::Kind::Int ? ParameterKind::Int : ParameterKind::Float,
             static_cast<float>(node.AsNumber())};
  else
    ThrowContentError(node, "a parameter starts as true, false, a number or \"trigger\"");
}
Json WriteValue(const AnimationParameter& value) {
  switch (value.kind) {
    case ParameterKind::Trigger:
      return "trigger";
    case ParameterKind::Bool:
      return value.value != 0;
    case ParameterKind::Int:
      // Written as a whole number so that it is read back as Int and not as Float.
      return static_cast<int>(value.value);
    default:
      return value.value;
  }
}

namespace {

std::vector<std::string> Terms(std::string_view text, std::string_view between) {
  std::vector<std::string> terms = Split(text, between);
  for (std::string& term : terms) term = Trim(term);
  return terms;
}

float ParseNumber(std::string_view text) {
  const std::optional<float> number = ParseFloat(Trim(text));
  if (!number) throw ContentError("\"" + std::string(text) + "\" is no number");
  return *number;
}

}  // namespace

int MachinePlan::Layer::Find(const std::string& name) const {
  for (size_t i = 0; i < states.size(); ++i)
    if (states[i].name == name) return static_cast<int>(i);
  return -1;
}

int MachinePlan::Parameter(std::string_view name) const {
  auto found = places.find(std::string(Trim(name)));
  if (found == places.end()) throw ContentError("there is no parameter \"" + std::string(Trim(name)) + "\"");
  return found->second;
}

MachinePlan::Term MachinePlan::ParseTerm(std::string_view text) const {
  // Signs are tried in this order, and the two-character ones must come first. Otherwise "damage
  // >= 2" would match "=" and look for a parameter called "damage >".
  static constexpr std::pair<std::string_view, Term::Test> kTests[] = {
      {"!=", Term::Test::NotEqual}, {"<=", Term::Test::LessOrEqual}, {">=", Term::Test::GreaterOrEqual},
      {"=", Term::Test::Equal},     {"<", Term::Test::Less},         {">", Term::Test::Greater}};
  Term term;
  if (text == "end") {
    term.of = Term::Of::End;
    return term;
  }
  for (const auto& [sign, test] : kTests) {
    const size_t at = text.find(sign);
    if (at == std::string_view::npos) continue;
    term.test = test;
    term.value = ParseNumber(text.substr(at + sign.size()));
    // "time" is special only in a comparison. Alone it is looked up as a parameter like other
    // names.
    if (Trim(text.substr(0, at)) == "time")
      term.of = Term::Of::Time;
    else
      term.parameter = Parameter(text.substr(0, at));
    return term;
  }
  if (text.starts_with("not ")) {
    term.test = Term::Test::IsNotSet;
    text.remove_prefix(4);
  }
  term.parameter = Parameter(text);
  return term;
}

std::vector<MachinePlan::Transition> MachinePlan::Transitions(const std::string& from,
                                                              const Map<std::string, std::string>& to,
                                                              const Layer& layer) const {
  std::vector<Transition> transitions;
  for (const auto& [name, condition] : to) {
    try {
      Transition transition;
      transition.target = layer.Find(name);
      if (transition.target < 0) throw ContentError("there is no such state");
      std::string_view text = condition;
      // The fade is cut off before the condition is split: "not isOpen over 0.2" leaves "not
      // isOpen" and a fade of 0.2 seconds.
      if (const size_t over = text.rfind(" over "); over != std::string_view::npos) {
        transition.fade = ParseNumber(text.substr(over + 6));
        text = text.substr(0, over);
      }
      // Splitting by "or" first makes "and" bind tighter: "a and b or c" becomes the groups [a, b]
      // and [c]. There are no brackets to change that.
      for (const std::string& all : Terms(text, " or ")) {
        std::vector<Term>& terms = transition.anyOf.emplace_back();
        for (const std::string& term : Terms(all, " and ")) terms.push_back(ParseTerm(term));
      }
      transitions.push_back(std::move(transition));
    } catch (const ContentError& error) {
      throw ContentError("from " + from + " to \"" + name + "\": " + error.what());
    }
  }
  return transitions;
}

// Works in two passes, because a condition may lead to a state further down and Layer::Find needs
// them all in place. The clips of all layers share one list, and a state holds indices into it.
void MachinePlan::AddLayer(const std::string& machine, float weight, const Map<std::string, AnimationState>& states,
                           const Map<std::string, std::string>& any) {
  Layer& layer = layers.emplace_back();
  layer.weight = weight;
  for (const auto& [name, state] : states) {
    State& planned = layer.states.emplace_back();
    planned.name = name;
    planned.speed = state.speed;
    planned.behaviours = state.behaviours;
    // A blend with clips wins over the state's single clip, which is then ignored.
    if (state.blend.clips.IsEmpty()) {
      planned.clips.push_back(static_cast<int>(clips.size()));
      // The second entry is the slot name for replacements. A state without a clip still gets an
      // entry, under its own name, so that a clip can be put there.
      clips.push_back({state.clip, state.clip ? state.clip->Name() : name, {}});
      continue;
    }
    const std::vector<std::string> by = Terms(state.blend.by, ",");
    if (by.size() > 2) throw ContentError("state \"" + name + "\" blends by more than two parameters");
    for (size_t i = 0; i < by.size(); ++i) planned.by[i] = Parameter(by[i]);
    for (const auto& [place, clip] : state.blend.clips) {
      const std::vector<std::string> numbers = Terms(place, ",");
      if (numbers.size() != by.size())
        throw ContentError("state \"" + name + "\": \"" + place + "\" has other parts than \"by\"");
      planned.clips.push_back(static_cast<int>(clips.size()));
      // The place "0, 1" becomes the point (0, 1). With one parameter y stays 0.
      clips.push_back(
          {clip, clip ? clip->Name() : name, {ParseNumber(numbers[0]), by.size() > 1 ? ParseNumber(numbers[1]) : 0}});
    }
    // Places are texts and may be written in any order, so they are sorted by number to put
    // neighbours in the blend side by side. With two parameters there is no such order.
    if (by.size() == 1)
      std::sort(planned.clips.begin(), planned.clips.end(),
                [&](int a, int b) { return clips[a].at.x < clips[b].at.x; });
  }
  // Index i means the same state in both lists, because the first pass added one entry for each
  // state in the map's order.
  for (size_t i = 0; i < layer.states.size(); ++i)
    layer.states[i].to =
        Transitions("\"" + layer.states[i].name + "\"", states.EntryAt(static_cast<int>(i)).value.to, layer);
  layer.any = Transitions("any state", any, layer);
}

// An empty plan from the start lets Plan() return a reference before anything is loaded.
// Constructor and destructor stand here because the header only declares MachinePlan, and
// unique_ptr needs the whole type to delete it.
AnimationMachine::AnimationMachine() : _plan(std::make_unique<MachinePlan>()) {}
AnimationMachine::~AnimationMachine() = default;

// Parameters come first, as AddLayer looks their names up. The plan replaces the old one only when
// complete, so an error leaves the old in use. References from Plan() don't outlive that exchange.
void AnimationMachine::OnLoaded() {
  auto plan = std::make_unique<MachinePlan>();
  for (const auto& [name, parameter] : parameters) {
    plan->places.emplace(name, static_cast<int>(plan->parameters.size()));
    plan->parameters.push_back(parameter);
  }
  plan->AddLayer(Name(), 1, states, any);
  for (int i = 0; i < layers.Count(); ++i) plan->AddLayer(Name(), layers[i].weight, layers[i].states, layers[i].any);
  _plan = std::move(plan);
}

Ref<AnimationOverrides> AnimationOverrides::Over(const Ref<AnimationController>& controller) {
  Ref<AnimationOverrides> overrides = AssetStore::Create<AnimationOverrides>();
  overrides->over = controller;
  overrides->SetName((controller ? controller->Name() : std::string()) + " runtime");
  return overrides;
}

void AnimationOverrides::SetClip(const std::string& slot, const Ref<AnimationClip>& clip) {
  // Setting the same clip again must not raise the version, or users of it would see a change
  // where there is none.
  if (clips.Get(slot) == clip) return;
  if (clip)
    clips.Set(slot, clip);
  else
    clips.Remove(slot);
  ++_version;
}

// The set's own clip comes first, then whatever the controller below it replaces, down the whole
// chain. An entry that holds no clip counts as not replaced.
Ref<AnimationClip> AnimationOverrides::Replacement(const std::string& slot) const {
  if (const Ref<AnimationClip>* clip = clips.Find(slot); clip && *clip) return *clip;
  return over ? over->Replacement(slot) : Ref<AnimationClip>();
}

}  // namespace engine
