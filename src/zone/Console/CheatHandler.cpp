#include "zone/Console/CheatHandler.h"

#include "base/Text.h"
#include "foundation/Util/SimpleTokenizer.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void CheatHandler::WhenAllowed(std::string_view text, const Func<void(FieldObject&)>& command) {
  const Seq<Str> words = Util::SimpleTokenizer().Tokenize(text);
  if (words.empty()) return;
  const Str name = ToLower(words[0]);
  if (const bool* isAllowed = rights_.Find(name)) {
    if (*isAllowed) command(*Parent());
    return;
  }
  const auto client = Parent()->Client();
  const auto persistency = client ? client->PersistencyClient() : nullptr;
  if (!persistency) return;
  const auto answer = persistency->CheatAuthCheck(name, words);
  if (answer.IsNull()) return;
  answer.Then([player = Parent()->weak_from_this(), name, command](const Web::CheatAuthCheck::Response& response) {
    const auto fo = player.lock();
    auto* self = fo ? fo->CheatComponent() : nullptr;
    if (!self) return;
    self->rights_[name] = response.Success;
    if (response.Success) command(*fo);
  });
}

}  // namespace ZoneServerLib::Components::Basic
