#pragma once
#include <algorithm>
#include <initializer_list>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/CheckedIterator.h"

namespace engine {

[[noreturn]] void ThrowOutOfRange(int index, int count);

/// A list that checks its index: reading past the end raises an error instead of reading noise.
/// So does a range-for over a list that changes its size meanwhile: walk such a one by index or over a copy.
template <class T>
class List {
  // A vector of plain bools would hand out bits instead of references.
  struct Flag {
    bool value = false;
    Flag(bool value = false) : value(value) {}
    operator bool&() { return value; }
    operator const bool&() const { return value; }
  };
  using Stored = std::conditional_t<std::is_same_v<T, bool>, Flag, T>;

 public:
  using Item = T;

  List() = default;
  List(std::initializer_list<T> items) : _items(items.begin(), items.end()) {}
  explicit List(int count, const T& value = T()) : _items(static_cast<size_t>(count < 0 ? 0 : count), value) {}
  template <class Iterator>
  requires(!std::is_integral_v<Iterator>) List(Iterator first, Iterator last) : _items(first, last) {}

  int Count() const { return static_cast<int>(_items.size()); }
  bool IsEmpty() const { return _items.empty(); }

  T& operator[](int index) { return _items[Check(index)]; }
  const T& operator[](int index) const { return _items[Check(index)]; }
  T& First() { return (*this)[0]; }
  const T& First() const { return (*this)[0]; }
  T& Last() { return (*this)[Count() - 1]; }
  const T& Last() const { return (*this)[Count() - 1]; }

  T& Add(T item) {
    constexpr size_t kSmall = 32;                                               // bytes
    if (sizeof(Stored) <= kSmall && _items.capacity() == 0) _items.reserve(4);  // most lists are short: they grow once
    _items.push_back(std::move(item));
    return _items.back();
  }
  template <class Range>
  void AddRange(const Range& range) {
    std::vector<Stored> more(range.begin(), range.end());  // the range may be this list
    _items.insert(_items.end(), more.begin(), more.end());
  }
  void Insert(int index, T item) {
    if (index < 0 || index > Count()) ThrowOutOfRange(index, Count());
    _items.insert(_items.begin() + index, std::move(item));
  }
  void RemoveAt(int index) { _items.erase(_items.begin() + Check(index)); }
  /// Takes out the first equal item; false when there is none.
  template <class U>
  bool Remove(const U& item) {
    int index = IndexOf(item);
    if (index < 0) return false;
    RemoveAt(index);
    return true;
  }
  template <class Predicate>
  int RemoveWhere(Predicate predicate) {
    return static_cast<int>(std::erase_if(_items, predicate));
  }
  void Clear() { _items.clear(); }
  void Resize(int count) { _items.resize(static_cast<size_t>(count < 0 ? 0 : count)); }

  template <class U>
  int IndexOf(const U& item) const {
    for (int i = 0; i < Count(); ++i)
      if (static_cast<const T&>(_items[i]) == item) return i;
    return -1;
  }
  template <class U>
  bool Contains(const U& item) const {
    return IndexOf(item) >= 0;
  }
  template <class Predicate>
  int FindIndex(Predicate predicate) const {
    for (int i = 0; i < Count(); ++i)
      if (predicate(static_cast<const T&>(_items[i]))) return i;
    return -1;
  }
  template <class Predicate>
  bool Any(Predicate predicate) const {
    return FindIndex(predicate) >= 0;
  }

  /// Keeps the order of equal items.
  template <class Less>
  void Sort(Less less) {
    std::stable_sort(_items.begin(), _items.end(), less);
  }
  void Sort() { std::stable_sort(_items.begin(), _items.end()); }
  void Reverse() { std::reverse(_items.begin(), _items.end()); }

  auto begin() { return CheckedIterator<Stored>(_items, _items.data()); }
  auto end() { return CheckedIterator<Stored>(_items, _items.data() + _items.size()); }
  auto begin() const { return CheckedIterator<const Stored>(_items, _items.data()); }
  auto end() const { return CheckedIterator<const Stored>(_items, _items.data() + _items.size()); }

  bool operator==(const List& other) const {
    if (Count() != other.Count()) return false;
    for (int i = 0; i < Count(); ++i)
      if (!((*this)[i] == other[i])) return false;
    return true;
  }

 private:
  size_t Check(int index) const {
    if (index < 0 || index >= Count()) [[unlikely]]
      ThrowOutOfRange(index, Count());
    return static_cast<size_t>(index);
  }

  std::vector<Stored> _items;
};

}  // namespace engine
