#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

std::array<uint8_t, 16> Md5(std::string_view bytes);
/// 32 digits in lower case.
std::string Md5Text(std::string_view bytes);

}  // namespace engine
