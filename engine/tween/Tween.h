#pragma once
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Callback.h"
#include "engine/render/Colored.h"
#include "engine/scene/Component.h"
#include "engine/tween/Ease.h"

namespace engine {

class Rectangle;

/// What follows the end of a loop: the same way again, the way back, or the same way on from where the last one ended.
ENGINE_ENUM(Loop, Restart, BackAndForth, Incremental);

/// To the same angles by the shortest way, or through all the degrees that are asked for, beyond 360 too.
ENGINE_ENUM(Turn, Shortest, Full);

/// A number, vector or colour on its way.
struct TweenValue {
  double parts[4] = {};

  TweenValue() = default;
  template <class T>
    requires std::is_arithmetic_v<T>
  TweenValue(T value) : parts{static_cast<double>(value)} {}
  TweenValue(const Vector2& v) : parts{v.x, v.y} {}
  TweenValue(const Vector3& v) : parts{v.x, v.y, v.z} {}
  TweenValue(const Vector4& v) : parts{v.x, v.y, v.z, v.w} {}
  TweenValue(const Color& c) : parts{c.r, c.g, c.b, c.a} {}

  /// Whole numbers are rounded.
  template <class T>
  T As() const {
    if constexpr (std::is_integral_v<T>)
      return static_cast<T>(std::nearbyint(parts[0]));
    else if constexpr (std::is_arithmetic_v<T>)
      return static_cast<T>(parts[0]);
    else if constexpr (std::is_same_v<T, Vector2>)
      return {Part(0), Part(1)};
    else if constexpr (std::is_same_v<T, Vector3>)
      return {Part(0), Part(1), Part(2)};
    else
      return {Part(0), Part(1), Part(2), Part(3)};
  }
  float Part(int index) const { return static_cast<float>(parts[index]); }
};

/// The object whose transform is meant, named by itself or by any of its components.
class TransformOf {
 public:
  TransformOf(const Ref<SceneObject>& object) : _object(object) {}
  TransformOf(SceneObject* object) : _object(object) {}
  TransformOf(const Component* component) : _object(&component->GetObject()) {}
  template <class T>
    requires std::is_base_of_v<Component, T>
  TransformOf(const Ref<T>& component) : _object(&component->GetObject()) {}
  operator const Ref<SceneObject>&() const { return _object; }

 private:
  Ref<SceneObject> _object;
};

/// Whoever tweens belong to: any object, component, asset or record, named by its class or an interface.
/// A rectangle on a screen stands for its object.
class TweenTarget {
 public:
  TweenTarget(std::nullptr_t) {}
  template <class T>
  TweenTarget(T* target) : TweenTarget(Ref<T>(target)) {}
  template <class T>
  TweenTarget(const Ref<T>& target) {
    if constexpr (std::is_same_v<T, Rectangle>)
      _target = target ? &target->GetObject() : nullptr;
    else if constexpr (std::is_convertible_v<T*, Tracked*>)
      _target = target;
    else
      _target = target.template As<Tracked>();
  }
  operator const Ref<Tracked>&() const { return _target; }

 private:
  Ref<Tracked> _target;
};

struct TweenState;

/// A change over time. It plays from the frame in which it is made, also on inactive objects, and ends quietly when its
/// target is destroyed. Copies name the same tween, a default one names none; every operation is safe on both.
///
///   _move = Tween::Position(door, open, 0.5f).SetEase(Ease::OutBack).SetDelay(0.2f).OnEnd({this, &Door::Opened});
///   Tween::To(this, &Purse::_shown, money, 1).OnStep({this, &Purse::Redraw});
///   co_await _move;
class Tween {
 public:
  static constexpr int Endless = -1;

  Tween() = default;

  // Any value. Getters and setters are functions, or members of the target. Without a target a tween outlives scenes.

