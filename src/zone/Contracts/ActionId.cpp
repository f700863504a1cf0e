/*
 * Fills 16 bytes from the shared random generator, stamps the UUID version and variant bits on
 * them and prints them as lower-case hexadecimal.
 */
#include "zone/Contracts/ActionId.h"

#include <cstdio>

#include "foundation/Util/RAND.h"

namespace ZoneServerLib::Contracts {

Str NewActionId() {
  uint8_t b[16];
  Util::RAND::Inst().NextBytes(b);
  b[6] = (b[6] & 0x0F) | 0x40;  // version 4: random
  // The top two bits become 10, the UUID variant, so the fourth group begins with 8, 9, a or b.
  b[8] = (b[8] & 0x3F) | 0x80;
  // 32 digits, 4 hyphens and the closing zero.
  char text[37];
  std::snprintf(text, sizeof text, "%02x%02x%02x%02x-%02x%02x-%02x%02x-%02x%02x-%02x%02x%02x%02x%02x%02x", b[0], b[1], b[2], b[3], b[4],
                b[5], b[6], b[7], b[8], b[9], b[10], b[11], b[12], b[13], b[14], b[15]);
  return text;
}

}  // namespace ZoneServerLib::Contracts
