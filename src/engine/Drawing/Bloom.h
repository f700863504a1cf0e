// The glow of bright places, for all cameras that have bloom.
#pragma once

#include <cstdint>

namespace engine {

struct Bloom {
  float From = .7f;    // how bright that is, from 0 to 1
  float Softness = 1;  // how far each step reaches
  int32_t Steps = 3;   // 1 to 6

  static Bloom Now;
};
inline Bloom Bloom::Now;

}  // namespace engine
