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

/// One visible thing about a part of a view: how it is read, and how it is shown.
template <class Read, class Show>
struct Aspect {
  Read read;
  Show show;
};

namespace aspect {
inline constexpr Aspect Position{&SceneObject::Position, &SceneObject::SetPosition};
inline constexpr Aspect LocalPosition{&SceneObject::LocalPosition, &SceneObject::SetLocalPosition};
inline constexpr Aspect Angles{&SceneObject::EulerAngles, &SceneObject::SetEulerAngles};
inline constexpr Aspect LocalAngles{&SceneObject::LocalEulerAngles, &SceneObject::SetLocalEulerAngles};
inline constexpr Aspect Scale{&SceneObject::LocalScale, &SceneObject::SetLocalScale};
/// For copies that stand at the root of their scene, whatever the host's object hangs under.
inline constexpr Aspect WorldScale{&SceneObject::WorldScale, &SceneObject::SetLocalScale};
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
  template <class Value, class Part, class Read, class Show>
  void Mirror(Value& shared, const Part& part, const Aspect<Read, Show>& how) {
    if (!part) return;
    const auto& known = ValueOf(shared);
    const std::remove_cvref_t<decltype(known)> shown = std::invoke(how.read, *part);
    if (shown == known) return;
    if (HasStateAuthority())
      shared = shown;
    else
      std::invoke(how.show, *part, known);
  }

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
  void Step(SceneObject& view);

  Replicated<bool> isInit;
  Ref<SceneObject> ObjToListen;
  bool _hasComponents = false;
  bool _isTickFrame = false, _hasLeft = false;  // on the host
};

}  // namespace gearlock
