// Requests of players about their items and through the chat.
//
// Expensive to include: for .cpp files only.
#pragma once

#include "base/Promise.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/Items.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::FieldObject_Extend {

using WebGameService::Contracts::CharItemUse;
using WebGameService::Contracts::CharItemUseAll;

GameCommon::ItemUseResponse UseItem(FieldObject& self, int32_t handle);
GameCommon::ItemUseResponse UseItemAll(FieldObject& self, int32_t handle);
// Null without an inventory. A dead player can only use a soul crystal.
Promise<CharItemUse::Response> UseItemBox(FieldObject& self, int32_t handle, const Seq<int32_t>& choices, bool soulCrystal);
Promise<CharItemUseAll::Response> UseItemBoxAll(FieldObject& self, int32_t handle);

void OnChatMessage(FieldObject& self, const Packet::Message::PKS_CZ_CHAT& pks);
// Whether the message is an operator's command, which begins with "@@".
bool TryGetCheatMessage(const Str& chatMessage, Str& cheatMessage);

}  // namespace ZoneServerLib::FieldObject_Extend
