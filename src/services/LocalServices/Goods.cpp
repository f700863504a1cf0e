/*
 * Turns the texts of rows, shop entries and mails into lists of goods, and books such lists on an
 * account. The readers resolve names to class ids through GameData. Give then passes the goods one
 * by one to GiveOne, which changes the account and notes in one shared Given what came, so that a
 * later good can correct the entry of an earlier one. MailOthers splits a list beforehand: it
 * mails one part and returns the rest, which the caller still has to give.
 */
#include "services/LocalServices/Goods.h"

#include <algorithm>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "rules/ServiceCommon/RestPoints.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using namespace ServiceCommon::Util;
using enum GoodsKind;
using Row = GameData::Row;
using Util::StringParserNew::ToStringArraySafe, Util::StringParserNew::ToStringIntDictionary;

namespace {

// In seconds and always 30 days, that is 2,592,000. A family buff with a Count of 3 gets
// 7,776,000.
constexpr double kMonth = 30 * 24 * 3600;

// Relies on the order of the enum: kinds from GameMoney on have no table and no class id.
// FamilyProperty stands just before them, so it doesn't count as an amount and GiveOne has to
// except it by name.
bool IsAmount(GoodsKind kind) { return kind >= GameMoney; }

void Tell(const Row& row, std::string_view column, std::string_view name) {
  Logger::Log::Error("Goods", "{0}: nothing can be given for \"{1}\" in {2}", row.ClassName, name, column);
}

void AddNamed(Goods& goods, const GameData& data, const Row& row, std::string_view column, GoodsKind kind, std::string_view name,
              int64_t count) {
  // The kind's name doubles as the name of its table, so renaming an enumerator changes where its
  // things are looked up. Amounts skip the lookup and keep class id 0.
  const Row* thing = IsAmount(kind) ? nullptr : data.Find(EnumName(kind), name);
  if (IsAmount(kind) || thing)
    goods.push_back({.Kind = kind, .ClassId = thing ? thing->ClassId : 0, .Count = count});
  else
    Tell(row, column, name);
}

void AddAmount(Goods& goods, const Row& row, std::string_view column, GoodsKind kind) {
  const std::string_view text = row.Text(column);
  int64_t amount = 0;
  // An absent or empty column is normal and stays quiet; text that is no number gets logged. Zero
  // and negative amounts are dropped without a word.
  if (!text.empty() && !TryParse(text, amount)) Tell(row, column, text);
  if (amount > 0) goods.push_back({.Kind = kind, .Count = amount});
}

// Money and points never turn over.
void Raise(int32_t& sum, int64_t gain, int32_t& gained, int32_t most = INT32_MAX) {
  // The room left up to the limit is clamped to between 0 and the gain, in 64 bits so that the
  // subtraction can't overflow. With 5 left and a gain of 10, 5 are added, and gained grows by 5,
  // not 10. A sum already above the limit stays as it is. The gain must not be negative, or the
  // clamp's bounds would be the wrong way round.
  const auto added = static_cast<int32_t>(std::clamp<int64_t>(most - int64_t{sum}, 0, gain));
  sum += added;
  gained += added;
}

// What the partner's next rank costs, or else his last one did. 0 if there is no such item.
int32_t RankItem(const GameData& data, const std::vector<const Row*>& steps, std::string_view column, int32_t next) {
  int32_t item = 0, rank = 0;
  for (const Row* step : steps) {
    // Steps without a known cost item are passed over. The choice moves on while its rank is below
    // next, so the steps must come in rising order: with ranks 1 to 4 and next 3 it stops at 3,
    // with next 6 it ends at 4.
    const auto* cost = data.Find("FamilyItem", Util::StringParserNew::ToStringInt(step->Text(column)).first);
    if (cost && (item == 0 || rank < next)) item = cost->ClassId, rank = step->Int("Rank");
  }
  return item;
}

// What comes in place of a partner whom the family has: 0 for a new one, -1 for nothing.
int32_t InPlaceOf(Account& account, const GameData& data, const Good& partner) {
  // Whatever isn't a Fellow is treated as a Vidaru here, so callers must pass one of these two
  // kinds. If the family has the partner but his row is missing, item stays 0 and the answer is
  // -1.
  const Row* row = data.Find(EnumName(partner.Kind), partner.ClassId);
  int32_t item = 0;
  if (partner.Kind == Fellow) {
    const auto* known = Find(account.Family.FamilyFellows, partner.ClassId, &FellowData::ClassId);
    if (!known) return 0;
    // A fellow's step is sought by the rank he has now, a vidaru's below by the rank after his.
    if (row) item = RankItem(data, data.OfCategory("FellowRankUp", row->Text("RankUpCategory")), "CostItem", known->Rank);
  } else {
    const auto* known = Find(account.Family.FamilyVidarus, partner.ClassId, &DbFamilyVidaru::ClassId);
    if (!known) return 0;
    if (row)
      item = RankItem(data, data.OfCategory("VidaruRankUp", Format("Grade{0}", row->Int("Grade", 1))), "CostFamilyItem", known->Rank + 1);
  }
  // A cost item of 0 must become -1, because 0 already tells the caller that the partner is new.
  return item ? item : -1;
}

void GiveFamilyItem(Account& account, int32_t classId, int64_t count, Given& given) {
  DbFamilyItem& held = FindOrAdd(account.Family.FamilyItems, classId, &DbFamilyItem::ClassId);
  // The stack is raised first, so that the record below copies its new size. A second gift of the
  // same item replaces that copy while the counts add up: 3 held, then 2 and 4 given, leaves one
  // entry of 9 and a count of 6.
  Raise(held.StackCount, count, given.FamilyItemCounts.Edit()[classId]);
  FindOrAdd(given.FamilyItems, classId, &DbFamilyItem::ClassId) = held;
}

}  // namespace

// The aliases are tried before the enum's own names. Costumes become plain items and are therefore
// looked up in the Item table. Callers use kind only after a true result.
bool ReadKind(std::string_view name, GoodsKind& kind) {
  if (name == "Recipe" || name == "Craft") return kind = CraftCategory, true;
  if (name == "Costume") return kind = Item, true;
  return TryParseEnum(name, kind);
}

Goods& Goods::operator+=(const Goods& more) {
  insert(end(), more.begin(), more.end());
  return *this;
}
Goods& Goods::operator*=(int64_t times) {
  if (times < 1) clear();
  // The builtin writes the wrapped product even when it reports an overflow, so Count has to be
  // set again to the largest value.
  for (Good& good : *this)
    if (__builtin_mul_overflow(good.Count, times, &good.Count)) good.Count = INT64_MAX;
  return *this;
}

Goods GoodsIn(const GameData& data, const Row& row, std::string_view column, GoodsKind kind) {
  Goods goods;
  for (const auto& [name, count] : ToStringIntDictionary(row.Text(column))) AddNamed(goods, data, row, column, kind, name, count);
  return goods;
}

Goods RewardsOf(const GameData& data, const Row& row) {
  // The kind beside a column also decides how its text is read: amounts as one number, the others
  // as names with counts. The goods come out in this order, so a row with two potions and 500
  // money yields the potions first.
  static constexpr std::pair<const char*, GoodsKind> kColumns[] = {{"RewardItem", Item},
                                                                   {"RewardItems", Item},
                                                                   {"RewardFamilyItems", FamilyItem},
                                                                   {"RewardFurniture", Furniture},
                                                                   {"RewardCraft", CraftCategory},
                                                                   {"RewardUnlock", Unlock},
                                                                   {"CharacterTitle", CharacterTitle},
                                                                   {"RewardGameMoney", GameMoney},
                                                                   {"RewardTP", TP},
                                                                   {"RewardBonusTP", BonusTP},
                                                                   {"FamilyPoint", FamilyPoint},
                                                                   {"RewardExp", Exp},
                                                                   {"RewardJobExp", JobExp}};
  Goods goods;
  for (const auto& [column, kind] : kColumns) {
    if (IsAmount(kind))
      AddAmount(goods, row, column, kind);
    else
      goods += GoodsIn(data, row, column, kind);
  }
  // "Unlock_Market:1" opens it, too, and other properties of the family get their value.
  if (!row.Text("RewardUnlock").empty()) return goods;
  for (const auto& [name, value] : ToStringIntDictionary(row.Text("RewardFamilyProperty"))) {
    // A name found in the Unlock table becomes an unlock and its number is ignored. Any other name
    // is kept with its number as the value, so "Unlock_Market:1" and an unknown name with 3 give
    // an Unlock and a FamilyProperty with Count 3.
    const Row* unlock = data.Find("Unlock", name);
    goods.push_back(unlock ? Good{.Kind = Unlock, .ClassId = unlock->ClassId}
                           : Good{.Kind = FamilyProperty, .Count = value, .Name = std::string(name)});
  }
  return goods;
}

Goods TypedRewardOf(const GameData& data, const Row& row) {
  Goods goods;
  GoodsKind kind;
  // Holds for each name in the list: a count of 3 with two names gives three of both. For an
  // amount it is the amount itself, and RewardClassName isn't read.
  const int32_t count = row.Int("RewardCount", 1);
  if (!ReadKind(row.Text("RewardType"), kind))
    Tell(row, "RewardType", row.Text("RewardType"));
  else if (IsAmount(kind))
    goods.push_back({.Kind = kind, .Count = count});
  else
    for (const Str& name : ToStringArraySafe(row.Text("RewardClassName"))) AddNamed(goods, data, row, "RewardClassName", kind, name, count);
  return goods;
}

Goods RecipesOf(const GameData& data, std::string_view type, std::string_view value) {
  Goods goods;
  for (const Row* recipes : data.All("CraftCategory"))
    if (recipes->Text("Type") == type && recipes->Text("Value") == value)
      goods.push_back({.Kind = CraftCategory, .ClassId = recipes->ClassId});
  return goods;
}

Goods BundleOf(const GameData& data, const Row& package) {
  Goods goods = GoodsIn(data, package, "Buff", FamilyBuff);
  const auto types = ToStringArraySafe(package.Text("BundleTypeList"));
  size_t next = 0;
  for (const auto& [name, count] : ToStringIntDictionary(package.Text("BundleList"))) {
    // Types and names are paired by position: with types Item and Recipe, the first name is sought
    // in Item and the second in CraftCategory. A name that can't be given still uses up its type,
    // which keeps the following pairs aligned.
    const Str type = next < types.size() ? types[next++] : Str("");
    if (GoodsKind kind; ReadKind(type, kind))
      AddNamed(goods, data, package, "BundleList", kind, name, count);
    else
      Tell(package, "BundleTypeList", type);
  }
  return goods;
}

Goods ThingsOf(const GameData& data, std::string_view table, int32_t classId) {
  GoodsKind kind;
  // The id is passed on without a look into the table. "Package" is no kind, so it gets past this
  // line and is opened below; any other unknown name gives an empty list and no log entry.
  if (ReadKind(table, kind)) return {{.Kind = kind, .ClassId = classId}};
  const Row* package = table == "Package" ? data.Find(table, classId) : nullptr;
  return package ? BundleOf(data, *package) : Goods();
}

// Mails name their goods by number.
static constexpr std::pair<int32_t, GoodsKind> kMailed[] = {{AttachMailType::Item, Item},
                                                            {AttachMailType::GameMoney, GameMoney},
                                                            {AttachMailType::BonusTP, BonusTP},
                                                            {AttachMailType::Recipe, CraftCategory},
                                                            {AttachMailType::FamilyItem, FamilyItem},
                                                            {AttachMailType::FamilyPoint, FamilyPoint},
                                                            {AttachMailType::Furniture, Furniture}};

Goods GoodsOfMail(const GameData& data, std::string_view attachments) {
  Goods goods;
  for (const MailAttached& each : MailUtil::ConvertToAttach(attachments).second) {
    const auto* mailed = std::ranges::find(kMailed, each.Type, &std::pair<int32_t, GoodsKind>::first);
    // The end check has to come first, as the rest reads the entry. If the kind's table has no
    // rows at all, the id is accepted unchecked; otherwise it must be in there.
    const bool isKnown = mailed != std::end(kMailed) && (IsAmount(mailed->second) || data.All(EnumName(mailed->second)).empty() ||
                                                         data.Find(EnumName(mailed->second), each.Value));
    if (!isKnown)
      Logger::Log::Error("Goods", "nothing can be given for {0}:{1} in a mail", each.Type, each.Value);
    else if (IsAmount(mailed->second))
      goods.push_back({.Kind = mailed->second, .Count = each.Value});
    else
      goods.push_back({.Kind = mailed->second, .ClassId = each.Value, .Count = each.Value2});
  }
  return goods;
}

// Null means that mails can't carry the kind; Attachments and MailOthers both rely on that. The
// pointer leads into the static table, so it stays valid.
static const std::pair<int32_t, GoodsKind>* FindMailed(GoodsKind kind) {
  const auto* mailed = std::ranges::find(kMailed, kind, &std::pair<int32_t, GoodsKind>::second);
  return mailed == std::end(kMailed) ? nullptr : mailed;
}