  template <class Getter, class Setter, class End>
    requires std::is_invocable_v<Getter&>
  static Tween To(Getter getter, Setter setter, const End& end, float seconds) {
    using T = std::remove_cvref_t<std::invoke_result_t<Getter&>>;
    return Start(
        nullptr, [getter]() mutable { return TweenValue(getter()); },
        [setter](const TweenValue& value) mutable { setter(value.As<T>()); }, TweenValue(static_cast<T>(end)), seconds);
  }
  template <class Target, class Getter, class Setter, class End>
  static Tween To(const Target& target, Getter getter, Setter setter, const End& end, float seconds) {
    Ref owner(target);
    if constexpr (std::is_member_pointer_v<Getter>) {
      return To(owner, [owner, getter] { return std::invoke(getter, *owner); }, setter, end, seconds);
    } else {
      using T = std::remove_cvref_t<std::invoke_result_t<Getter&>>;
      std::function<void(const TweenValue&)> set;
      if constexpr (std::is_member_pointer_v<Setter>)
        set = [owner, setter](const TweenValue& value) { std::invoke(setter, *owner, value.As<T>()); };
      else
        set = [setter](const TweenValue& value) mutable { setter(value.As<T>()); };
      return Start(
          owner, [getter]() mutable { return TweenValue(getter()); }, std::move(set), TweenValue(static_cast<T>(end)),
          seconds);
    }
  }
  template <class Target, class T, class Holder, class End>
    requires std::is_member_object_pointer_v<T Holder::*>
  static Tween To(const Target& target, T Holder::* field, const End& end, float seconds) {
    Ref owner(target);
    return Start(
        owner, [owner, field] { return TweenValue((*owner).*field); },
        [owner, field](const TweenValue& value) { (*owner).*field = value.As<T>(); }, TweenValue(static_cast<T>(end)),
        seconds);
  }

  // Transforms.
  static Tween Position(const TransformOf& object, const Vector3& end, float seconds);
  static Tween PositionX(const TransformOf& object, float end, float seconds);
  static Tween PositionY(const TransformOf& object, float end, float seconds);
  static Tween PositionZ(const TransformOf& object, float end, float seconds);
  static Tween LocalPosition(const TransformOf& object, const Vector3& end, float seconds);
  static Tween LocalPositionX(const TransformOf& object, float end, float seconds);
  static Tween LocalPositionY(const TransformOf& object, float end, float seconds);
  static Tween LocalPositionZ(const TransformOf& object, float end, float seconds);
  static Tween Rotation(const TransformOf& object, const Vector3& degrees, float seconds, Turn way = Turn::Shortest);
  static Tween LocalRotation(const TransformOf& object, const Vector3& degrees, float seconds,
                             Turn way = Turn::Shortest);
  static Tween Scale(const TransformOf& object, const Vector3& end, float seconds);
  static Tween Scale(const TransformOf& object, float end, float seconds) {
    return Scale(object, {end, end, end}, seconds);
  }
  static Tween ScaleX(const TransformOf& object, float end, float seconds);
  static Tween ScaleY(const TransformOf& object, float end, float seconds);
  static Tween ScaleZ(const TransformOf& object, float end, float seconds);

  // Rectangles on screens.
  template <class Named>
  static Tween AnchoredPosition(const Named& rectangle, const Vector2& end, float seconds) {
    using R = typename decltype(Ref(rectangle))::Target;
    return To(rectangle, &R::AnchoredPosition, &R::SetAnchoredPosition, end, seconds);
  }
  template <class Named>
  static Tween AnchoredPositionX(const Named& rectangle, float end, float seconds) {
    Ref owner(rectangle);
    return To(
        owner, [=] { return owner->AnchoredPosition().x; },
        [=](float x) { owner->SetAnchoredPosition({x, owner->AnchoredPosition().y}); }, end, seconds);
  }
  template <class Named>
  static Tween AnchoredPositionY(const Named& rectangle, float end, float seconds) {
    Ref owner(rectangle);
    return To(
        owner, [=] { return owner->AnchoredPosition().y; },
        [=](float y) { owner->SetAnchoredPosition({owner->AnchoredPosition().x, y}); }, end, seconds);
  }
  template <class Named>
  static Tween SizeDelta(const Named& rectangle, const Vector2& end, float seconds) {
    using R = typename decltype(Ref(rectangle))::Target;
    return To(rectangle, &R::SizeDelta, &R::SetSizeDelta, end, seconds);
  }

  // Whatever shows a colour, and components with such members.
  static Tween Color(const Ref<IColored>& shown, const engine::Color& end, float seconds);
  static Tween Alpha(const Ref<IColored>& shown, float end, float seconds);
  template <class Image>
  static Tween Fill(const Ref<Image>& image, float end, float seconds) {
    return To(image, &Image::FillAmount, &Image::SetFillAmount, end, seconds);
  }
  template <class Camera>
  static Tween OrthographicSize(const Ref<Camera>& camera, float end, float seconds) {
    return To(camera, &Camera::GetOrthographicSize, &Camera::SetOrthographicSize, end, seconds);
  }
  template <class Material>
  static Tween MaterialColor(const Ref<Material>& material, const std::string& name, const engine::Color& end,
                             float seconds) {
    return To(
        material, [=] { return material->GetColor(name); },
        [=](const engine::Color& color) { material->SetColor(name, color); }, end, seconds);
  }
  template <class Material>
  static Tween MaterialFloat(const Ref<Material>& material, const std::string& name, float end, float seconds) {
    return To(
        material, [=] { return material->GetFloat(name); }, [=](float value) { material->SetFloat(name, value); }, end,
        seconds);
  }

