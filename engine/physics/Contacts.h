// Who touches whom, from step to step. Shared by the 3D and the 2D simulation.
#pragma once
#include <algorithm>
#include <tuple>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

/// What a simulation knows of one collider, whichever kind.
template <class ColliderKind>
struct ContactSide {
  ColliderKind* collider;  // null when it is gone
  SceneObject* place;
  int age;       // colliders that came first go first
  int life = 0;  // grows whenever it is switched on
  bool isOn = false;

  bool IsThere() const { return collider && !collider->IsBeingDestroyed(); }
  bool Counts() const { return isOn && IsThere(); }
};

enum class Notice { Entered, Inside, Left };

template <class Side>
struct Touch {
  Side *a, *b;  // a is the older one
  int lifeA, lifeB;
  bool isTrigger;
  int detail;  // the simulation's own

  Touch(Side& one, Side& other, bool isTrigger, int detail = 0)
      : a(one.age < other.age ? &one : &other),
        b(one.age < other.age ? &other : &one),
        lifeA(a->life),
        lifeB(b->life),
        isTrigger(isTrigger),
        detail(detail) {}

  bool operator<(const Touch& o) const {
    return std::tie(a->age, b->age, isTrigger) < std::tie(o.a->age, o.b->age, o.isTrigger);
  }
  /// Neither has been switched off since.
  bool Holds() const { return a->life == lifeA && b->life == lifeB && a->Counts() && b->Counts(); }
  bool AreBothThere() const { return a->IsThere() && b->IsThere(); }
};

template <class Side>
class ContactBook {
 public:
  struct Entry {
    Touch<Side> touch;
    Notice notice;
  };

  /// Takes this step's touches and says what has changed since the last one. A side that was switched off leaves
  /// without a word, and enters anew when it is back.
  std::vector<Entry> Follow(std::vector<Touch<Side>> touches) {
    std::sort(touches.begin(), touches.end());
    touches.erase(std::unique(touches.begin(), touches.end(), [](auto& x, auto& y) { return !(x < y); }),
                  touches.end());
    std::vector<Entry> news;
    size_t old = 0;
    auto leaveBefore = [&](const Touch<Side>* next) {
      for (; old < _last.size() && (!next || _last[old] < *next); ++old)
        if (_last[old].Holds()) news.push_back({_last[old], Notice::Left});
    };
    for (const Touch<Side>& touch : touches) {
      leaveBefore(&touch);
      bool isKnown = old < _last.size() && !(touch < _last[old]);
      if (isKnown) {
        isKnown = _last[old].lifeA == touch.lifeA && _last[old].lifeB == touch.lifeB;
        ++old;
      }
      if (!isKnown)
        news.push_back({touch, Notice::Entered});
      else if (touch.isTrigger)
        news.push_back({touch, Notice::Inside});
    }
    leaveBefore(nullptr);
    _last = std::move(touches);
    return news;
  }

 private:
  std::vector<Touch<Side>> _last;
};

/// Calls `tell` for the enabled components on the collider's own object and on its body's. Who was told before may have
/// switched a collider off: they have met all the same.
template <class Side, class Tell>
void TellSide(const Touch<Side>& touch, SceneObject* place, SceneObject* body, Notice notice, Tell&& tell) {
  for (SceneObject* object : {place, body == place ? nullptr : body}) {
    for (size_t i = 0; object && i < object->Components().size(); ++i) {
      Component& component = *object->Components()[i];
      if (notice == Notice::Inside && !(component.GetClass().Hooks() & kHookInside)) continue;
      if (!component.IsActiveAndEnabled() || !touch.AreBothThere()) continue;
      ComponentHooks::EnsureStarted(component);
      if (component.IsActiveAndEnabled() && !component.IsBeingDestroyed() && touch.AreBothThere())
        ComponentHooks::Guard(component, "a contact", [&] { tell(component); });
    }
  }
}
template <class OtherCollider>
void TellTrigger(Component& component, OtherCollider& other, Notice notice) {
  if (notice == Notice::Entered)
    ComponentHooks::TriggerEntered(component, other);
  else if (notice == Notice::Inside)
    ComponentHooks::TriggerInside(component, other);
  else
    ComponentHooks::TriggerLeft(component, other);
}

}  // namespace engine
