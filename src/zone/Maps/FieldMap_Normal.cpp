#include "zone/Maps/FieldMap_Normal.h"

#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"

namespace ZoneServerLib {

FieldMap_Normal::FieldMap_Normal(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId)
    : FieldMap(engine, navInfo, zone, channelId) {
  FieldMapType = GameCommon::FieldMapType::Zone;
}
void FieldMap_Normal::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib
