/*
 * Makes and frees the single block that holds a text's header, characters and closing zero; its
 * count starts at one, for the Str that asked for it.
 */
#include "base/Str.h"

#include <cstdlib>
#include <cstring>
#include <new>

#include "base/Errors.h"

namespace base {

Str::Rep* Str::Make(std::string_view text) {
  if (text.empty()) {
    // zero lies right behind rep, where text() looks for the characters.
    static struct {
      Rep rep{kImmortal, 0};
      char zero = 0;
    } empty;
    return &empty.rep;
  }
  if (text.size() >= kImmortal) throw OutOfRangeError("text");
  auto* rep = static_cast<Rep*>(std::malloc(sizeof(Rep) + text.size() + 1));
  if (!rep) throw std::bad_alloc();
  rep->refs = 1;
  rep->size = static_cast<uint32_t>(text.size());
  std::memcpy(rep->text(), text.data(), text.size());
  rep->text()[text.size()] = 0;
  return rep;
}

void Str::Free(Rep* rep) noexcept { std::free(rep); }

}  // namespace base
