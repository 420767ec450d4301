#pragma once
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/animation/AnimationMachine.h"
#include "engine/math/Vector.h"

namespace engine {

/// A machine as animators run it: names have become places, conditions are parsed.
struct MachinePlan {
  struct Term {
    enum class Of : uint8_t { Parameter, End, Time };
    enum class Test : uint8_t { IsSet, IsNotSet, Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };
    Of of = Of::Parameter;
    Test test = Test::IsSet;
    int parameter = 0;
    float value = 0;
  };
  struct Transition {
    int target = 0;
    std::vector<std::vector<Term>> anyOf;  // of which all terms hold
    float fade = 0;                        // seconds
  };
  struct Clip {
    Ref<AnimationClip> clip;
    std::string slot;  // name under which it can be replaced
    Vector2 at;        // in a blend
  };
  struct State {
    std::string name;
    std::vector<int> clips;
    int by[2] = {-1, -1};
    float speed = 1;
    std::vector<Transition> to;
    List<Shared<StateBehaviour>> behaviours;
  };
  struct Layer {
    float weight = 1;
    std::vector<State> states;
    std::vector<Transition> any;
    int Find(const std::string& name) const;
  };

  std::unordered_map<std::string, int> places;
  std::vector<AnimationParameter> parameters;
  std::vector<Clip> clips;
  std::vector<Layer> layers;
  mutable std::unordered_set<std::string> reported;  // unknown names, each logged once

  void AddLayer(const std::string& machine, float weight, const Map<std::string, AnimationState>& states,
                const Map<std::string, std::string>& any);

 private:
  std::vector<Transition> Transitions(const std::string& from, const Map<std::string, std::string>& to,
                                      const Layer& layer) const;
  Term ParseTerm(std::string_view text) const;
  int Parameter(std::string_view name) const;
};

}  // namespace engine
