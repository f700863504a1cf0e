#include "frontend/session/ZelkorNetworkHandler.h"

#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/quests/QuestPlay.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Result.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/SetHandler.h"

ZelkorNetworkHandler::ZelkorNetworkHandler(ClientLib::Client& client)
    : client_(client), dungeonRefusals_(client.OnFailedMoveToDungeon.Subscribe(TellDungeonRefusal)) {
  client_.AddPacketHandler(*this);
  client_.Targets->OnCheckTriggerTarget = TriggerTarget_QuestSkipCheck;
}
ZelkorNetworkHandler::~ZelkorNetworkHandler() {
  client_.RemovePacketHandler(*this);
  client_.Targets->OnCheckTriggerTarget = {};
}
