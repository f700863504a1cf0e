// The answers and the memory of the stand-in for the web game service, request by
// request: just enough to log in, enter the world, and find it again as it was left.
#include "services/LocalServices/Rules.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTable.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/PureFormula/Pure.h"
#include "rules/PureFormula/SkinTone.h"
#include "services/LocalServices/HomeRules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
namespace TextChecker = ServiceCommon::TextChecker;

namespace {

SimplePcLoadInfo Summary(const PcLoadInfo& character) {
  SimplePcLoadInfo summary;
  // The assignment takes over just the part that both types share through CharInfoWithCT; what
  // PcLoadInfo has beyond it stays out of the summary.
  static_cast<CharInfoWithCT&>(summary) = character;
  // Items that aren't worn are left out, so the client learns of a hero's looks here but not of
  // his bags.
  for (const DbItemObject& item : character.Items)
    if (item.IsEquipped) summary.EquippedItemInventory.Add({item.Slot, Ref<DbItemObject>::New(item)});
  return summary;
}

// Takes the account as mutable because CountDeletions runs on it first; the list has to be built
// after that to show its outcome.
Seq<SimplePcLoadInfo> Summaries(Account& account) {
  CountDeletions(account);
  Seq<SimplePcLoadInfo> all(empty);
  for (const PcLoadInfo& character : account.Characters)
    all.Add(Summary(character)).IsRepresent = character.Guid == Representative(account);
  return all;
}

// The family's quest wiki, which the client gets at the login.
Dict<int32_t, int32_t> QuestWiki(const Account& account) {
  // The first entry of the category counts. A family without one gets an empty dictionary.
  for (const PlayWikiData& known : account.Family.WikiList)
    if (known.CategoryId == ServiceCommon::EPlayWikiCategory::QuestWiki) return known.PagePerBits;
  return empty;
}

// Builds the answer from the account as it stands and brings nothing up to date but the deletions,
// through Summaries. Whatever else has to be current, such as rested fellows, must be settled by
// the caller beforehand.
FamilyLoginResponse Login(Account& account) {
  FamilyLoginResponse answer;
  const FamilyLoadInfo& family = account.Family;
  answer.IsHad = family.Uid != 0;
  // Without a family, Info stays unset, so callers have to look at IsHad before they touch it.
  if (!answer.IsHad) return answer;
  answer.Info = Ref<FamilyLoadResponse>::New();
  FamilyLoadResponse& info = *answer.Info;
  info.AccountName = family.UserName;
  info.Guid = family.Uid;
  info.FamilyName = family.FamilyName;
  info.FamilyPoint = static_cast<uint64_t>(family.Exp);
  info.CurrentCash = family.CurrentCash;
  info.MaxCharSlot = family.MaxCharSlot;
  info.RestPoint = family.RestPoint;
  info.Props = family.Props;
  info.Characters = Summaries(account);
  // Depends on the IsRepresent marks that Summaries has just set. If no hero bears one,
  // RepresentChar stays unset.
  for (const SimplePcLoadInfo& hero : info.Characters)
    if (hero.IsRepresent)
      info.RepresentChar = Ref<Models::FamilyRepresentChar>::New(Models::FamilyRepresentChar{hero.Name, hero.Level, hero.JobId});
  info.Fellows = family.FamilyFellows;
  info.DungeonFees = account.Progress.DungeonFees;
  info.Titles = account.Progress.Titles;
  info.FamilyBlockList = account.Ties.Blocked;
  info.Vidarus = family.FamilyVidarus;
  info.Unlocks = family.Unlocks;
  info.FamilyStorage = family.FamilyStorage;
  info.FamilyStorageDisplaySlots = family.FamilyStorageDisplaySlots;
  info.Furniture = FurnitureOf(account);
  info.FurnitureShopPurchaseCounts = account.Progress.FurniturePackages;
  info.BarrackPartnerBatch = account.Progress.Partners;
  info.QuestWiki = QuestWiki(account);
  info.BattlePassList = account.Progress.BattlePasses;
  for (const DbFamilyItem& item : family.FamilyItems) info.Items.Set(item.ClassId, item.StackCount);
  return answer;
}

// The look that was chosen for a new hero.
Str LookOf(const GameData& data, const CharacterCreate& request) {
  // Gender 1 is male and any other number female; the word has to match the SubCategory column.
  const std::string_view sex = request.Gender == 1 ? "Male" : "Female";
  // Finds the entry at a position that counts from 0 among the rows open to this sex, that is,
  // those with its SubCategory or with none. The index goes down on such rows alone: with index 2,
  // two fitting rows are passed and the third is taken, however many rows of the other sex lie
  // between. An index past the end, or a negative one, gives empty text.
  const auto chosen = [&](std::string_view category, std::string_view column, int32_t index) {
    for (const GameData::Row* row : data.OfCategory("CustomizeDefault", category))
      if ((row->SubCategory.empty() || row->SubCategory == sex) && index-- == 0) return row->Text(column);
    return std::string_view();
  };
  const Util::Vec3 skin = PureFormula::SkinTone::ColorizeOf(request.SkinIndex);
  // Hair and its color go into one field, parted by a colon.
  const Str hair =
      Format("{0}:{1}", chosen("Hair", "HairName", request.HairIndex), chosen("HairColor", "HairColorName", request.HairColorIndex));
  return Models::CustomizeInfo::ToRawString(request.Version, hair, Format("{0:F2}", skin.X), Format("{0:F2}", skin.Y),
                                            Format("{0:F2}", skin.Z), chosen("Eyebrow", "EyebrowName", request.EyebrowIndex),
                                            Format("{0}", request.VoiceIndex), "");
}

// Times are kept as UTC ticks, so they can be subtracted from each other and compared with
// RefreshTimeTicks directly.
int64_t Now() { return DateTime::UtcNow().Ticks(); }

}  // namespace

