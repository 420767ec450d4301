#pragma once
#include <functional>

#include "engine/net/NetworkBehaviour.h"
#include "engine/render/Colored.h"
#include "game/core/Core.h"

namespace engine {
class Sprite;
}

namespace gearlock {

class AtlasPicker;

// How a client's picture gets to a new value. The host's arrive in uneven steps, which a way evens out.
struct AtOnce {};
struct Straight {
  static Vector3 Between(const Vector3& from, const Vector3& to, float share) { return Lerp(from, to, share); }
};
struct Turning {
  static Vector3 Between(const Vector3& from, const Vector3& to, float share) {
    return {LerpAngle(from.x, to.x, share), LerpAngle(from.y, to.y, share), LerpAngle(from.z, to.z, share)};
  }
};

/// One visible thing about a part of a view: how it is read, and how it is shown.
template <class Read, class Show, class Way = AtOnce>
struct Aspect {
  Read read;
  Show show;
  Way way{};
};

namespace aspect {
inline constexpr Aspect Position{&SceneObject::Position, &SceneObject::SetPosition, Straight{}};
inline constexpr Aspect LocalPosition{&SceneObject::LocalPosition, &SceneObject::SetLocalPosition, Straight{}};
inline constexpr Aspect Angles{&SceneObject::EulerAngles, &SceneObject::SetEulerAngles, Turning{}};
inline constexpr Aspect LocalAngles{&SceneObject::LocalEulerAngles, &SceneObject::SetLocalEulerAngles, Turning{}};
inline constexpr Aspect Scale{&SceneObject::LocalScale, &SceneObject::SetLocalScale, Straight{}};
/// For copies that stand at the root of their scene, whatever the host's object hangs under.
inline constexpr Aspect WorldScale{&SceneObject::WorldScale, &SceneObject::SetLocalScale, Straight{}};
inline constexpr Aspect Active{&SceneObject::IsActiveSelf, &SceneObject::SetActive};
inline constexpr Aspect Tint{&IColored::GetColor, &IColored::SetColor};
}  // namespace aspect

/// Shows the clients an object that only the host has. Both sides run the same code on a "view": on the host that is
/// the listened object, on a client the mirror's own, which is built alike. A mirror pairs each replicated value with
/// an aspect of the view, once; the host reads the view and clients show the value, each only when the two differ.
///
///   void Sync(SceneObject& view) override { Mirror(HostPosition, &view, aspect::Position); }
class ViewMirror : public NetworkBehaviour {
  ENGINE_CLASS(ViewMirror, NetworkBehaviour)

 public:
  /// Host only. The mirror shows nothing there, and ends with the listened object.
  void InitForHost(Ref<SceneObject> listened);
  bool ListensTo(const Ref<SceneObject>& object) const { return ObjToListen && ObjToListen == object; }

  /// As an atlas knows it.
  static std::string NameOf(const Ref<Sprite>& sprite);
  static void ShowSprite(const Ref<AtlasPicker>& picker, const std::string& name);

 protected:
  /// Finds the view's parts, before the first Sync.
  virtual void CacheComponents(SceneObject& view) {}
  virtual void Sync(SceneObject& view) = 0;
  /// Whether the listened object is over although it still exists.
  virtual bool HasEnded(const SceneObject& listened) const { return false; }

  /// `shared` is a replicated member, or a field of the record in MirrorRecord. A part that the view lacks is skipped.
  template <class Value, class Part, class Read, class Show, class Way>
  void Mirror(Value& shared, const Part& part, const Aspect<Read, Show, Way>& how) {
    if (!part) return;
    const auto& known = ValueOf(shared);
    const std::remove_cvref_t<decltype(known)> shown = std::invoke(how.read, *part);
    if constexpr (!std::is_same_v<Way, AtOnce>)
      if (!HasStateAuthority())
        if (const float share = StepTowards(&*part, &how, known); share < 1)
          return std::invoke(how.show, *part, Way::Between(shown, known, share));
    if (shown == known) return;
    if (HasStateAuthority())
      shared = shown;
    else
      std::invoke(how.show, *part, known);
  }
  /// What is shown next is somewhere else and doesn't come from here.
  void ForgetWays() { _ways.clear(); }

  /// Sprites travel by name; a client looks a new name up through its picker. No name is no sprite.
  template <class Value>
  void MirrorSprite(Value& shared, const Ref<Sprite>& shown, const Ref<AtlasPicker>& picker) {
    const std::string& known = ValueOf(shared).Text();
    if (!HasStateAuthority()) return ShowSprite(picker, known);
    if (const std::string name = NameOf(shown); name != known) shared = name;
  }

  /// For values that are written as one record.
  template <class Record, class Fields>
  void MirrorRecord(Replicated<Record>& shared, Fields mirrorFields) {
    Record record = *shared;
    mirrorFields(record);
    if (record != *shared) shared = record;
  }

  static Ref<SceneObject> ObjectOf(const Ref<Component>& part) { return part ? &part->GetObject() : nullptr; }

  void OnSpawned() override;
  /// Late, so that what tweens, routines and animation did in this frame leaves with it.
  void OnLateUpdate() override;

 private:
  template <class T>
  static const T& ValueOf(const Replicated<T>& member) {
    return *member;
  }
  template <class T>
  static const T& ValueOf(const T& field) {
    return field;
  }
  void OnNetworkTick() final { _isTickFrame = true; }
  /// The share of the rest of the way that this frame takes.
  float StepTowards(const void* part, const void* aspect, const Vector3& goal);
  void Step(SceneObject& view);

  Replicated<bool> isInit;
  Ref<SceneObject> ObjToListen;
  struct UnderWay {
    const void *part, *aspect;
    Vector3 goal;
    float secondsLeft = 0;
  };
  std::vector<UnderWay> _ways;  // only on a client
  bool _hasComponents = false;
  bool _isTickFrame = false, _hasLeft = false;  // on the host
};

}  // namespace gearlock
