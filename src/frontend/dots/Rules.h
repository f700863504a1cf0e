// How the kinds of nodes are written:
//
//   // New until its id stands in the list, and nothing as long as the family lacks the property.
//   SEEN(FellowNode, "Unlock_Partner", kSeenFellows)
//   NODE(FriendNode) { return client().Friend->RequestMeCount() > 0; }
#pragma once

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/dots/Seen.h"
#include "frontend/dots/Tree.h"
#include "frontend/kit/Client.h"

#define NODE(Kind)                        \
  struct Kind final : ::Dots::Node {      \
    using Node::Node;                     \
    bool IsActivitySelf() const override; \
  };                                      \
  bool Kind::IsActivitySelf() const
#define SEEN(Kind, unlock, list) \
  NODE(Kind) { return ::Dots::IsUnlocked(unlock) && !list.Has(Id); }

namespace Dots {

inline ClientLib::Family::FamilyInfo& Family() { return *client().FamilyData; }
inline bool IsUnlocked(std::string_view property) { return property.empty() || Family().GetBool(property); }

}  // namespace Dots
