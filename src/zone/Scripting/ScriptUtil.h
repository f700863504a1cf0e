// How scripts bring monsters and their like onto maps.
#pragma once

#include <string_view>

#include "base/Dict.h"
#include "base/Sym.h"
#include "data/IES/IESProperty.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Fwd.h"

namespace ScriptLib::Util {

// On the next place of the mesh. The angle is in degrees; the properties are set before its script begins. Null, and a line in the
// log, without such a place or row.
Ptr<ZoneServerLib::IFieldObject> CreateNPC(ZoneServerLib::IFieldMap& map, std::string_view monsterName, ::Util::Vec2 position,
                                           double genAngle, double level, const Dict<Sym, IES::IESProperty>& additionalProps = {});
// The same for someone who summons it.
Ptr<ZoneServerLib::IFieldObject> CreateNPC(ZoneServerLib::IFieldObject& master, ZoneServerLib::IFieldMap& map, std::string_view monsterName,
                                           ::Util::Vec2 position, double genAngle, double level,
                                           Dict<Sym, IES::IESProperty> additionalProps = {});

}  // namespace ScriptLib::Util
