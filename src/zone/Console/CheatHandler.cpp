/*
 * Takes a chat line, finds the command that its first word names and runs it once the player's
 * right to it is known. The lookup comes first, so plain chat ends there; then WhenAllowed uses a
 * remembered right or asks the service, and in that case the command runs when the answer arrives.
 * Rights are kept per component under the lower-case name.
 */
#include "zone/Console/CheatHandler.h"

#include "base/Text.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/SimpleTokenizer.h"
#include "services/WebGameService/Cheat.h"
#include "zone/Console/CheatHandlerModule.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void CheatHandler::OnCheatCommand(std::string_view text) {
  Modules::CheatLine line;
  line.Words = Util::SimpleTokenizer().Tokenize(text);
  if (line.Words.empty()) return;
  line.Command = ToLower(line.Words[0]);
  const auto module = GetEngine()->ProbeForModule<Modules::CheatHandlerModule>();
  if (!module) return;
  const auto found = module->GetCheatHandler().find(line.Command);
  if (found == module->GetCheatHandler().end()) return;
  // If the right is known, this runs within the chat request, else within the service's answer. A failure is logged
  // the same in both cases.
  WhenAllowed(text, [run = found->second, line](FieldObject& fo) {
    try {
      run(fo, line);
    } catch (const std::exception& error) {
      Logger::Log::Error("PacketParser", "{0}, {1}", error.what(), "PKS_CZ_CHAT");
    }
  });
}

void CheatHandler::WhenAllowed(std::string_view text, const Func<void(FieldObject&)>& command) {
  const Seq<Str> words = Util::SimpleTokenizer().Tokenize(text);
  if (words.empty()) return;
  const Str name = ToLower(words[0]);
  // A refusal is remembered too: later tries end here silently, without asking the service again.
  if (const bool* isAllowed = rights_.Find(name)) {
    if (*isAllowed) command(*Parent());
    return;
  }
  const auto client = Parent()->Client();
  const auto persistency = client ? client->PersistencyClient() : nullptr;
  if (!persistency) return;
  const auto answer = persistency->Send(Web::CheatAuthCheck{name, words});
  if (answer.IsNull()) return;
  // The answer can come after the caller has returned, so name and command are copied and the
  // player is held weakly; if the player is gone, the answer is dropped.
  answer.Then([player = Parent()->weak_from_this(), name, command](const Web::CheatAuthCheck::Response& response) {
    const auto fo = player.lock();
    auto self = fo ? fo->Cheats() : nullptr;
    if (!self) return;
    self->rights_[name] = response.Success;
    if (response.Success) command(*fo);
  });
}

}  // namespace ZoneServerLib::Components::Basic
