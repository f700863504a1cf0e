#include "frontend/guild/GuildLook.h"

#include <algorithm>

#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/GuildRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/rules/Names.h"
#include "wire/Packet/Message/Social.h"

using namespace ClientLib;
using Packet::Message::PKS_ZC_CREATE_GUILD_RESULT, WebGameService::Contracts::DeleteGuild;

namespace ViewModel {

Str GetGuildTag(const Seq<int32_t>& tags, std::string_view before, std::string_view between) {
  std::string line;
  for (const int32_t tag : tags) {
    const auto row = IES::IESTableManager::GetClass("GuildTag", tag);
    const Str name = row ? IES::GetName(*row, "TagName") : Str("");
    if (!name.empty()) line += Format("{0}{1}{2}", line.empty() ? "" : between, before, name);
  }
  return line;
}

void GuildTagChoice::CreateTag() {
  const auto table = IES::IESTableManager::GetTable("GuildTag");
  if (Tags.empty() && table)
    for (const auto& row : table->Rows()) {
      const size_t index = Tags.size();
      const auto& tag = Tags.Add(Ref<Filter>::New());
      tag->Value = Format("{0}", row->ClassId());
      tag->LabelName = IES::GetName(*row, "TagName");
      tag->ClickAction = IfAlive([this, index](const Filter&) { AddTag(*Tags[index]); });
    }
  for (const auto& tag : Tags) tag->State(std::ranges::find(SelectedTags, ParseInt32(tag->Value)) != SelectedTags.end());
}

void GuildTagChoice::AddTag(Filter& clicked) {
  const int32_t id = ParseInt32(clicked.Value);
  const auto* const selected = std::ranges::find(SelectedTags, id);
  if (selected != SelectedTags.end()) {
    SelectedTags.RemoveAt(selected - SelectedTags.begin());
  } else if (SelectedTags.size() < 2) {
    SelectedTags.Add(id);
  } else {
    return clicked.Message(Text(1322));
  }
  clicked.State(!clicked.State());
}

int32_t GuildTagChoice::SelectedTag(size_t index) const { return index < SelectedTags.size() ? SelectedTags[index] : -1; }

void GuildLookViewModel::CreateEmblem() {
  while (Emblems.size() < GuildEmblemViewModel::MaxCount) {
    const auto index = static_cast<int32_t>(Emblems.size());
    const auto& emblem = Emblems.Add(Ref<GuildEmblemViewModel>::New());
    emblem->Index = index;
    emblem->Click = IfAlive([this, index] { SelectEmblem(index); });
  }
  SelectEmblem(SelectedEmblem);
}
void GuildLookViewModel::SelectEmblem(int32_t index) {
  SelectedEmblem = index;
  for (const auto& emblem : Emblems) emblem->Enable(emblem->Index == index);
}

void GuildCreateViewModel::Init() {
  const bool isFirst = Tags.empty();
  CreateEmblem();
  CreateTag();
  if (isFirst && !Tags.empty()) Tags[0]->ClickAction(*Tags[0]);
  PublicRecruit = true;
  AutoJoin = false;
  Notice = "";
}

void GuildCreateViewModel::Create(const Str& name) {
  Busy(
      [&] {
        return AskZone<PKS_ZC_CREATE_GUILD_RESULT>(ReqZoneCreateGuild, name, Notice, SelectedEmblem, PublicRecruit, AutoJoin,
                                                   SelectedTag(0), SelectedTag(1));
      },
      [this](const PKS_ZC_CREATE_GUILD_RESULT& answer) {
        using enum PKS_ZC_CREATE_GUILD_RESULT::ErrorCode;
        if (answer.Error == FAILED_INVALID_NAME)
          return Confirm(ParseToCreateNameCheck(static_cast<ServiceCommon::TextChecker::EErrorCode>(answer.InvalidNameMsg)));
        Confirm(TextOf(answer.Error,
                       {{SUCCESS, 0}, {FAILED_NOT_ENOUGH_MONEY, 51}, {FAILED_DUPLICATE_GUILD_NAME, 458}, {REMAIN_COOLTIME, 1593}}, 371));
      });
}

void GuildSetUpViewModel::Init() {
  const auto& guild = client().FamilyData->Guild;
  SelectedEmblem = guild.EmblemId;
  SelectedTags = empty;
  for (const int32_t tag : guild.Tags)
    if (tag >= 0) SelectedTags.Add(tag);
  CreateEmblem();
  CreateTag();
  PublicRecruit = guild.IsOpened;
  AutoJoin = guild.IsAutoJoin;
  Notice = guild.Notice;
}

void GuildSetUpViewModel::Set() {
  Busy([this] { return WebReqGuildUpdateInfo(client(), Notice, PublicRecruit, AutoJoin, SelectedEmblem, SelectedTag(0), SelectedTag(1)); },
       [this](bool isSaved) { Confirm(Text(isSaved ? 1329 : 1330)); });
}

void GuildSetUpViewModel::Delete() {
  Busy([] { return WebReqDeleteGuild(client()); },
       [this](const DeleteGuild::Response& answer) {
         using enum DeleteGuild::Response::EErrorCode;
         if (answer.ErrorCode == Ok) Confirm(Text(1331));
         if (answer.ErrorCode == RemainMemeber) Confirm(Format("{0}\n({1})", Text(1988), Text(1989)));
       });
}

}  // namespace ViewModel