// Gives the hero's current earnings to read or add to, and begins a new period when there is none
// yet (age -1), when the old one has outlasted RefreshTimeTicks, or when it starts in the future.
// Renewal replaces the whole record, so callers should ask again for each change rather than hold
// on to the reference.
LocalRewardsInfo& EarningsOf(PcLoadInfo& player) {
  auto& earned = player.LocalRewards;
  const int64_t age = earned ? Now() - earned->StartTime : -1;
  // One from the future began while the clock was ahead.
  if (age < 0 || age > PureFormula::LocalRewardsLimitation::RefreshTimeTicks)
    earned = Ref<LocalRewardsInfo>::New(LocalRewardsInfo{.StartTime = Now()});
  return *earned;
}

void CountFound(PcLoadInfo& player, const GameData& data, int32_t itemClassId, int32_t count) {
  const auto item = data.Table("Item").TryGet(itemClassId);
  const Str kind = item ? PureFormula::LocalRewardsLimitation::GetItemType(*item) : Str();
  // Leaves before EarningsOf, so an unknown item, one without a kind or a count below 1 doesn't
  // begin a new period.
  if (kind.empty() || count <= 0) return;
  LocalRewardsInfo& earned = EarningsOf(player);
  (kind == "Equip_Item" ? earned.EquipItem : kind == "Material_Rare" ? earned.MaterialRare : earned.MaterialNormal) += count;
}

// Gives one entry per piece, so two pieces of the same class bring two. A piece brings nothing
// while its Guid is among the FurnitureUpgrades, nor if its class or level has no row, or its
// class no PossessOption.
Seq<PremiumFurniture> BonusesOf(const Account& account, const GameData& data) {
  Seq<PremiumFurniture> bonuses{empty};
  for (const BarrackFurniture& piece : account.Progress.Furniture) {
    const auto *row = data.Find("Furniture", piece.ClassId), *level = FurnitureLevelOf(data, piece);
    if (!row || !level || row->Text("PossessOption").empty() || account.Progress.FurnitureUpgrades.contains(piece.Guid)) continue;
    double value = 0;
    TryParse(level->Text("PossessOptionPerLevel"), value);
    bonuses.Add({piece.ClassId, row->Text("PossessOption"), value});
  }
  return bonuses;
}

