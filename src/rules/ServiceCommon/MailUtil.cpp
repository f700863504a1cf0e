#include "rules/ServiceCommon/MailUtil.h"

#include "base/Format.h"
#include "base/Func.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/TableNames.h"

namespace ServiceCommon::Util::MailUtil {
namespace {

int32_t Number(std::string_view text) {
  int32_t value;
  TryParse(text, value);
  return value;
}

}  // namespace

Str GetText(std::string_view category, const Str& text) {
  const auto row = IES::IESTableManager::GetClassByCategory(IESNames::TableNames::Mail, category, text);
  const Str translated = row ? GetName(*row, "Text") : Str();
  return translated.empty() ? text : translated;
}

MailAttached CreateMailAttached(int32_t type, int32_t value, int32_t value2) {
  return {0, type, value, value2 == 0 && AttachMailType::IsIES(type) ? 1 : value2, AttachMailType::IsCharacterScope(type)};
}

Seq<MailAttached> CreateMailAttachedByIES(Ptr<const IES::IESTable> table, int32_t type, const Dict<Str, int32_t>& dic) {
  Seq<MailAttached> list(base::empty);
  if (!table) return list;
  for (const auto& [name, count] : dic) {
    if (const auto row = table->TryGet(name)) list.Add(CreateMailAttached(type, row->ClassId(), count));
  }
  return list;
}

FamilyMail CreateFamilyMail(const Str& sender, const Str& title, uint64_t recvUser, int32_t expireTimeHour,
                            const Seq<MailAttached>& attached) {
  return {{{0, sender, title, attached}, recvUser, expireTimeHour}};
}
CharMail CreateCharMail(const Str& sender, const Str& title, uint64_t aIdx, uint64_t cIdx, int32_t duration,
                        const Seq<MailAttached>& list) {
  return {{{0, sender, title, list}, aIdx, duration}, cIdx};
}

std::pair<bool, Seq<MailAttached>> ConvertToAttach(std::string_view attachString) {
  std::pair<bool, Seq<MailAttached>> result{false, base::empty};
  if (attachString.empty()) return result;
  for (const std::string_view entry : Split(attachString, ',')) {
    const auto parts = Split(entry, ':');
    if (parts.size() < 2) ThrowIndex();
    const auto& attached =
        result.second.Add(CreateMailAttached(Number(parts[0]), Number(parts[1]), parts.size() > 2 ? Number(parts[2]) : 1));
    result.first |= attached.IsCharacterScope;
  }
  return result;
}

Str AttachFormattingByDatabase(const MailBase& mail, const Func<bool(int32_t type)>& pred) {
  std::string text;
  for (const MailAttached& attached : mail.AttachList) {
    if (pred && !pred(attached.Type)) continue;
    if (!text.empty()) text += ',';
    text += Format("{0}:{1}", attached.Type, attached.Value);
    if (attached.Value2 > 1) text += Format(":{0}", attached.Value2);
  }
  return text;
}
Str AttachFormattingByDatabase(const MailBase& mail) { return AttachFormattingByDatabase(mail, {}); }

MailInfo ConvertDbInfoToLoadBase(const DbMailInfo& base) {
  const auto [anyCharacterScope, attached] = ConvertToAttach(base.attach);
  return {{base.MailGuid, base.Sender, base.Title, attached}, anyCharacterScope, (base.expireTime - DateTime::Now()).TotalSeconds()};
}
Seq<MailInfo> ConvertDbInfoToLoadBase(const Seq<DbMailInfo>& list) {
  Seq<MailInfo> mails(base::empty);
  for (const DbMailInfo& mail : list) mails.Add(ConvertDbInfoToLoadBase(mail));
  return mails;
}

Seq<MailInfo> ConvertDbMarketInfoToLoadBase(const Seq<DbMarketMailInfo>& list) {
  Seq<MailInfo> mails(base::empty);
  for (const DbMarketMailInfo& mail : list) {
    const auto item = CreateMailAttached(AttachMailType::Item, static_cast<int32_t>(mail.itemClassId), static_cast<int32_t>(mail.amount));
    mails.Add({{mail.mailId, ESender::Market, ETitle::Market, {item}}, false, 0});
  }
  return mails;
}

}  // namespace ServiceCommon::Util::MailUtil
