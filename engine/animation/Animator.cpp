/*
 * Turns passing time and parameters into values on an object and what lies below it, and into
 * calls to game code. Advance takes open transitions, moves the clocks and queues notices; Show
 * samples the clips, merges the layers over remembered base values and writes the result;
 * RunNotices then makes the queued calls. Parameter, layer and state methods reach this data
 * through Open, which rebuilds it when the controller's machine has changed. Bindings, fades and
 * passes refer to properties by their index in one shared list, so these indices hold until
 * UncoverAll clears the list.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/animation/AnimationSystem.h"
#include "engine/animation/MachinePlan.h"
#include "engine/animation/Tracks.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/object/Scratch.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(AnimationSystem, 60)

DESCRIBE(Animator) {
  FIELDS(controller, clip, speed, isUnscaled);
  OPERATIONS(SetBool, SetInteger, SetFloat, SetTrigger, ResetTrigger, SetSpeed, SetLayerWeight, Play, LoopClip,
             StopClip);
}

struct AnimatorState {
  using Term = MachinePlan::Term;
  static constexpr double kTolerance = 1e-5;  // seconds; clocks add up many small steps

  /// A property of a thing below the animator, with what lies beneath its animation.
  struct Bound {
    std::shared_ptr<const AnimationTrack> track;
    Ref<Object> target;
    // Three stages of one property: the value beneath the animation, the result merged over all
    // layers so far, and the value of the layer now being sampled.
    TweenValue baseNumber, number, layerNumber;
    // The same stages for values that can't be blended. shownValue is the one written last, so
    // that Show can skip writing it again.
    std::shared_ptr<void> baseValue, value, layerValue, shownValue;
    // Stamps that are compared with the counters of AnimatorState. A different number means "not
    // touched yet in this pass or layer", so nothing has to be cleared between passes.
    uint32_t pass = 0, layerPass = 0;
    bool isShown = false;

    const AnimatedProperty& Property() const { return track->property; }
  };
  struct Binding {
    Ref<AnimationClip> clip;
    // In the order of the clip's tracks; the values are indices into bound.
    std::vector<int> places;  // a track each, -1 where there is no such thing
  };
  struct Layer {
    // Stays -1 for a layer that has no states; such a layer is neither advanced nor shown.
    int state = -1;
    // Isn't wrapped when a clip loops: 2.25 is a quarter into the third round.
    double phase = 0;       // lengths of the clip played
    // Starts below 0 so that an event at the very start of a clip is still ahead and gets called.
    double heardUpTo = -1;  // phase up to which events have been called
    double seconds = 0;     // in this state
    float weight = 1;
    float fade = 0, fadeLength = 0;
    // Pairs of an index into bound and the number seen there.
    std::vector<std::pair<int, TweenValue>> from;  // what was shown when the soft change began
  };
  struct Single {
    Ref<AnimationClip> clip;
    double phase = 0, heardUpTo = -1;
    bool loops = false, isOver = false;
    Callback<void()> onEnd;
  };
  /// Something to be said once everything has moved.
  struct Notice {
    std::shared_ptr<const AnimationEvent> event;
    Shared<StateBehaviour> behaviour;
    Callback<void()> call;
  };
  struct Share {
    int clip = -1;
    float weight = 1;
  };

  Ref<AnimationMachine> machine;
  Ref<AnimationController> controller;
  uint32_t version = 0;
  std::vector<float> values;
  // Open moves these into values once there is a machine that knows their names.
  Map<std::string, float> free;  // parameters without a machine
  std::vector<Layer> layers;
  std::vector<Ref<AnimationClip>> clips;  // after replacement, in the plan's order
  Single single;
  std::unordered_map<const AnimationClip*, Binding> bindings;
  std::vector<Bound> bound;
  std::vector<int> inPass, inLayer;
  uint32_t pass = 0, layerPass = 0;
  bool isAtRest = false;  // nothing has changed since all clips ended
  std::vector<Notice> notices;
  bool isListed = false;  // by the system, which drops those that are off in the next frame

  const MachinePlan& Plan() const { return machine->Plan(); }
  const MachinePlan::State& StateOf(size_t layer) const {
    return Plan().layers[layer].states[static_cast<size_t>(layers[layer].state)];
  }

  // Clips.

  void Resolve(const Ref<AnimationController>& by) {
    // Must come first: without a controller there is no machine either, and by would be null in
    // the next line.
    if (!machine) return;
    // Open empties clips to force a new lookup even when controller and version are the same.
    if (controller == by && version == by->Version() && clips.size() == Plan().clips.size()) return;
    controller = by;
    version = by->Version();
    clips.clear();
    for (const MachinePlan::Layer& layer : Plan().layers)
      for (const MachinePlan::State& state : layer.states)
        for (int place : state.clips) {
          const MachinePlan::Clip& own = Plan().clips[static_cast<size_t>(place)];
          Ref<AnimationClip> clip = by->Replacement(own.slot);
          if (!clip) clip = by->Replacement(state.name);
          if (clips.size() <= static_cast<size_t>(place)) clips.resize(static_cast<size_t>(place) + 1);
          clips[static_cast<size_t>(place)] = clip ? clip : own.clip;
        }
    isAtRest = false;
  }

  /// Which clips a state plays now, the heaviest first.
  std::array<Share, 2> Shares(const MachinePlan::State& state) const {
    std::array<Share, 2> shares;
    if (state.clips.empty()) return shares;
    shares[0].clip = state.clips[0];
    if (state.by[0] < 0) return shares;
    const auto at = [&](int place) { return Plan().clips[static_cast<size_t>(place)].at; };
    const float x = values[static_cast<size_t>(state.by[0])];
    if (state.by[1] >= 0) {
      const Vector2 wanted(x, values[static_cast<size_t>(state.by[1])]);
      // On equal distance the earlier clip stays, because the comparison is strict.
      for (int place : state.clips)
        if ((at(place) - wanted).LengthSquared() < (at(shares[0].clip) - wanted).LengthSquared())
          shares[0].clip = place;
      return shares;
    }
    // Needs clips in ascending order of at.x. With clips at 0, 2 and 6 and x = 3, the first pair
    // yields the clip at 2 alone; the second gives share (3 - 2) / (6 - 2) = 0.25, so the clip at
    // 2 weighs 0.75 and the one at 6 weighs 0.25. Below the first or beyond the last position,
    // that end clip plays alone.
    for (size_t i = 0; i + 1 < state.clips.size(); ++i) {
      const int low = state.clips[i], high = state.clips[i + 1];
      if (x < at(low).x) break;
      shares[0] = {high, 1};
      // Also keeps two clips at the same position from causing a division by zero below.
      if (x >= at(high).x) continue;
      const float share = (x - at(low).x) / (at(high).x - at(low).x);
      shares = {Share{low, 1 - share}, Share{high, share}};
      // Callers rely on the heaviest being first: its events are called and its looping decides
      // for the state.
      if (share > 0.5f) std::swap(shares[0], shares[1]);
      break;
    }
    return shares;
  }
  const AnimationClip* ClipAt(const Share& share) const {
    return share.clip < 0 ? nullptr : clips[static_cast<size_t>(share.clip)].Get();
  }
  // Blended clips share one phase, so they need a common length. Clips of 1 s at 0.75 and 2 s at
  // 0.25 give 1.25 s. The result is 0 when no clip is there.
  double LengthOf(const std::array<Share, 2>& shares) const {
    double length = 0;
    for (const Share& share : shares)
      if (const AnimationClip* clip = ClipAt(share)) length += static_cast<double>(clip->Length()) * share.weight;
    return length;
  }

  // States.

  void Enter(size_t index, int state, float fade) {
    Layer& layer = layers[index];
    layer.from.clear();
    layer.fade = 0;
    layer.fadeLength = fade;
    if (fade > 0)
      for (size_t i = 0; i < bound.size(); ++i)
        if (bound[i].isShown && bound[i].Property().IsNumeric())
          layer.from.emplace_back(static_cast<int>(i), bound[i].number);
    layer.state = state;
    layer.phase = layer.seconds = 0;
    layer.heardUpTo = -1;
    isAtRest = false;
    // Read after the state was set, so these belong to the new state. They are queued, not called,
    // because this can run in the middle of Advance.
    const List<Shared<StateBehaviour>>& behaviours = StateOf(index).behaviours;
    for (int i = 0; i < behaviours.Count(); ++i) notices.push_back({nullptr, behaviours[i], {}});
  }

  bool Holds(const Term& term, const Layer& layer, double length) const {
    // The tolerance is in seconds and the phase in lengths, hence the division: for a clip of 0.5
    // s, a phase of 0.99998 counts as the end. A state of no length is at its end at once. As the
    // phase isn't wrapped, a looping clip remains past its end after the first round.
    if (term.of == Term::Of::End) return length <= kTolerance || layer.phase >= 1 - kTolerance / length;
    const double value =
        term.of == Term::Of::Time ? layer.seconds + kTolerance : values[static_cast<size_t>(term.parameter)];
    switch (term.test) {
      case Term::Test::IsSet:
        return value != 0;
      case Term::Test::IsNotSet:
        return value == 0;
      case Term::Test::Equal:
        return value == term.value;
      case Term::Test::NotEqual:
        return value != term.value;
      case Term::Test::Less:
        return value < term.value;
      case Term::Test::LessOrEqual:
        return value <= term.value;
      case Term::Test::Greater:
        return value > term.value;
      default:
        return value >= term.value;
    }
  }

  /// The first way that is open. Notes the triggers that it uses up, which this layer then takes as unset.
  const MachinePlan::Transition* FindWay(size_t index, std::vector<int>& used) const {
    const Layer& layer = layers[index];
    const double length = LengthOf(Shares(StateOf(index)));
    const auto isTrigger = [&](const Term& term) {
      return term.of == Term::Of::Parameter && term.test == Term::Test::IsSet &&
             Plan().parameters[static_cast<size_t>(term.parameter)].kind == ParameterKind::Trigger;
    };
    // A trigger in used is still set in values for the sake of the other layers, so it has to be
    // ruled out here.
    const auto holds = [&](const Term& term) {
      return Holds(term, layer, length) && !(isTrigger(term) && std::ranges::count(used, term.parameter) > 0);
    };
    const auto isOpen = [&](const MachinePlan::Transition& way, bool mayStay) {
      for (const std::vector<Term>& terms : way.anyOf) {
        if (!std::ranges::all_of(terms, holds)) continue;
        // A state leads to itself only when it is asked for anew.
        if (mayStay && way.target == layer.state && std::ranges::none_of(terms, isTrigger)) continue;
        for (const Term& term : terms)
          if (isTrigger(term)) used.push_back(term.parameter);
        return true;
      }
      return false;
    };
    // Ways from any state go before those of the present state, and within each list the first
    // open one wins.
    for (const MachinePlan::Transition& way : Plan().layers[index].any)
      if (isOpen(way, true)) return &way;
    for (const MachinePlan::Transition& way : StateOf(index).to)
      if (isOpen(way, false)) return &way;
    return nullptr;
  }

  // Transitions are judged before the clocks move, so they see the phase of the previous step, and
  // a state just entered receives the whole step.
  void Advance(float seconds) {
    std::vector<int> usedByAny;
    for (size_t i = 0; i < layers.size(); ++i) {
      if (layers[i].state < 0) continue;
      std::vector<int> used;
      // States without a clip are passed at once.
      for (int steps = 0; steps < 8; ++steps) {
        const MachinePlan::Transition* way = FindWay(i, used);
        if (!way) break;
        Enter(i, way->target, way->fade);
        if (LengthOf(Shares(StateOf(i))) > 0) break;
      }
      Layer& layer = layers[i];
      const MachinePlan::State& state = StateOf(i);
      const std::array<Share, 2> shares = Shares(state);
      // State time and fade run in the seconds passed in; the state's own speed affects just the
      // phase below.
      layer.seconds += seconds;
      layer.fade += seconds;
      const AnimationClip* clip = ClipAt(shares[0]);
      // A layer of weight 0 keeps its clock going but passes no clip, which keeps its events
      // silent. Of two blended clips, the heaviest one's events are heard.
      Move(layer.phase, layer.heardUpTo, seconds * state.speed, LengthOf(shares), layer.weight > 0 ? clip : nullptr,
           clip && clip->Loops());
      usedByAny.insert(usedByAny.end(), used.begin(), used.end());
    }
    // Cleared after the loop, so that one trigger can open a way in several layers.
    for (int trigger : usedByAny) values[static_cast<size_t>(trigger)] = 0;

    if (single.clip && !single.isOver) {
      Move(single.phase, single.heardUpTo, seconds, single.clip->Length(), single.clip.Get(), single.loops);
      // The inner maximum avoids dividing by a length of 0; such a clip is over after its first
      // step.
      if (!single.loops && single.phase >= 1 - kTolerance / std::max<double>(single.clip->Length(), kTolerance)) {
        single.isOver = true;
        // Queued after Move, so the clip's own last events are called before its end is announced.
        notices.push_back({nullptr, {}, single.onEnd});
        // With layers the clip makes way for them. Without, it stays, and Show goes on holding its
        // last pose.
        if (!layers.empty()) single.clip = nullptr;
        isAtRest = false;
      }
    }
  }

  // Moves a clock and queues the events it passed, those after heardUpTo and up to the new phase.
  // If a looping clip goes from 0.9 to 1.3, an event at a quarter of the clip is tested at 0.25,
  // which is behind, and at 1.25, which is queued.
  void Move(double& phase, double& heardUpTo, double seconds, double length, const AnimationClip* clip, bool loops) {
    phase = length > 0 ? phase + seconds / length : 1;
    if (!clip) return;
    // More than a whole round is no playing but a jump.
    if (loops && phase - heardUpTo > 2) heardUpTo = phase;
    for (int round = std::max(0, static_cast<int>(heardUpTo));
         round <= (loops ? static_cast<int>(phase + kTolerance) : 0); ++round)
      for (const auto& event : clip->Events().events) {
        // Measured by the clip's own length, not the blended one, so an event keeps its place in
        // the motion. One set later than the end is called at the end.
        const double at = round + (clip->Length() > 0 ? std::min(1.0f, event->at / clip->Length()) : 0);
        if (at > heardUpTo && at <= phase + kTolerance) notices.push_back({event, {}, {}});
      }
    // Includes the tolerance used in the test above; otherwise an event just ahead of the phase
    // would be called again in the next step.
    heardUpTo = phase + kTolerance;
  }

  // What is shown.

  Binding& Bind(const AnimationClip& clip, const SceneObject& object) {
    Binding& binding = bindings[&clip];
    if (binding.clip) return binding;
    binding = {const_cast<AnimationClip*>(&clip), {}};
    for (const auto& track : clip.Keys().tracks) binding.places.push_back(Place(track, object));
    return binding;
  }
  int Place(const std::shared_ptr<const AnimationTrack>& track, const SceneObject& object) {
    const Ref<Object> target = track->property.FindIn(object);
    if (!target) return -1;
    // Clips that animate the same property must share one entry, or they could neither be blended
    // nor agree on the value beneath.
    for (size_t i = 0; i < bound.size(); ++i)
      if (bound[i].target == target && bound[i].Property().IsSame(track->property)) return static_cast<int>(i);
    bound.push_back({track, target});
    return static_cast<int>(bound.size()) - 1;
  }

  /// Remembers what is there before the first animation covers it.
  void Cover(Bound& property) {
    if (property.isShown) return;
    property.isShown = true;
    // Forgotten so that the first value is written even if it is the one shown before the property
    // was uncovered.
    property.shownValue = nullptr;
    if (property.Property().IsNumeric())
      property.baseNumber = property.Property().GetNumber(*property.target);
    else
      property.baseValue = property.Property().GetValue(*property.target);
    property.number = property.baseNumber;
  }

  // Call it with the heaviest clip at weight 1 first, then with the lighter one at its share.
  // Shares of 0.75 and 0.25 thus come out as a + (b - a) * 0.25. A number keyed by the lighter
  // clip alone is blended with its base value.
  void SampleClip(const AnimationClip& clip, double phase, bool loops, float weight, const SceneObject& object) {
    Binding& binding = Bind(clip, object);
    const double share = loops && phase > 1 ? phase - std::floor(phase) : std::clamp(phase, 0.0, 1.0);
    const float time = static_cast<float>(share * clip.Length());
    for (size_t i = 0; i < binding.places.size(); ++i) {
      if (binding.places[i] < 0) continue;
      // What has been destroyed may have a successor of the same name.
      if (!bound[static_cast<size_t>(binding.places[i])].target)
        binding.places[i] = Place(clip.Keys().tracks[i], object);
      if (binding.places[i] < 0) continue;
      // Taken after Place, which can grow bound and move its elements.
      Bound& property = bound[static_cast<size_t>(binding.places[i])];
      const AnimationTrack& track = *clip.Keys().tracks[i];
      const bool isFirst = property.layerPass != layerPass;
      if (isFirst) {
        Cover(property);
        property.layerPass = layerPass;
        property.layerNumber = property.baseNumber;
        inLayer.push_back(binding.places[i]);
      }
      if (track.property.IsNumeric())
        property.layerNumber = Between(property.layerNumber, track.NumberAt(time, clip.GetEase()), weight);
      else if (isFirst)
        property.layerValue = track.At(time).value;
    }
  }
  static TweenValue Between(const TweenValue& from, const TweenValue& to, float share) {
    // Returns the target exactly, free of rounding from the sum below.
    if (share >= 1) return to;
    TweenValue value;
    for (int i = 0; i < 4; ++i) value.parts[i] = from.parts[i] + (to.parts[i] - from.parts[i]) * share;
    return value;
  }

  // Puts the sampled layer over the result so far, after mixing it with what a fade started from.
  // At 0.1 s of a 0.4 s fade, the new state counts for 0.25.
  void MergeLayer(float weight, Layer* fading) {
    const float share = fading && fading->fade < fading->fadeLength ? fading->fade / fading->fadeLength : 1;
    if (share < 1) {
      // Properties that the new state doesn't key join the layer with their base value, so they
      // glide back instead of jumping.
      for (const auto& [place, number] : fading->from) {
        Bound& property = bound[static_cast<size_t>(place)];
        if (!property.target || property.layerPass == layerPass) continue;
        property.layerPass = layerPass;
        property.layerNumber = property.baseNumber;
        inLayer.push_back(place);
      }
      for (int place : inLayer) {
        Bound& property = bound[static_cast<size_t>(place)];
        TweenValue start = property.baseNumber;
        for (const auto& [known, number] : fading->from)
          if (known == place) start = number;
        property.layerNumber = Between(start, property.layerNumber, share);
      }
    }
    // The first layer to touch a property goes over its base, later ones over the result. With
    // base 0, a layer at 10 and weight 1, then one at 20 and weight 0.5, the number is 15. Other
    // values can't be mixed and switch at weight 0.5.
    for (int place : inLayer) {
      Bound& property = bound[static_cast<size_t>(place)];
      const bool isFirst = property.pass != pass;
      if (isFirst) inPass.push_back(place);
      if (property.Property().IsNumeric())
        property.number = Between(isFirst ? property.baseNumber : property.number, property.layerNumber, weight);
      else if (isFirst || weight >= 0.5f)
        property.value = weight >= 0.5f ? property.layerValue : property.baseValue;
      property.pass = pass;
    }
  }

  void Show(const SceneObject& object) {
    // Saves sampling and writing while nothing can change. Whatever alters the pose from outside
    // has to set isAtRest to false.
    if (isAtRest) return;
    bool rests = true;
    ++pass;
    inPass.clear();
    for (size_t i = 0; i < layers.size(); ++i) {
      Layer& layer = layers[i];
      if (layer.state < 0) continue;
      const MachinePlan::State& state = StateOf(i);
      const std::array<Share, 2> shares = Shares(state);
      const AnimationClip* heaviest = ClipAt(shares[0]);
      if (layer.weight <= 0) continue;
      // A state blended by a parameter never rests, since writing a parameter doesn't wake the
      // animator.
      if (state.by[0] >= 0 || layer.fade < layer.fadeLength || (heaviest && (heaviest->Loops() || layer.phase < 1)))
        rests = false;
      BeginLayer();
      if (heaviest) SampleClip(*heaviest, layer.phase, heaviest->Loops(), 1, object);
      if (const AnimationClip* other = ClipAt(shares[1]))
        SampleClip(*other, layer.phase, other->Loops(), shares[1].weight, object);
      MergeLayer(std::min(layer.weight, 1.0f), &layer);
    }
    // Comes last and at full weight, so it covers the layers in whatever it keys.
    if (single.clip) {
      BeginLayer();
      SampleClip(*single.clip, single.phase, single.loops, 1, object);
      MergeLayer(1, nullptr);
      rests = rests && single.isOver;
    }
    isAtRest = rests;

    // What is written may run game code that resets this animator.
    const Scratch<int> shown(inPass);
    for (int place : shown) {
      // A reset during an earlier write empties bound, which leaves the remaining places without
      // meaning.
      if (static_cast<size_t>(place) >= bound.size()) return;
      Bound& property = bound[static_cast<size_t>(place)];
      Object* target = property.target.Get();
      if (!target) continue;
      if (property.Property().IsNumeric()) {
        // Copied, because the setter may lead to a reset that destroys the entry behind property.
        const TweenValue number = property.number;
        property.Property().SetNumber(*target, number);
      } else if (property.value && property.shownValue != property.value) {
        // The local pointer keeps the value alive during the call, even if the entry is gone by
        // then.
        const std::shared_ptr<void> value = property.shownValue = property.value;
        property.Property().SetValue(*target, value.get());
      }
    }
    // What was shown before but wasn't reached in this pass gets its base value back.
    for (size_t i = 0; i < bound.size(); ++i)
      if (bound[i].isShown && bound[i].pass != pass) Uncover(i);
  }
  void BeginLayer() {
    ++layerPass;
    inLayer.clear();
  }

  void Uncover(size_t place) {
    // A copy, and the flag is cleared before writing: the setter may run code that changes bound
    // or uncovers everything.
    const Bound property = bound[place];
    bound[place].isShown = false;
    if (!property.target) return;
    if (property.Property().IsNumeric())
      property.Property().SetNumber(*property.target, property.baseNumber);
    else if (property.baseValue)
      property.Property().SetValue(*property.target, property.baseValue.get());
  }
  /// Everything goes back to what it was, and is looked up anew when it is needed again.
  void UncoverAll() {
    // The size is checked again at each step, because a write may already have emptied the list.
    for (size_t i = bound.size(); i-- > 0;)
      if (i < bound.size() && bound[i].isShown) Uncover(i);
    // Fades hold indices into bound and would point to wrong entries once it is filled again.
    for (Layer& layer : layers) {
      layer.fadeLength = 0;
      layer.from.clear();
    }
    bindings.clear();
    bound.clear();
  }

  static void RunNotices(const Ref<Animator>& animator, AnimatorState& state) {
    // Taken out first, so calls may queue new notices without disturbing this loop. After this
    // line state isn't used any more, since a call may destroy the animator.
    const std::vector<Notice> notices = std::exchange(state.notices, {});
    for (const Notice& notice : notices) {
      // Tested before each notice, as the one before may have destroyed the animator or
      // deactivated its object; the rest is then dropped.
      if (!animator || !animator->GetObject().IsActiveInHierarchy()) return;
      if (notice.event)
        notice.event->CallOn(animator->GetObject());
      else
        ComponentHooks::Guard(*animator, "an animation notice", [&] {
          if (notice.behaviour)
            notice.behaviour->OnStateEntered(*animator);
          else
            notice.call();
        });
    }
  }
};

AnimationSystem& AnimationSystem::Current() { return Game::Current().Get<AnimationSystem>(); }

void AnimationSystem::Animate() {
  // An animator leaves this list when it is gone, enabled again, or reset because its object
  // became inactive. Until then it stays frozen in its pose.
  std::erase_if(_frozen, [](const Ref<Animator>& animator) {
    if (!animator || animator->IsEnabled()) return true;
    if (animator->GetObject().IsActiveInHierarchy()) return false;
    animator->Reset();
    return true;
  });
  std::erase_if(_playing, [](const Ref<Animator>& animator) {
    if (!animator) return true;
    // Has to match the membership in this list: OnEnabled reads it to avoid adding an animator
    // twice.
    animator->_state->isListed = animator->IsActiveAndEnabled();
    return !animator->_state->isListed;
  });
  // Animations and notices can enable other animators, which adds to _playing during the loops.
  const Scratch<Ref<Animator>> now(_playing);
  for (const Ref<Animator>& animator : now) {
    if (!animator || !animator->IsActiveAndEnabled()) continue;
    ComponentHooks::Guard(*animator, "an animation", [&] {
      AnimatorState& state = animator->Open();
      state.Advance((animator->isUnscaled ? Time::UnscaledDelta() : Time::Delta()) * animator->speed);
      state.Show(animator->GetObject());
    });
  }
  // A second loop, so that game code called here finds all animators of this frame already moved.
  for (const Ref<Animator>& animator : now)
    if (animator && !animator->_state->notices.empty()) AnimatorState::RunNotices(animator, *animator->_state);
}

Animator::Animator() : _state(std::make_unique<AnimatorState>()) {}
// Defined here because the header knows AnimatorState by name only, and the unique pointer needs
// the full type to delete it.
Animator::~Animator() = default;

void Animator::OnEnabled() {
  if (!std::exchange(_state->isListed, true)) AnimationSystem::Current().Add(*this);
  // A single clip that is still set, such as one frozen by disabling, goes on instead of being
  // restarted.
  if (clip && !_state->single.clip) LoopClip(clip);
}
void Animator::OnDisabled() {
  if (IsBeingDestroyed()) return;
  // If the object is still active, just the animator was switched off: the pose stays, and the
  // system watches for the object to follow.
  if (GetObject().IsActiveInHierarchy())
    AnimationSystem::Current().Watch(*this);
  else
    Reset();
}

// Restores the covered values and forgets all progress. Queued notices and the end callback of a
// single clip are dropped without a call. With machine null, the next Open starts again from the
// plan's defaults.
void Animator::Reset() {
  AnimatorState& state = *_state;
  state.notices.clear();
  state.UncoverAll();
  state.machine = nullptr;
  state.layers.clear();
  state.values.clear();
  state.free.Clear();
  state.single = {};
  state.isAtRest = false;
}

/// Brings the machine up to date with the controller.
AnimatorState& Animator::Open() const {
  AnimatorState& state = *_state;
  const Ref<AnimationMachine> machine = controller ? controller->Machine() : Ref<AnimationMachine>();
  // Another controller with the same machine doesn't get in here, so states and parameters survive
  // and the Resolve at the end merely exchanges clips. A different machine starts from its own
  // defaults.
  if (machine != state.machine || (machine && state.layers.size() != machine->Plan().layers.size())) {
    state.machine = machine;
    state.clips.clear();
    state.layers.clear();
    state.values.clear();
    state.isAtRest = false;
    if (machine) {
      const MachinePlan& plan = machine->Plan();
      for (const AnimationParameter& parameter : plan.parameters) state.values.push_back(parameter.value);
      // Values written before there was a machine override the defaults; names that the machine
      // doesn't know are lost.
      for (const auto& [name, value] : std::exchange(state.free, {}))
        if (auto found = plan.places.find(name); found != plan.places.end())
          state.values[static_cast<size_t>(found->second)] = value;
      state.Resolve(controller);
      for (size_t i = 0; i < plan.layers.size(); ++i) {
        state.layers.emplace_back().weight = plan.layers[i].weight;
        // The first state of a layer is its start.
        if (!plan.layers[i].states.empty()) state.Enter(i, 0, 0);
      }
    }
  }
  state.Resolve(controller);
  return state;
}

void Animator::SetController(const Ref<AnimationController>& value) { controller = value; }

// Doesn't wake a resting animator: transitions are tested in each Advance anyway, and entering a
// state wakes it.
void Animator::Write(const std::string& name, float value) {
  AnimatorState& state = Open();
  if (!state.machine) {
    state.free.Set(name, value);
    return;
  }
  if (std::optional<ParameterKind> kind = FindParameter(name))
    state.values[static_cast<size_t>(state.Plan().places.at(name))] = value;
  else if (state.Plan().reported.insert(name).second)
    LogWarning("The animation machine \"" + state.machine->Name() + "\" has no parameter \"" + name + "\"");
}
float Animator::Read(const std::string& name) const {
  AnimatorState& state = Open();
  if (!state.machine) return state.free.Get(name);
  auto found = state.Plan().places.find(name);
  if (found != state.Plan().places.end()) return state.values[static_cast<size_t>(found->second)];
  if (state.Plan().reported.insert(name).second)
    LogWarning("The animation machine \"" + state.machine->Name() + "\" has no parameter \"" + name + "\"");
  return 0;
}
std::optional<ParameterKind> Animator::FindParameter(const std::string& name) const {
  AnimatorState& state = Open();
  // Without a machine the kind isn't known, so any stored value passes for a Bool.
  if (!state.machine) return state.free.Contains(name) ? std::optional(ParameterKind::Bool) : std::nullopt;
  auto found = state.Plan().places.find(name);
  if (found == state.Plan().places.end()) return std::nullopt;
  return state.Plan().parameters[static_cast<size_t>(found->second)].kind;
}

float Animator::GetLayerWeight(int layer) const {
  const AnimatorState& state = Open();
  return layer >= 0 && static_cast<size_t>(layer) < state.layers.size()
             ? state.layers[static_cast<size_t>(layer)].weight
             : 0;
}
// Ignores layers that don't exist. An equal weight returns early too, which leaves a resting
// animator at rest. The weight lasts until Open rebuilds the layers from the plan.
void Animator::SetLayerWeight(int layer, float weight) {
  AnimatorState& state = Open();
  if (layer < 0 || static_cast<size_t>(layer) >= state.layers.size() ||
      state.layers[static_cast<size_t>(layer)].weight == weight)
    return;
  state.layers[static_cast<size_t>(layer)].weight = weight;
  state.isAtRest = false;
}

// Enters without a fade and restarts a state that is already playing. Its behaviours are told when
// the notices next run, not within this call.
void Animator::Play(const std::string& name, int layer) {
  AnimatorState& state = Open();
  if (!state.machine) return;
  for (size_t i = 0; i < state.layers.size(); ++i) {
    if (layer >= 0 && static_cast<size_t>(layer) != i) continue;
    const int found = state.Plan().layers[i].Find(name);
    if (found >= 0) return state.Enter(i, found, 0);
  }
  // The prefix keeps a state apart from a parameter of the same name in the shared set of reported
  // names.
  if (state.Plan().reported.insert("state " + name).second)
    LogWarning("The animation machine \"" + state.machine->Name() + "\" has no state \"" + name + "\"");
}

// Does a frame's work for this animator alone and runs its notices before returning. The seconds
// are taken as given, without the animator's speed.
void Animator::AdvanceBy(float seconds) {
  if (!IsActiveAndEnabled()) return;
  AnimatorState& state = Open();
  state.Advance(seconds);
  state.Show(GetObject());
  AnimatorState::RunNotices(this, state);
}

std::string Animator::StateName(int layer) const {
  const AnimatorState& state = Open();
  if (layer < 0 || static_cast<size_t>(layer) >= state.layers.size() ||
      state.layers[static_cast<size_t>(layer)].state < 0)
    return {};
  return state.StateOf(static_cast<size_t>(layer)).name;
}
Ref<AnimationClip> Animator::CurrentClip(int layer) const {
  const AnimatorState& state = Open();
  // A single clip hides what layer 0 plays until it is over; other layers are reported as usual.
  if (layer == 0 && state.single.clip && !state.single.isOver) return state.single.clip;
  if (layer < 0 || static_cast<size_t>(layer) >= state.layers.size() ||
      state.layers[static_cast<size_t>(layer)].state < 0)
    return {};
  return const_cast<AnimationClip*>(state.ClipAt(state.Shares(state.StateOf(static_cast<size_t>(layer)))[0]));
}
std::string Animator::ClipName(int layer) const {
  const Ref<AnimationClip> playing = CurrentClip(layer);
  return playing ? playing->Name() : std::string();
}

void Animator::PlayClip(const Ref<AnimationClip>& single, Callback<void()> onEnd) {
  // Starts from phase 0 and discards the clip before it, whose end callback isn't called.
  // Properties that the new clip doesn't key are given back in the next Show.
  _state->single = {single};
  _state->single.onEnd = std::move(onEnd);
  _state->isAtRest = false;
}
void Animator::LoopClip(const Ref<AnimationClip>& single) {
  PlayClip(single);
  // Set afterwards, because PlayClip replaces the whole entry.
  _state->single.loops = true;
}
void Animator::StopClip() {
  _state->single = {};
  _state->isAtRest = false;
}

}  // namespace engine