  // Shakes end where they began. `randomness` is in degrees, snapping keeps to whole numbers.
  static Tween ShakePosition(const TransformOf& object, float seconds, const Vector3& strength, int oscillations = 10,
                             float randomness = 90, bool snaps = false, bool fadesOut = true);
  template <class Named>
  static Tween ShakeAnchoredPosition(const Named& rectangle, float seconds, const Vector2& strength,
                                     int oscillations = 10, float randomness = 90, bool snaps = false,
                                     bool fadesOut = true) {
    return AnchoredPosition(rectangle, {}, seconds)
        .Shake({strength.x, strength.y, 0}, oscillations, randomness, snaps, fadesOut);
  }
  static Tween ShakeRotation(const TransformOf& object, float seconds, const Vector3& degrees, int oscillations = 10,
                             float randomness = 90, bool fadesOut = true);
  static Tween ShakeScale(const TransformOf& object, float seconds, const Vector3& strength, int oscillations = 10,
                          float randomness = 90, bool fadesOut = true);
  /// Jumps by `strength` and swings back; with an elasticity of 0 never to the other side.
  static Tween PunchScale(const TransformOf& object, const Vector3& strength, float seconds, int oscillations = 10,
                          float elasticity = 1);

  // Options, to be set before the tween starts. The default ease is OutQuad.
  Tween& SetEase(Ease ease);
  Tween& SetDelay(float seconds);
  /// Takes this as the start instead of the present value, and shows it at once.
  Tween& SetFrom(const TweenValue& start);
  /// Goes on while the game is paused.
  Tween& SetUnscaled(bool unscaled = true);
  /// There and back are two loops.
  Tween& SetLoops(int loops, Loop way = Loop::Restart);
  /// By whom it can be stopped and with whom it ends, for tweens made without a target and for sequences.
  Tween& SetTarget(const TweenTarget& target);

  /// After the delay, before the start value is read: the callback may still set it.
  Tween& OnStart(Callback<void()> call);
  Tween& OnStep(Callback<void()> call);
  /// Not when it is killed or its target is gone.
  Tween& OnEnd(Callback<void()> call);

  /// From its making to its end, also while it waits or is paused.
  bool IsActive() const;
  /// The opposite: lets routines wait for it, however it ends.
  bool IsDone() const { return !IsActive(); }
  bool IsPlaying() const;
  /// Seconds of all loops without the delay; infinite for an endless one.
  float Duration() const;

  void Pause() const;
  void Play() const;
  /// Puts the start value back and plays again, delay included; works after the end too.
  void Restart() const;
  /// Sets the end value and runs the end callbacks within the call. An endless tween is killed.
  void Complete() const;
  /// Stops where it is; no callback runs.
  void Kill() const;

  // For all tweens of an object, component or other target, and for all of the running game.
  static void CompleteAllOf(const TweenTarget& target);
  static void KillAllOf(const TweenTarget& target);
  static bool IsAnyActiveOf(const TweenTarget& target);
  static void CompleteAll();
  static void KillAll();

  bool operator==(const Tween&) const = default;

 protected:
  friend class TweenSystem;
  explicit Tween(std::shared_ptr<TweenState> state) : _state(std::move(state)) {}
  static Tween Start(const TweenTarget& target, std::function<TweenValue()> get,
                     std::function<void(const TweenValue&)> set, const TweenValue& end, float seconds);
  /// Makes it swing about its start value instead of going to an end.
  Tween& Shake(const Vector3& strength, int oscillations, float randomness, bool snaps, bool fadesOut);
  static const std::shared_ptr<TweenState>& StateOf(const Tween& tween) { return tween._state; }

  std::shared_ptr<TweenState> _state;
};

/// Several tweens on one time line. Their own delays and loops count, their clocks don't. Options of Tween come last,
/// and a field that keeps it is a plain Tween:
///   _pop = Sequence::New().Append(Tween::Scale(card, 1, 0.3f)).Join(Tween::Alpha(image, 1, 0.3f)).SetUnscaled();
class Sequence : public Tween {
 public:
  /// A default one names none.
  Sequence() = default;
  static Sequence New();

  Sequence& Insert(float time, const Tween& tween);
  /// At the end of what is there.
  Sequence& Append(const Tween& tween);
  /// Beside what was appended last.
  Sequence& Join(const Tween& tween);
  Sequence& AppendCall(Callback<void()> call);
  Sequence& AppendDelay(float seconds);
};

}  // namespace engine
