/*
 * Leads from a player to the persistency client and to the names used in log lines. A missing
 * player or client gives null or empty names, so NamesOf returns "[]" for a null player.
 */
#include "zone/Quests/QuestOwner.h"

#include "base/Format.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Quest {

Ptr<IPersistencyClient> PersistencyOf(Ptr<FieldObject> player) {
  const auto client = player ? player->Client() : nullptr;
  return client ? client->PersistencyClient() : nullptr;
}

static Str FamilyOf(Ptr<FieldObject> player) { return player && player->Client() ? player->Client()->FamilyName() : Str(); }
Str NamesOf(Ptr<FieldObject> player) { return Format("[{0}]{1}", FamilyOf(player), player ? player->Name() : Str()); }
Str OwnerOf(Ptr<FieldObject> player) { return Format(", f_name:{0}, c_name:{1}", FamilyOf(player), player ? player->Name() : Str()); }

// Unlike the functions above, this one needs a player that isn't null.
std::shared_ptr<FieldObject> Hold(Ptr<FieldObject> player) { return player->shared_from_this(); }

}  // namespace ZoneServerLib::Components::Quest
