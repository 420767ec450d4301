/*
 * Turns batches and their named wrappers into bytes and back. Each FromBinary must read the fields
 * in the order in which its ToBinary writes them, and both go through ReadWhole, which turns a
 * reading error into a warning and an empty result.
 */
#include "game/session/spawn/BatchedSyncFormat.h"

#include "engine/data/Binary.h"

namespace gearlock {

template <class Result, class Read>
static std::optional<Result> ReadWhole(std::span<const uint8_t> bytes, std::string_view name, Read read) {
  // No bytes means no data rather than damaged data, so there is no warning.
  if (bytes.empty()) return {};
  try {
    BinaryReader reader(bytes);
    Result result = read(reader);
    // Leftover bytes mean that the two sides disagree on the layout, so the whole result is
    // dropped.
    if (reader.Left() > 0) throw BinaryError("it goes on after its end");
    return result;
  } catch (const BinaryError& error) {
    LogWarning(fmt::format("Failed to deserialize {}: {}", name, error.what()));
    return {};
  }
}

BatchedSyncFormatItem BatchedSyncFormatItem::At(const Vector3& position, uint8_t databaseEntryIndex) {
  // Rounds to the nearest eighth: 1.3 becomes 10.4, then 10, and position() gives back 1.25. The
  // height is not kept.
  const auto eighths = [](float value) { return static_cast<int16_t>(RoundToInt(value * 8)); };
  return {eighths(position.x), eighths(position.z), databaseEntryIndex};
}

std::vector<uint8_t> BatchedSyncFormat::ToBinary() const {
  BinaryWriter writer;
  writer.WriteInt32(entries.Count());
  for (const auto& entry : entries) {
    writer.WriteBool(entry.has_value());
    if (!entry) continue;
    writer.WriteInt16(entry->posX);
    writer.WriteInt16(entry->posZ);
    writer.WriteUInt8(entry->databaseEntryIndex);
  }
  return writer.Take();
}

std::optional<BatchedSyncFormat> BatchedSyncFormat::FromBinary(std::span<const uint8_t> bytes) {
  return ReadWhole<BatchedSyncFormat>(bytes, "BatchedSyncFormat", [](BinaryReader& reader) {
    constexpr size_t kMostEntries = 50'000;  // the map of a mission has some thousand
    BatchedSyncFormat batch;
    size_t count = reader.ReadCount();
    // Checked before the first entry is read, so a damaged count can't make the list grow without
    // bound.
    if (count > kMostEntries) throw BinaryError("no map is that large");
    for (; count > 0; --count) {
      auto& entry = batch.entries.Add(std::nullopt);
      // Braces evaluate their values from left to right, which keeps the reads in the written
      // order: x, z, index.
      if (reader.ReadBool()) entry = BatchedSyncFormatItem{reader.ReadInt16(), reader.ReadInt16(), reader.ReadUInt8()};
    }
    return batch;
  });
}

std::vector<uint8_t> BatchedDataWrapper::ToBinary() const {
  BinaryWriter writer;
  writer.WriteText(databaseName);
  writer.WriteBytes(data);
  return writer.Take();
}

std::optional<BatchedDataWrapper> BatchedDataWrapper::FromBinary(std::span<const uint8_t> bytes) {
  return ReadWhole<BatchedDataWrapper>(bytes, "BatchedDataWrapper", [](BinaryReader& reader) {
    std::string name = reader.ReadText();
    const std::span<const uint8_t> data = reader.ReadBytes();
    // The bytes are copied out of the span, so the wrapper owns its data.
    return BatchedDataWrapper{std::move(name), {data.begin(), data.end()}};
  });
}

}  // namespace gearlock
