/*
 * Turns the mail records of the service into the client's models and keeps them in one box per
 * type, keyed by mail id. Loading replaces a box's contents, and listeners then hear the names of
 * what changed.
 */
#include "client/Account/MailInventory.h"

#include "rules/ServiceCommon/MailUtil.h"

namespace ClientLib::Family {

namespace {

// Indexed by EType, so the order must match the enum and boxes_.
constexpr const char* kListNames[] = {"CharMails", "FamilyMails", "MarketMails"};

MailAttachData ConvertToAttachData(const ServiceCommon::Util::MailAttached& data) {
  using EAttachType = MailAttachData::EAttachType;
  namespace Wire = ServiceCommon::Util::AttachMailType;
  // The numbers are the same. Artifacts can't be shown.
  const bool isKnown = data.Type >= Wire::Item && data.Type <= Wire::Furniture && data.Type != Wire::Artifact;
  const auto type = isKnown ? static_cast<EAttachType>(data.Type) : EAttachType::Unknown;
  // Types with a table row carry the class id in Value and the amount in Value2; for the others
  // Value is the amount.
  if (Wire::IsIES(data.Type)) return {type, data.Value2, data.Value, data.IsCharacterScope};
  return {type, data.Value, 0, data.IsCharacterScope};
}

void Fill(MailInventory::Box& box, const MailInventory::WebMails& mails) {
  box.clear();
  // A repeated id overwrites the earlier mail.
  for (const auto& mail : mails) box[mail.MailGuid] = MailData::ConvertWebDataToModel(mail);
}

}  // namespace

MailData MailData::ConvertWebDataToModel(const ServiceCommon::Util::MailInfo& info) {
  MailData mail{info.AnyCharacterScope, info.Sender, info.Title, info.MailGuid, info.RemainTimeSec};
  for (const auto& attached : info.AttachList) mail.AttachList.Add(ConvertToAttachData(attached));
  return mail;
}

void MailInventory::Changed(EType type) {
  OnPropertyChanged("IsNew");
  OnPropertyChanged(kListNames[static_cast<size_t>(type)]);
}

void MailInventory::Load(EType type, const WebMails& mailList) {
  Fill(boxes_[static_cast<size_t>(type)], mailList);
  Changed(type);
}

void MailInventory::Load(const WebMails& familyMail, const WebMails& characterMail, const WebMails& marketMail) {
  // The boxes follow EType, the parameters don't.
  Fill(boxes_[0], characterMail);
  Fill(boxes_[1], familyMail);
  Fill(boxes_[2], marketMail);
  // Notices wait until the three boxes are filled, so no listener sees a mixture of old and new.
  for (const char* name : {"IsNew", "MarketMails", "FamilyMails", "CharMails"}) OnPropertyChanged(name);
}

void MailInventory::Remove(EType type, const Seq<uint64_t>& guids) {
  for (const uint64_t guid : guids) boxes_[static_cast<size_t>(type)].Remove(guid);
  Changed(type);
}

void MailInventory::Clear() {
  for (Box& box : boxes_) box.clear();
}

}  // namespace ClientLib::Family
