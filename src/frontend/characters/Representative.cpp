#include "frontend/characters/Representative.h"

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Web/FamilyRequests.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Asking.h"
#include "frontend/kit/Text.h"

using WebGameService::Contracts::FamilyRepresentCharRequest;

static void Represent(uint64_t current, uint64_t chosen, const Func<void()>& then) {
  Busy([=] { return ClientLib::Extensions::FamilyRequests::WebReqFamilyRepresentChar(client(), current, chosen); })
      .Then([then](const FamilyRepresentCharRequest::Response& answer) {
        using enum FamilyRepresentCharRequest::Response::ErrorCode;
        if (answer.Error == Ok) return then();
        Confirm(Text(answer.Error == Delete ? 1858 : 1859));
      })
      .Catch([](const std::exception& error) { Logger::Log::Error("MyFamilyInfo", "WebReqFamilyRepresentChar - {0}", error.what()); });
}

void AskToRepresent(const Str& hero, Func<void()> then) {
  const auto& family = *client().FamilyData;
  const auto current = family.RepresentCharacter ? family.Chars->GetOrDefault(family.RepresentCharacter->Name) : nullptr;
  const auto chosen = family.Chars->GetOrDefault(hero);
  if (IsBusy() || !current || !chosen) return;
  if (chosen->Deleted) return Confirm(Text(1858));
  Ask(Format("{0}\n\n[F5D598]{1}[-]    >>>    [F5D598]{2}[-]", Text(1792), current->Name, chosen->Name), Text(311),
      [=] { Represent(current->Guid, chosen->Guid, then); });
}