// Leaves the rules of length and form to the shared validator and adds the words of TextFilter to
// them. A word counts wherever it stands in the name and in either case: "bad" would also bar
// "Sinbad".
TextChecker::EErrorCode CheckName(const GameData& data, TextChecker::ELengthType type, const Str& name) {
  const auto forbidden = [&data](std::string_view text) {
    const std::string upper = ToUpper(text);
    // Empty words have to be passed over, as any text contains the empty one and every name would
    // be refused.
    for (const auto* row : data.All("TextFilter"))
      if (const auto word = row->Text("Text"); !word.empty() && Contains(upper, ToUpper(word))) return Str(word);
    return Str("");
  };
  return TextChecker::ValidateWith(type, name, forbidden).ErrorCode;
}

// Null both when the family doesn't hold the token and when the FamilyBuff table has no row for
// it, so callers must test the result.
Ptr<const IES::IESClass> TokenOf(const Account& account, const GameData& data) {
  using PureFormula::PackageUtil::FamilyBuff::Token;
  const auto& buffs = account.Family.FamilyBuffList;
  const bool isHeld = std::ranges::find(buffs, Token, &FamilyBuffData::ClassId) != buffs.end();
  return isHeld ? data.Table("FamilyBuff").TryGet(Token) : nullptr;
}

// Each CraftCategory names in Value the item that teaches it. The first category that belongs to
// this item and isn't known yet is added, and its id returned; 0 means that there was nothing to
// learn. An item that teaches two categories therefore takes two calls.
int32_t LearnFrom(Account& account, const GameData& data, int32_t itemClassId) {
  for (const auto* category : data.All("CraftCategory")) {
    const auto* teacher = data.Find("Item", category->Text("Value"));
    if (!teacher || teacher->ClassId != itemClassId || Find(account.Family.CraftCategories, category->ClassId, &DbCraftInfo::CraftCategory))
      continue;
    account.Family.CraftCategories.Add({category->ClassId});
    return category->ClassId;
  }
  return 0;
}

// Row N of Exp holds the total at which level N is left behind. With 100, 300 and 600 in rows 1 to
// 3 and a fourth row after them, 300 points pass rows 1 and 2 and give level 3. The check for
// level + 2 ends the climb one level below the last row, here at 3. Rows must run from 1 without
// gaps, since row N is read once row N + 2 is found.
int32_t LevelOf(const GameData& data, std::string_view column, int64_t exp) {
  int32_t level = 1;
  while (data.Find("Exp", level + 2) && data.Find("Exp", level)->Int(column) <= exp) ++level;
  return level;
}

Str GradeOf(const GameData::Row& item) { return Format("Grade{0}", item.Int("Grade", 1)); }
std::string_view CategoryOf(const GameData::Row& item) { return PureFormula::ItemUtil::ConvertToCategory(item.Text("Group")); }

// Adds up to a limit but never takes away what is already above it. With a limit of 100, 95 + 10
// gives 100, while 120 + 10 stays at 120. A limit of 0 or less means none.
int64_t Grow(int64_t exp, int64_t gain, int64_t most) { return most > 0 ? std::min(exp + gain, std::max(exp, most)) : exp + gain; }

// Adds to the hero in play, up to MaxExp, and returns his new total rather than the gain.
int64_t GainExp(Account& account, const GameData& data, int32_t exp) {
  PcLoadInfo& player = account.Player();
  player.Exp = Grow(player.Exp, exp, PureFormula::IESCache::PlayerCache(&data.Table("Exp"), &data.Table("MaxLevelLimit")).MaxExp);
  // The level follows from the total but is never lowered, so a hero whose level is ahead of his
  // points keeps it.
  player.Level = std::max(player.Level, LevelOf(data, "CharExp", player.Exp));
  return player.Exp;
}

