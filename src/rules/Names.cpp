// The one place where the name constants of this layer are defined.
#define DEFINE_NAMES
#include "rules/Names.h"

#define NAME(name, text) \
  extern const Sym name; \
  [[gnu::init_priority(200)]] const Sym name(text)
#define NAMES(...) EXPAND(EACH(__VA_ARGS__)) static_assert(true)

// Applies NAME to each argument: every EXPAND lets EACH start once more.
#define EACH(name, ...) \
  NAME(name, #name);    \
  __VA_OPT__(EACH_AGAIN PARENTHESES(__VA_ARGS__))
#define EACH_AGAIN() EACH
#define PARENTHESES ()
#define EXPAND(...) EXPAND5(EXPAND5(EXPAND5(EXPAND5(__VA_ARGS__))))
#define EXPAND5(...) EXPAND4(EXPAND4(EXPAND4(EXPAND4(__VA_ARGS__))))
#define EXPAND4(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) __VA_ARGS__

#include "rules/GameCommon/CombatNames.h"
#include "rules/ServiceCommon/CheatCommands.h"
#include "rules/ServiceCommon/GameNames.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/StringNames.h"
