// An ordinary map, open to everyone. It reports the fights with its field boss.
#pragma once

#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

class FieldMap_Normal final : public FieldMap {
 public:
  FieldMap_Normal(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId);

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
};

}  // namespace ZoneServerLib
