#include "engine/net/Discovery.h"

#include <sodium.h>

#include <random>

namespace engine {

Nonce MakeNonce() {
  std::random_device random;
  auto draw = [&] { return static_cast<uint64_t>(random()) << 32 | random(); };
  return {draw(), draw() | 1};
}

uint64_t ProveName(const Nonce& nonce, std::string_view name) {
  static_assert(sizeof nonce == crypto_shorthash_KEYBYTES);
  uint64_t proof;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&proof), reinterpret_cast<const uint8_t*>(name.data()), name.size(),
                   reinterpret_cast<const uint8_t*>(nonce.data()));
  return proof == 0 ? 1 : proof;
}

}  // namespace engine
