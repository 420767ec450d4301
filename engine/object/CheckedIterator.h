/*
 * Walks a vector's items by plain pointer and notices when the vector changes under the walk. The
 * constructor notes where the items lie and how many there are; all stepping runs through +=,
 * which compares both before it moves. Reading an item and comparing positions skip that test.
 */
#pragma once
#include <compare>
#include <cstddef>
#include <iterator>
#include <type_traits>
#include <vector>

namespace engine {

[[noreturn]] void ThrowChangedWhileWalked();

/// Walks the items of a list or map. A step raises an error when items have come or gone since the walk began.
template <class T>
class CheckedIterator {
 public:
  using iterator_concept = std::contiguous_iterator_tag;
  using iterator_category = std::random_access_iterator_tag;
  using value_type = std::remove_const_t<T>;
  using element_type = T;
  using difference_type = std::ptrdiff_t;
  using pointer = T*;
  using reference = T&;

  // Has no list yet: assign a real iterator before stepping.
  CheckedIterator() = default;
  CheckedIterator(const std::vector<value_type>& items, T* at)
      : _items(&items), _first(items.data()), _count(items.size()), _at(at) {}

  T& operator*() const { return *_at; }
  T* operator->() const { return _at; }
  T& operator[](difference_type offset) const { return _at[offset]; }

  CheckedIterator& operator+=(difference_type steps) {
    // A vector of 3 items that grows to 4 fails here by its count, even if its storage stayed in
    // place. The pointer moves only afterwards.
    if (_items->data() != _first || _items->size() != _count) [[unlikely]]
      ThrowChangedWhileWalked();
    _at += steps;
    return *this;
  }
  CheckedIterator& operator-=(difference_type steps) { return *this += -steps; }
  CheckedIterator& operator++() { return *this += 1; }
  CheckedIterator& operator--() { return *this -= 1; }
  // Steps on, then derives the old place from the new one: from item 2 it moves to 3 and returns
  // 2.
  CheckedIterator operator++(int) { return ++*this - 1; }
  CheckedIterator operator--(int) { return --*this + 1; }
  friend CheckedIterator operator+(CheckedIterator from, difference_type steps) { return from += steps; }
  friend CheckedIterator operator+(difference_type steps, CheckedIterator from) { return from += steps; }
  friend CheckedIterator operator-(CheckedIterator from, difference_type steps) { return from -= steps; }
  // Meaningful only between iterators of the same list.
  difference_type operator-(const CheckedIterator& other) const { return _at - other._at; }

  bool operator==(const CheckedIterator& other) const { return _at == other._at; }
  std::strong_ordering operator<=>(const CheckedIterator& other) const { return _at <=> other._at; }

 private:
  const std::vector<value_type>* _items = nullptr;
  const value_type* _first = nullptr;
  size_t _count = 0;
  T* _at = nullptr;
};

}  // namespace engine
