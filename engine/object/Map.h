#pragma once
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/CheckedIterator.h"
#include "engine/object/Ref.h"

namespace engine {

[[noreturn]] void ThrowMissingKey();
[[noreturn]] void ThrowDuplicateKey();

/// How a map tells keys apart. References keep their identity after their target's death.
template <class K>
struct KeyRules {
  static bool Same(const K& a, const K& b) { return a == b; }
  static size_t Hash(const K& key) {
    if constexpr (std::is_integral_v<K> || std::is_enum_v<K>) {
      return Mix(static_cast<uint64_t>(key));
    } else if constexpr (std::is_convertible_v<const K&, std::string_view>) {
      return std::hash<std::string_view>()(key);
    } else {
      static_assert(
          std::has_unique_object_representations_v<K> || requires { key.Identity(); },
          "give this key type its KeyRules");
      if constexpr (requires { key.Identity(); }) {
        return Mix(key.Identity());
      } else {
        uint64_t hash = 0;
        const char* bytes = reinterpret_cast<const char*>(&key);
        for (size_t i = 0; i + 4 <= sizeof(K); i += 4) {
          uint32_t word;
          std::memcpy(&word, bytes + i, 4);
          hash = Mix(hash ^ word);
        }
        return hash;
      }
    }
  }
  static size_t Mix(uint64_t value) {
    value ^= value >> 31;
    value *= 0x9E3779B97F4A7C15ull;
    return static_cast<size_t>(value ^ (value >> 29));
  }
};

template <class T>
struct KeyRules<Ref<T>> {
  static bool Same(const Ref<T>& a, const Ref<T>& b) { return a.IsSameAs(b); }
  static size_t Hash(const Ref<T>& key) { return KeyRules<size_t>::Mix(key.Identity()); }
};

/// A map that is walked in the order in which its keys were added. Reading an absent key raises an error.
template <class K, class V>
class Map {
 public:
  using Key = K;
  using Value = V;
  struct Entry {
    K key;
    V value;
    bool operator==(const Entry&) const = default;
  };

  Map() = default;
  Map(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) Add(entry.key, entry.value);
  }

  int Count() const { return static_cast<int>(_entries.size()); }
  bool IsEmpty() const { return _entries.empty(); }
  bool Contains(const K& key) const { return IndexOf(key) >= 0; }

  V* Find(const K& key) {
    int index = IndexOf(key);
    return index < 0 ? nullptr : &_entries[index].value;
  }
  const V* Find(const K& key) const { return const_cast<Map*>(this)->Find(key); }
  /// The value, or a default one that isn't stored.
  V Get(const K& key, V otherwise = V()) const {
    const V* value = Find(key);
    return value ? *value : otherwise;
  }
  V& operator[](const K& key) {
    V* value = Find(key);
    if (!value) ThrowMissingKey();
    return *value;
  }
  const V& operator[](const K& key) const { return const_cast<Map&>(*this)[key]; }

  /// Raises an error when the key is there already.
  V& Add(const K& key, V value) {
    if (Contains(key)) ThrowDuplicateKey();
    return Append(key, std::move(value));
  }
  V& Set(const K& key, V value) {
    if (V* present = Find(key)) return *present = std::move(value);
    return Append(key, std::move(value));
  }
  V& GetOrAdd(const K& key) {
    if (V* present = Find(key)) return *present;
    return Append(key, V());
  }
  bool Remove(const K& key) {
    int index = IndexOf(key);
    if (index < 0) return false;
    _entries.erase(_entries.begin() + index);
    _table.clear();
    return true;
  }
  template <class Predicate>
  int RemoveWhere(Predicate predicate) {
    _table.clear();
    return static_cast<int>(std::erase_if(_entries, predicate));
  }
  void Clear() {
    _entries.clear();
    _table.clear();
  }

  Entry& EntryAt(int index) { return _entries.at(static_cast<size_t>(index)); }
  const Entry& EntryAt(int index) const { return _entries.at(static_cast<size_t>(index)); }

  auto begin() { return CheckedIterator<Entry>(_entries, _entries.data()); }
  auto end() { return CheckedIterator<Entry>(_entries, _entries.data() + _entries.size()); }
  auto begin() const { return CheckedIterator<const Entry>(_entries, _entries.data()); }
  auto end() const { return CheckedIterator<const Entry>(_entries, _entries.data() + _entries.size()); }

  bool operator==(const Map& other) const { return _entries == other._entries; }

 private:
  static constexpr size_t kSmall = 8;  // up to here a plain walk is quicker than a table

  V& Append(const K& key, V value) {
    _entries.push_back({key, std::move(value)});
    if (!_table.empty()) {
      if (_entries.size() * 2 > _table.size())
        _table.clear();
      else
        Enter(static_cast<int>(_entries.size()) - 1);
    }
    return _entries.back().value;
  }
  int IndexOf(const K& key) const {
    if (_entries.size() <= kSmall) {
      for (size_t i = 0; i < _entries.size(); ++i)
        if (KeyRules<K>::Same(_entries[i].key, key)) return static_cast<int>(i);
      return -1;
    }
    if (_table.empty()) {
      size_t size = 32;
      while (size < _entries.size() * 4) size *= 2;
      _table.assign(size, -1);
      for (size_t i = 0; i < _entries.size(); ++i) Enter(static_cast<int>(i));
    }
    for (size_t at = KeyRules<K>::Hash(key) & (_table.size() - 1);; at = (at + 1) & (_table.size() - 1)) {
      if (_table[at] < 0) return -1;
      if (KeyRules<K>::Same(_entries[_table[at]].key, key)) return _table[at];
    }
  }
  void Enter(int index) const {
    size_t at = KeyRules<K>::Hash(_entries[index].key) & (_table.size() - 1);
    while (_table[at] >= 0) at = (at + 1) & (_table.size() - 1);
    _table[at] = index;
  }

  std::vector<Entry> _entries;
  mutable std::vector<int> _table;
};

}  // namespace engine