Str Attachments(const Goods& goods) {
  MailBase mail;
  for (const Good& good : goods) {
    // Mails hold 32-bit counts, so the count is capped before the cast: 5,000,000,000 is sent as
    // 2,147,483,647.
    const auto count = static_cast<int32_t>(std::min<int64_t>(good.Count, INT32_MAX));
    if (const auto* mailed = FindMailed(good.Kind); mailed && count > 0)
      mail.AttachList.Add(IsAmount(good.Kind) ? MailUtil::CreateMailAttached(mailed->first, count, 0)
                                              : MailUtil::CreateMailAttached(mailed->first, good.ClassId, count));
  }
  return MailUtil::AttachFormattingByDatabase(mail);
}

bool Brings(Account& account, const GameData& data, const Goods& goods) {
  const FamilyLoadInfo& family = account.Family;
  // Changes nothing and measures each good against the account as it stands, not against the other
  // goods in the list. One good that would come is enough.
  return std::ranges::any_of(goods, [&](const Good& good) {
    const auto isNew = [&](const auto& list, auto id) { return std::ranges::find(list, good.ClassId, id) == list.end(); };
    if (good.Count < 1) return false;
    if (good.Kind == CraftCategory) return isNew(family.CraftCategories, &DbCraftInfo::CraftCategory);
    if (good.Kind == Companion) return isNew(family.FamilyCompanions, &DbCompanionInfo::ClassId);
    if (good.Kind == CharacterTitle) return !account.Progress.Titles.Contains(good.ClassId);
    // Both 0, a new partner, and a positive item id in his place count as something that comes.
    if (good.Kind == Fellow || good.Kind == Vidaru) return InPlaceOf(account, data, good) >= 0;
    if (good.Kind != Unlock) return true;
    const Row* unlock = data.Find("Unlock", good.ClassId);
    // Asks by class name because GiveOne stores an unlock as a property under that name. An id
    // without a row brings nothing, just as GiveOne skips it.
    return unlock && !family.Props.contains(unlock->ClassName);
  });
}

Dict<uint64_t, int32_t> Given::UpdatedCounts() const {
  Dict<uint64_t, int32_t> counts{empty};
  for (const DbItemObject& item : UpdatedItems) counts.Set(item.Guid, item.StackCount());
  return counts;
}

// Copied so that later changes to the account don't reach into the answer. Null as long as the
// family has no cash record; GiveOne creates one.
Ref<ServiceCommon::CashSimpleInfo> CashOf(const Account& account) {
  const auto& cash = account.Family.CurrentCash;
  return cash ? Ref<ServiceCommon::CashSimpleInfo>::New(*cash) : nullptr;
}

void WebGameServer::GiveItem(Account& account, int32_t classId, int64_t count, Account::PcLoadInfo* receiver, Given& given) {
  const auto number = static_cast<int32_t>(std::min<int64_t>(count, INT32_MAX));
  Seq<DbItemObject> updated{empty};
  // With a receiver the items go straight to that character and updated stays empty, so the loop
  // below has nothing to do. Without one, Gain finds the place and reports stacks that grew.
  if (receiver)
    AddStacks(receiver->Items, classId, number, given.CreatedItems);
  else
    Gain(account, classId, number, given.CreatedItems, updated);
  for (const DbItemObject& item : updated) {
    // A stack that is new itself may have grown.
    DbItemObject* created = Find(given.CreatedItems, item.Guid, &DbItemObject::Guid);
    (created ? *created : FindOrAdd(given.UpdatedItems, item.Guid, &DbItemObject::Guid)) = item;
  }
  given.ItemCounts.Edit()[classId] += number;
  if (const int32_t recipes = LearnFrom(account, options_.Data, classId)) given.Recipes.Add(recipes);
}