// Like GainExp, but the limit comes from the job's own highest level and tier, taken as 30 and 1
// where the row lacks them.
int32_t GainJobExp(Account& account, const GameData& data, int32_t exp) {
  PcLoadInfo& player = account.Player();
  const auto* row = data.Find("Job", player.JobId);
  // A job without a row gives 0, which Grow takes as no limit.
  const int32_t most = row ? PureFormula::Pure::CalcJobExp(&data.Table("Exp"), row->Int("JobMaxLevel", 30), row->Int("JobTier", 1)) : 0;
  player.JobExp = static_cast<int32_t>(Grow(player.JobExp, exp, most));
  // The points are kept twice, on the hero and among the Props of his job. Both have to change
  // together, or they would disagree.
  if (auto* job = Find(player.Jobs, player.JobId, &DbJobObject::ClassId)) job->Props.Set("JobExp", player.JobExp);
  return player.JobExp;
}

void WebGameServer::AddLoginRules() {
  // The handlers below hold copies of this lambda, because they are called after AddLoginRules has
  // returned and its locals are gone.
  const auto login = [this](std::string_view name) {
    AccountLoginResponse answer;
    // The name travels in the token itself, behind TokenPrefix; nothing is stored for the login
    // here.
    answer.AccessToken = Format("{0}{1}", TokenPrefix, name);
    answer.MarketUrl = Url();
    answer.ChattingUrl = chat_.Address();
    return answer;
  };
  // These accounts have a number, wyqsn, which serves as the name. A request without
  // WyqAccountInfo logs in under an empty one.
  const auto lumo = [login](Account&, const AccountRequestLumo& request) {
    return login(request.WyqAccountInfo ? Format("{0}", request.WyqAccountInfo->wyqsn) : "");
  };
  On<AccountLogin>([login](Account&, const AccountLogin& request) { return login(request.AccountName); });
  On<AccountReLogin>([login](Account&, const AccountReLogin& request) { return login(request.AccountName); });
  On<AccountLoginLumo>(lumo);
  On<AccountReLoginLumo>(lumo);

  On<FamilyLogin>([this](Account& account, const FamilyLogin&) {
    // An account without a family gets no mails yet; FamilyCreate sends the first ones once there
    // is a family.
    if (account.Family.Uid) SendDailyMails(account);
    // Must come before Login, which copies the fellows into the answer.
    RestFellows(account, options_.Data);
    FamilyLoginResponse answer = Login(account);
    // Info is unset in this case, and the lines below write into it.
    if (!answer.IsHad) return answer;
    if (const StoredGuild* guild = GuildOf(account.Family.FamilyName)) answer.Info->Guild = *guild;
    answer.Info->Asset = Ref<Models::FamilyAsset>::New(account.Membership.Asset);
    return answer;
  });
  // Checks everything before it changes the account, so a refusal leaves no half-made family. The
  // first reason found is the one reported: an existing family, then the name's form, then a name
  // in use.
  On<FamilyCreate>([this](Account& account, const FamilyCreate& request) {
    using enum FamilyCreateResponse::ErrorCode;
    FamilyCreateResponse answer;
    const auto name = CheckName(options_.Data, TextChecker::ELengthType::Family, request.FamilyName);
    answer.NameChecker = static_cast<int32_t>(name);
    answer.Error = account.Family.Uid ? AlreadyFamily : name != TextChecker::EErrorCode::Ok ? InvalidName : Ok;
    // Accounts that have no family yet are skipped by their Uid of 0.
    for (auto& [name, other] : state_.Accounts)
      if (answer.Error == Ok && other.Family.Uid && other.Family.FamilyName == request.FamilyName) answer.Error = DuplicateName;
    // The families that FindOther knows aren't among the accounts, so their names need a search of
    // their own.
    if (answer.Error == Ok && FindOther(request.FamilyName)) answer.Error = DuplicateName;
    if (answer.Error != Ok) return answer;
    FamilyLoadInfo& family = account.Family;
    // The preset is decoded over these values, so it can replace them. Uid and FamilyName are set
    // further down, where the preset can't overrule them.
    family.MaxCharSlot = 4;
    family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New();
    Json::Decode(options_.Family, family);
    // The preset is the same for all families, so its items need Guids of their own in each.
    for (DbItemObject& item : family.FamilyStorage.Edit()) item.Guid = NextGuid();
    // Rows that name furniture without an entry in the Furniture table are skipped.
    for (const auto* row : options_.Data.All("LocalFurniture"))
      if (const auto* furniture = options_.Data.Find("Furniture", row->Text("Furniture"))) {
        BarrackFurniture& piece = account.Progress.Furniture.Add({});
        piece.Guid = NextGuid();
        piece.ClassId = furniture->ClassId;
        piece.Location = "barrack";
        piece.X = row->Int("X"), piece.Y = row->Int("Y"), piece.Place = row->Int("Place"), piece.Direction = row->Int("Direction");
      }
    // From here on the account counts as having a family. It has to be set before Login below,
    // which would otherwise answer that there is none.
    family.Uid = NextGuid();
    family.FamilyName = request.FamilyName;
    if (const auto* title = options_.Data.Find("CharacterTitle", "Newcomer")) account.Progress.Titles.Add(title->ClassId);
    // The new family has to exist by now, but both calls come before the answer is made, so that
    // it can show what they change.
    MeetOthers(account);
    SendDailyMails(account);
    answer.LoginResponse = Ref<FamilyLoginResponse>::New(Login(account));
    return answer;
  });
  // A smaller form of the login answer for a family that comes back from the zone. Fellows are
  // rested first here too, since the answer copies them.
  On<FamilyLoadByReturnBarrack>([this](Account& account, const FamilyLoadByReturnBarrack&) {
    RestFellows(account, options_.Data);
    const FamilyLoadInfo& family = account.Family;
    FamilyLoadByReturnBarrack::Response answer;
    answer.Guid = family.Uid;
    answer.Props = family.Props;
    answer.Characters = Summaries(account);
    answer.Fellows = family.FamilyFellows;
    answer.DungeonFees = account.Progress.DungeonFees;
    answer.Unlocks = family.Unlocks;
    answer.FamilyStorage = family.FamilyStorage;
    answer.FamilyStorageDisplaySlots = family.FamilyStorageDisplaySlots;
    answer.Furniture = FurnitureOf(account);
    answer.FurnitureShopPurchaseCounts = account.Progress.FurniturePackages;
    answer.QuestWiki = QuestWiki(account);
    return answer;
  });
  // Stores any key as it comes; a later value for the same key takes the place of the earlier one.
  On<FamilyPropertyUpdateRequest>([](Account& account, const FamilyPropertyUpdateRequest& request) {
    account.Family.Props.Set(request.Key, request.Value);
    return FamilyPropertyUpdateRequest::Response{true};
  });

  On<CharacterCreate>([this](Account& account, const CharacterCreate& request) {
    using enum CharacterCreate::Response::ErrorCode;
    CharacterCreate::Response answer;
    // Names are compared within this account alone. A hero marked as deleted still holds his name
    // and slot for as long as he is in the list.
    const bool isTaken = Find(account.Characters, request.Name, &PcLoadInfo::Name);
    const auto name =
        isTaken ? TextChecker::EErrorCode::Duplicate : CheckName(options_.Data, TextChecker::ELengthType::Character, request.Name);
    answer.NameChecker = static_cast<int32_t>(name);
    // The first reason that fits is reported, so a used slot hides a bad name, though NameChecker
    // still tells of it. With MaxCharSlot 4, slots 0 to 3 are allowed. If the PC table is empty,
    // any PcId passes.
    answer.Error = Find(account.Characters, request.Slot, &PcLoadInfo::Slot)                     ? NotEmptySlot
                   : name != TextChecker::EErrorCode::Ok                                         ? InvalidName
                   : request.Slot < 0 || request.Slot >= account.Family.MaxCharSlot              ? ShortageSlot
                   : !options_.Data.All("PC").empty() && !options_.Data.Find("PC", request.PcId) ? InvalidData
                                                                                                 : Ok;
    if (answer.Error != Ok) return answer;
    // A class without a prepared hero starts from a blank one, and the lines below supply what he
    // can't do without.
    const PcLoadInfo* start = Find(newCharacters_, request.PcId, &PcLoadInfo::ClassId);
    // The reference is to the hero in the account's list, so all that follows is written straight
    // into it.
    PcLoadInfo& character = account.Characters.Add(start ? *start : PcLoadInfo());
    character.Guid = NextGuid();
    character.Name = request.Name;
    character.ClassId = request.PcId;
    character.Slot = request.Slot;
    character.Gender = request.Gender;
    if (request.Version) character.Customize = LookOf(options_.Data, request);  // older clients don't choose
    // Raises a missing level to 1 but leaves a higher one from the prepared hero alone.
    character.Level = std::max(character.Level, 1);
    character.JobLevel = std::max(character.JobLevel, 1);
    if (!character.JobId) character.JobId = 1;
    if (!character.ZoneId) character.ZoneId = 1;
    character.CreateTime = character.LastLoginTime = DateTime::UtcNow();
    if (!character.HpMp) character.HpMp = Ref<CharacterHpMpInfo>::New(CharacterHpMpInfo{100, 100});
    if (!character.Skills) character.Skills = Ref<DbSkillInventory>::New();
    // Items copied from the prepared hero would otherwise share their Guids with every other hero
    // made from him.
    for (DbItemObject& item : character.Items.Edit()) item.Guid = NextGuid();
    // Needs the JobId settled above. JobExp is copied into the job's Props, the second place where
    // GainJobExp keeps it.
    if (character.Jobs.empty()) AddJob(character, NextGuid(), character.JobId).Props.Set("JobExp", character.JobExp);
    AddInnateAbilities(character, options_.Data, character.JobId);
    answer.IsCharCreated = true;
    // Made last, so that it shows the finished hero with the new Guids of his equipment.
    answer.Info = Ref<SimplePcLoadInfo>::New(Summary(character));
    return answer;
  });
  // Finds the hero by name and notes him as Selected. A refusal comes before that, so the earlier
  // choice stands. ZoneId is the one last saved by QueryUpdateCharacterLocation, or the one given
  // at creation.
  On<EnterZoneServer>([](Account& account, const EnterZoneServer& request) {
    EnterZoneByChannelCode::Response answer;
    const PcLoadInfo* character = Find(account.Characters, request.CharName, &PcLoadInfo::Name);
    if (!character || character->Deleted) {
      answer.Error = EnterZoneByChannelCode::Response::ErrorCode::PlayerIsNullOrDelete;
      return answer;
    }
    account.Selected = character->Guid;
    answer.Error = EnterZoneByChannelCode::Response::ErrorCode::Ok;
    answer.ZoneId = character->ZoneId;
    answer.SelectSlot = character->Slot;
    return answer;
  });
  // Hands the zone all it needs at once: the family, its heroes, the bonuses of its furniture and
  // the hero in play.
  On<FamilyLoadToZone>([this](Account& account, const FamilyLoadToZone&) {
    RestFellows(account, options_.Data);
    // Called for its effect alone: an outdated period is renewed before the hero is copied into
    // the answer.
    EarningsOf(account.Player());
    FamilyLoadToZone::Response answer{Ref<FamilyLoadInfo>::New(account.Family)};
    for (const PcLoadInfo& character : account.Characters) answer.Info->PlayerInfos.Add(character);
    answer.Info->FamilyFurnitures = BonusesOf(account, options_.Data);
    answer.Info->Player = Ref<PcLoadInfo>::New(account.Player());
    return answer;
  });
  On<LocalCharacterNotifyEnter>([](Account& account, const LocalCharacterNotifyEnter&) {
    return CharacterNotifyEntering::Response{ServiceCommon::ChannelCodeParser::ParseLocal(account.Player().ZoneId)};
  });
  On<CharacterNotifyLeave>([](Account&, const CharacterNotifyLeave&) { return CharacterNotifyLeave::Response{.Success = true}; });
  On<LocalRewardsReload>(
      [](Account& account, const LocalRewardsReload&) { return LocalRewardsReload::Response{EarningsOf(account.Player())}; });
}

