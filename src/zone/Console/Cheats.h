// How an operator's commands are written, for the ...Cheats.cpp files:
//
//   CHEAT(mulexp) {
//     if (const auto map = fo.CurrentMap()) map->CheatData()->MulExp = line.Int(1);
//   }
//   // Goes to the service. The body runs with the answer, if the player and that component are still there.
//   ANSWER(levelup, IfSuccess, FocPersist) { self.SyncExpByWeb(answer.Item); }
//   PASSED_ON(guildproperty);
//
// An exception from a command ends the command, and is logged.
#pragma once

#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Cheat.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Console/CheatHandlerModule.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Cheats {

using Modules::CheatLine;
using CheatAnswer = Web::CheatCommand::Response;

enum class When { IfSuccess, Always };
using enum When;

// Has the service run the line, or other words under the same name.
template <class Component, class Apply>
void Ask(FieldObject& fo, const CheatLine& line, When when, Apply apply) {
  fo.Client()
      ->PersistencyClient()
      ->Send(Web::CheatCommand{line.Command, line.Words})
      .Then([player = fo.weak_from_this(), when, apply](const CheatAnswer& answer) {
        const auto owner = player.lock();
        auto* self = owner && owner->Client() ? owner->GetComp<Component>() : nullptr;
        if (self && (when == Always || answer.IsSuccess)) apply(*owner, *self, answer);
      })
      .Catch([](const std::exception&) {});
}
inline void PassOn(FieldObject& fo, const CheatLine& line) {
  fo.Client()->PersistencyClient()->Send(Web::CheatCommand{line.Command, line.Words}).Catch([](const std::exception&) {});
}

// Sends a text to the operator alone. The client parses some of them.
inline void Reply(FieldObject& fo, const Str& message) {
  Packet::Message::PKS_ZC_CHAT chat;
  chat.handle = fo.Handle();
  chat.message = message;
  fo.SendPacket(chat);
}
inline void ReplyState(FieldObject& fo, std::string_view command, bool state) { Reply(fo, Format("@@{0} {1}", command, state)); }

#define CHEAT(name)                                                                 \
  static void Cheat_##name(FieldObject& fo, const CheatLine& line);                 \
  static const Modules::CheatRegistration name##_Registration{#name, Cheat_##name}; \
  static void Cheat_##name([[maybe_unused]] FieldObject& fo, [[maybe_unused]] const CheatLine& line)
#define ANSWER(name, when, Component)                                                                                                     \
  static void Answer_##name(FieldObject& fo, Component& self, const CheatAnswer& answer, const CheatLine& line);                          \
  CHEAT(name) {                                                                                                                           \
    Ask<Component>(fo, line, when,                                                                                                        \
                   [line](FieldObject& owner, Component& self, const CheatAnswer& answer) { Answer_##name(owner, self, answer, line); }); \
  }                                                                                                                                       \
  static void Answer_##name([[maybe_unused]] FieldObject& fo, [[maybe_unused]] Component& self,                                           \
                            [[maybe_unused]] const CheatAnswer& answer, [[maybe_unused]] const CheatLine& line)
#define PASSED_ON(name) \
  static const Modules::CheatRegistration name##_Registration { #name, PassOn }

}  // namespace ZoneServerLib::Cheats
