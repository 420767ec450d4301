#pragma once
#include <limits>

#include "game/core/Core.h"

namespace gearlock {

/// What the sets of components have in common. A destroyed member stays listed until it leaves at the frame's end, so
/// every query passes over the dead. Of equally good members the earlier one wins.
namespace members {

/// False when it was there already.
template <class T>
bool AddOnce(List<Ref<T>>& items, const Ref<T>& item) {
  if (!item || items.Contains(item)) return false;
  items.Add(item);
  return true;
}

template <class T, class Predicate>
List<Ref<T>> Where(const List<Ref<T>>& items, Predicate predicate) {
  List<Ref<T>> found;
  for (const Ref<T>& item : items)
    if (item && predicate(*item)) found.Add(item);
  return found;
}

template <class T>
List<Ref<T>> Living(const List<Ref<T>>& items) {
  return Where(items, [](const T&) { return true; });
}

template <class T>
Ref<T> Named(const List<Ref<T>>& items, std::string_view name) {
  for (const Ref<T>& item : items)
    if (item && item->Name() == name) return item;
  return {};
}

template <class T>
Ref<T> Nearest(const List<Ref<T>>& items, const Vector3& from) {
  Ref<T> nearest;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<T>& item : items) {
    if (!item) continue;
    if (float distance = Distance(item->Position(), from); distance < least) {
      least = distance;
      nearest = item;
    }
  }
  return nearest;
}

/// Infinite when there is nobody.
template <class T>
float NearestDistance(const List<Ref<T>>& items, const Vector3& from) {
  Ref<T> nearest = Nearest(items, from);
  return nearest ? Distance(nearest->Position(), from) : std::numeric_limits<float>::infinity();
}

/// None when all stand exactly at `from`.
template <class T>
Ref<T> Furthest(const List<Ref<T>>& items, const Vector3& from) {
  Ref<T> furthest;
  float most = 0;
  for (const Ref<T>& item : items) {
    if (!item) continue;
    if (float distance = Distance(item->Position(), from); distance > most) {
      most = distance;
      furthest = item;
    }
  }
  return furthest;
}

template <class T>
List<Ref<T>> PickSeveral(const List<Ref<T>>& items, int count) {
  List<Ref<T>> left = Living(items), picked;
  while (picked.Count() < count && !left.IsEmpty()) {
    int index = Random::Current().Range(0, left.Count());
    picked.Add(left[index]);
    left.RemoveAt(index);
  }
  return picked;
}

template <class T>
Ref<T> PickOne(const List<Ref<T>>& items) {
  List<Ref<T>> picked = PickSeveral(items, 1);
  return picked.IsEmpty() ? Ref<T>() : picked.First();
}

}  // namespace members

}  // namespace gearlock