void WebGameServer::GiveOne(Account& account, const Good& good, Account::PcLoadInfo* receiver, Given& given) {
  FamilyLoadInfo& family = account.Family;
  const GameData& data = options_.Data;
  const Row* row = IsAmount(good.Kind) || good.Kind == FamilyProperty ? nullptr : data.Find(EnumName(good.Kind), good.ClassId);
  const int32_t id = good.ClassId;
  // Must come before the switch, since TP and BonusTP write through this pointer.
  if (!family.CurrentCash) family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New();
  switch (good.Kind) {
    case Item:
      return GiveItem(account, id, good.Count, receiver, given);
    case FamilyItem:
      return GiveFamilyItem(account, id, good.Count, given);
    case Furniture:
      return AddFurniture(account, id, static_cast<int32_t>(std::min<int64_t>(good.Count, INT32_MAX)), given.Furniture);
    case CraftCategory:
      if (Find(family.CraftCategories, id, &DbCraftInfo::CraftCategory)) return;
      family.CraftCategories.Add({id});
      given.Recipes.Add(id);
      return;
    case Unlock:
      if (!row) return;
      family.Props.Set(row->ClassName, 1);
      given.Unlocks.Add(id);
      return;
    case CharacterTitle:
      if (account.Progress.Titles.Contains(id)) return;
      account.Progress.Titles.Add(id);
      given.Titles.Add(id);
      return;
    case Fellow:
    case Vidaru: {
      // Decided before anything is added, because once the partner is in the list he counts as one
      // whom the family has.
      const int32_t instead = InPlaceOf(account, data, good);
      if (instead > 0) return GiveFamilyItem(account, instead, good.Count, given);
      if (instead < 0) return;
      if (good.Kind == Fellow)
        given.Fellows.Add(family.FamilyFellows.Add({.ClassId = id, .Level = 1, .Rank = 1, .Stamina = MaxStaminaOf(row)}));
      else
        given.Vidarus.Add(family.FamilyVidarus.Add({.ClassId = id, .Rank = 1}));
      // Of two alike the family has the second one already.
      if (good.Count > 1) GiveOne(account, {.Kind = good.Kind, .ClassId = id, .Count = good.Count - 1}, receiver, given);
      return;
    }
    case Companion: {
      // Leaving early keeps the level of a companion whom the family has; the lines below would
      // set it back to 1.
      if (Find(family.FamilyCompanions, id, &DbCompanionInfo::ClassId)) return;
      DbCompanionInfo& joined = FindOrAdd(family.FamilyCompanions, id, &DbCompanionInfo::ClassId);
      joined.Level = 1;
      given.Companions.Add(joined);
      return;
    }
    case FamilyBuff:
      given.FamilyBuffs.Add(GiveFamilyBuff(account, id, kMonth * static_cast<double>(good.Count)));
      return;
    case FamilyProperty:
      // Replaces the value instead of adding to it, and leaves no trace in Given.
      family.Props.Set(good.Name, static_cast<int32_t>(good.Count));
      return;
    case GameMoney:
      return Raise(family.CurrentGameMoney, good.Count, given.GameMoney);
    case TP:
      return Raise(family.CurrentCash->TP, good.Count, given.TP);
    case BonusTP:
      return Raise(family.CurrentCash->BonusTP, good.Count, given.BonusTP);
    case FamilyPoint:
      return Raise(family.Exp, good.Count, given.FamilyPoint);
    case RestPoint:
      // Rest points have a limit of their own. What doesn't fit under it is lost and isn't counted
      // in Given either.
      return Raise(family.RestPoint, good.Count, given.RestPoint, ServiceCommon::RestPoints::Most);
    case Exp:
    case JobExp: {
      const auto exp = static_cast<int32_t>(std::min<int64_t>(good.Count, INT32_MAX));
      if (good.Kind == Exp)
        GainExp(account, data, exp), given.Exp += exp;
      else
        GainJobExp(account, data, exp), given.JobExp += exp;
      return;
    }
  }
}

Given WebGameServer::Give(Account& account, const Goods& goods, PcLoadInfo* receiver) {
  Given given;
  // Raise depends on this check for gains that aren't negative. Properties are let through with
  // any Count, as theirs is a value and may well be 0.
  for (const Good& good : goods)
    if (good.Count > 0 || good.Kind == FamilyProperty) GiveOne(account, good, receiver, given);
  return given;
}

Goods WebGameServer::MailOthers(Account& account, const Goods& goods, std::initializer_list<GoodsKind> answered, std::string_view title) {
  Goods told, mailed;
  // Goes back to the caller if its answer can show the kind or no mail can carry it. With Item as
  // the answered kind, money is mailed, while an item and a fellow are returned.
  for (const Good& good : goods)
    (std::ranges::find(answered, good.Kind) != answered.end() || !FindMailed(good.Kind) ? told : mailed).push_back(good);
  if (!mailed.empty()) {
    StoredMail mail;
    mail.Sender = MailUtil::ESender::System;
    mail.Title = title;
    mail.attach = Attachments(mailed);
    SendMail(account, mail);
  }
  return told;
}

}  // namespace LocalServices
