#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/data/Binary.h"

namespace engine {

/// In as few bytes as a small number needs.
void WriteNumber(BinaryWriter& writer, uint32_t value);
uint32_t ReadNumber(BinaryReader& reader);

/// Small when the two are close, floats' bits too: the sign goes to the lowest bit.
uint32_t Difference(uint32_t to, uint32_t from);
uint32_t Restore(uint32_t difference, uint32_t from);

/// Words as their difference from words that the other side has. Equal ones cost a bit, numbers that moved a little
/// cost two or three bytes. Words beyond the known ones count as 0.
void PackWords(BinaryWriter& writer, std::span<const uint32_t> words, std::span<const uint32_t> known);
std::vector<uint32_t> UnpackWords(BinaryReader& reader, size_t count, std::span<const uint32_t> known);

}  // namespace engine
