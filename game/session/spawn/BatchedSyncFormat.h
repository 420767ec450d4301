#pragma once
#include <optional>
#include <span>
#include <vector>

#include "game/core/Core.h"

namespace gearlock {

/// One object on the ground, in eighths of a unit: from -4096 to just below 4096.
struct BatchedSyncFormatItem {
  int16_t posX = 0, posZ = 0;
  uint8_t databaseEntryIndex = 0;

  static BatchedSyncFormatItem At(const Vector3& position, uint8_t databaseEntryIndex);
  Vector3 position() const { return {posX * 0.125f, 0, posZ * 0.125f}; }
};

/// All objects of one database. An entry is empty where its object is gone.
struct BatchedSyncFormat {
  List<std::optional<BatchedSyncFormatItem>> entries;

  std::vector<uint8_t> ToBinary() const;
  /// Nothing for bytes that are no batch.
  static std::optional<BatchedSyncFormat> FromBinary(std::span<const uint8_t> bytes);
};

/// A batch on its way, with the name of its database.
struct BatchedDataWrapper {
  std::string databaseName;
  std::vector<uint8_t> data;

  std::vector<uint8_t> ToBinary() const;
  static std::optional<BatchedDataWrapper> FromBinary(std::span<const uint8_t> bytes);
};

}  // namespace gearlock