void WebGameServer::AddCommandRules() {
  // Just a list of the command types; its values are never used.
  CommandWrapper wrapper;
  // Takes the types from the wrapper's fields and registers a plain grant for each. The rules
  // below have to come after it, so that they replace the grant for their own commands.
  auto grantAll = [this]<class... Command>(const char*, Ref<Command>&...) {
    (On<Command>([](Account&, const Command&) { return Granted<typename Command::Response>(); }), ...);
  };
  wrapper.fields(grantAll);

  On<QueryAFK>([](Account&, const QueryAFK&) {
    auto answer = Granted<QueryAFK::Response>();
    // The start is taken from this server's clock.
    answer.AfkStartTime = Now();
    return answer;
  });
  On<QueryUpdateFamilyGameMoney>([this](Account& account, const QueryUpdateFamilyGameMoney& command) {
    if (command.AddMoney < 0 && !Pay(account, -int64_t{command.AddMoney}))
      return Refused<QueryUpdateFamilyGameMoney::Response>("not enough money");
    Give(account, {{.Kind = GoodsKind::GameMoney, .Count = command.AddMoney}});
    // Player() needs a hero, hence the test. What is spent doesn't lessen the earnings: +500
    // counts as 500, -200 as 0.
    if (!account.Characters.empty()) EarningsOf(account.Player()).GameMoney += std::max(command.AddMoney, 0);
    auto answer = Granted<QueryUpdateFamilyGameMoney::Response>();
    answer.AddedMoney = command.AddMoney;
    answer.CurMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  // The zone's own sum may lack what was given here meanwhile.
  On<QueryUpdateCharacterExp>([](Account& account, const QueryUpdateCharacterExp& command) {
    // The level is taken as the zone reports it, without the comparison with the Exp table that
    // GainExp makes.
    account.Player().Level = command.Level;
    EarningsOf(account.Player()).Exp += static_cast<int32_t>(std::max<int64_t>(command.AddExp, 0));
    auto answer = Granted<QueryUpdateCharacterExp::Response>();
    answer.AddedExp = command.AddExp;
    // Adds the difference to the sum kept here and answers with the result: with 1000 kept and 50
    // added, both become 1050.
    answer.CurExp = account.Player().Exp += command.AddExp;
    return answer;
  });
  On<QueryUpdateCharacterLocation>([](Account& account, const QueryUpdateCharacterLocation& command) {
    PcLoadInfo& player = account.Player();
    // Zone and position are what brings the hero back to where he was; EnterZoneServer reads this
    // ZoneId.
    player.ZoneId = command.MapId;
    player.PosX = command.X;
    player.PosY = command.Y;
    return Granted<QueryUpdateCharacterLocation::Response>();
  });
  On<QueryUpdateCharacterHpMp>([](Account& account, const QueryUpdateCharacterHpMp& command) {
    account.Player().HpMp = Ref<CharacterHpMpInfo>::New(CharacterHpMpInfo{command.Hp, command.Mp});
    return Granted<QueryUpdateCharacterHpMp::Response>();
  });

  // Buffs that still run when the player leaves.
  On<QuerySaveBuff>([](Account& account, const QuerySaveBuff& command) {
    // The new list replaces the old one whole, so buffs that have ended since the last save
    // disappear.
    account.Player().BuffList = command.BuffList;
    return Granted<QuerySaveBuff::Response>();
  });
  On<QuerySaveSkillCooldown>([](Account& account, const QuerySaveSkillCooldown& command) {
    // Starts from an empty inventory, so a skill that the command doesn't name has no cooldown
    // left.
    auto skills = Ref<DbSkillInventory>::New();
    for (auto& [id, cooldown] : command.CoolDownList) skills->SkillList.Add({id, cooldown});
    account.Player().Skills = skills;
    return Granted<QuerySaveSkillCooldown::Response>();
  });
  On<QuerySaveGroupItemCooldown>([](Account& account, const QuerySaveGroupItemCooldown& command) {
    auto& cooldowns = account.Player().GroupItemCooldowns;
    // Without this, groups would pile up with every save, and cooldowns long over would come back.
    cooldowns.Clear();
    for (auto& [group, cooldown] : command.CoolDownList) cooldowns.Add({group, cooldown});
    return Granted<QuerySaveGroupItemCooldown::Response>();
  });
}

}  // namespace LocalServices
