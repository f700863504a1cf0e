// The player's mails, in three boxes.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "client/Fwd.h"
#include "client/PropertyChanged.h"

namespace ClientLib {

namespace Family {

struct MailAttachData {
  ENUM(EAttachType, int32_t, Item = 1, GameMoney, BonusTP, Recipe, Artifact, FamilyItem, FamilyPoint, Furniture, Unknown);
  EAttachType Type{};
  int32_t Amount = 0;
  int32_t ClassId = 0;            // 0 for what is an amount only
  bool IsCharacterScope = false;  // for the character that receives it, not for the family
};

struct MailData {
  bool AnyCharacterScope = false;  // the player chooses the character that receives it
  Str Sender, Title;
  uint64_t Guid = 0;
  double RemainTimeSec = 0;  // until it expires, when it was loaded
  Seq<MailAttachData> AttachList{empty};

  static MailData ConvertWebDataToModel(const ServiceCommon::Util::MailInfo& info);
};

// Tells of "IsNew" and of the boxes that changed: "CharMails", "FamilyMails", "MarketMails".
class MailInventory : public PropertyChanged {
 public:
  ENUM(EType, int32_t, Character, Family, Market);
  using Box = OrderedMap<uint64_t, MailData>;
  using WebMails = Seq<ServiceCommon::Util::MailInfo>;

  // Whether there is any mail.
  bool IsNew() const { return !CharMails().empty() || !FamilyMails().empty() || !MarketMails().empty(); }
  const Box& CharMails() const { return boxes_[0]; }
  const Box& FamilyMails() const { return boxes_[1]; }
  const Box& MarketMails() const { return boxes_[2]; }

  // Replaces the mails in the box.
  void Load(EType type, const WebMails& mailList);
  void Load(const WebMails& familyMail, const WebMails& characterMail, const WebMails& marketMail);
  void Remove(EType type, const Seq<uint64_t>& guids);
  // Without a notice.
  void Clear();

 private:
  void Changed(EType type);

  Box boxes_[3];  // by EType
};

}  // namespace Family

namespace Events {

// The rewards that the player took from mails.
struct RewardMailEventArgs {
  int32_t GameMoney = 0, Tp = 0;
  Seq<int32_t> Recipe;
  Dict<int32_t, int32_t> Items, FamilyItems;  // class ids and counts
  int32_t FurnitureId = 0;
};

}  // namespace Events
}  // namespace ClientLib
