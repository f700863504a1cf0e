// Names on plates: what they say, which of them the player wants to see, and their colours, which tell friend from foe.
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/AgentFollowHud.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Names.h"
#include "frontend/session/Options.h"

using ClientLib::FieldObject, engine::Color, GameCommon::Relation;

namespace {

constexpr Color kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1}, kYellow{1, .92f, .016f, 1}, kWhite{1, 1, 1, 1};

// "Ann's Kupole", as long as Ann is there.
template <class Object>
Str NameOfSummon(const Object& object, const Str& name) {
  const int32_t summoner = object.GetIntOrDefault("HandleOfSummoner");
  const Str attribute = object.GetStringOrDefault("ObjectAttribute");
  if (summoner <= 0 || (attribute != "vidaru" && attribute != "companion")) return "";
  const auto owner = FieldObjectGenerator::GetAgent(summoner);
  return owner ? Text(1232, owner->Info->Name, name) : name;
}

Str NameOf(const FieldObject& object) {
  if (object.IdSpace() == "PC")
    return Format(object.IsMyPlayer() ? "[c][dec69a]{0}[-]  [fff6e7]{1}[-]" : "[c][67b1fe]{0}[-]  [67d5fe]{1}[-]", object.FamilyName,
                  object.Name);
  if (object.IdSpace() != "Npc") return object.Name;
  if (const Str name = NameOfSummon(object, object.Name); !name.empty()) return name;
  return object.FamilyName.empty() ? object.Name : Str(Format("[fffd79]{0}[-] {1}", object.FamilyName, object.Name));
}

bool IsAlly(Relation relation) {
  const auto allies = IES::IESTableManager::GetClass("RelationGroup", "Ally");
  return allies && allies->GetBoolOrDefault(Sym(EnumName(relation)));
}

}  // namespace

void UIElement_AgentFollowHud::WriteName() {
  if (clientAgent_) {
    const auto& object = *clientAgent_->Info;
    const Str summon = NameOfSummon(object, object.Name());
    return SetLabelText(nameText, summon.empty() ? object.Name() : summon);
  }
  titleName_ = object_->IdSpace() == "Npc" ? object_->GetStringOrDefault("TitleName") : Str("");
  SetLabelText(nameText, NameOf(*object_));
  SetLabelText(GuildNameText, titleName_);
  UpdateGuildEmblem();
}

void UIElement_AgentFollowHud::UpdateShowName() {
  if (clientAgent_) return SetActive(nameText, OptionShowNameSummon() == 1);
  if (!object_ || !isBound_) return;
  const Relation relation = object_->RelationWithPlayer();
  const Str& idspace = object_->IdSpace();
  const bool isNpc = idspace == "Npc", isNeutral = relation == Relation::Neutral;
  const auto show = [this](AgentType type, bool isShown, bool withSecondLine = true) {
    type_ = type;
    SetActive(nameText, isShown);
    if (!withSecondLine) return;
    SetActive(GuildNameText, isShown && !GuildNameText->Text.empty());
    SetActive(texture_GuildEmblem, isShown && !object_->GuildName().empty());
  };
  using enum AgentType;
  if (object_->IsMyPlayer())
    show(My, OptionShowNameMy() == 1);
  else if (relation == Relation::Fellow)
    show(Summon, OptionShowNameSummon() == 1, false);
  else if (isNeutral && idspace == "PC")
    show(Player, OptionShowNamePlayer() == 1);
  else if (isNeutral && isNpc && object_->Faction() == "Fellow")
    show(Summon, OptionShowNameSummon() == 1);
  else if (isNpc && relation == Relation::Enemy)
    show(Monster, isWanted_ || OptionShowNameMonster() == 1);
  else
    show(type_, true, false);
}

// Where teams fight, colours tell their members.
void UIElement_AgentFollowHud::UpdateNameColor() {
  const auto& player = client().Player;
  if (!player || !isBound_) return;
  nameText->Enabled(true);
  if (clientAgent_) {
    nameText->Tint = clientAgent_->Info->OwnerHandle == player->Handle ? MySummonColor : FriendSuppoterColor;
    return UpdateShowName();
  }
  if (!object_) return;
  const Str own = player->Faction(), its = object_->Faction();
  type_ = AgentType::ETC;
  if (own == "RedTeam" || own == "BlueTeam") {
    nameText->Tint = (own == "RedTeam" ? its == "RedTeam" : its != "BlueTeam") ? kRed : kBlue;
  } else if (own == "GoddessSanctum" || own == "DemonSanctum" || own == "HumanSanctum") {
    const auto is = [&](std::string_view side) { return its == Format("{0}Sanctum", side) || its == Format("{0}StructureSanctum", side); };
    nameText->Tint = is("Goddess") ? SanctumGodColor : is("Demon") ? SanctumDemonColor : is("Human") ? SanctumHumanColor : EnemyColor;
  } else {
    UpdateShowName();
    ColorByRelation();
  }
}

void UIElement_AgentFollowHud::ColorByRelation() {
  const Relation relation = object_->RelationWithPlayer();
  const Str& idspace = object_->IdSpace();
  const bool isAlly = IsAlly(relation), isSummon = type_ == AgentType::Summon;
  // Of both lines: a guild has its own colour.
  const auto paint = [this](const Color& color, bool withTitle) {
    nameText->Tint = color;
    if (withTitle && GuildNameText) GuildNameText->Tint = color;
  };
  if (!isAlly && relation == Relation::Enemy) {
    sprite_gauge->Tint = GaugeEnemyColor;
    return paint(EnemyColor, true);
  }
  if (!isAlly && relation != Relation::Neutral) return;
  sprite_gauge->Tint = GaugeFriendColor;
  if (idspace == "Npc") {
    paint(isSummon ? isAlly ? MySummonColor : FriendSuppoterColor : NpcColor, true);
  } else if (idspace == "StaticNpc" && !isAlly) {
    const bool isWarp = object_->Category() == "Warp";
    nameText->Enabled(isWarp || object_->GetBoolOrDefault("UseShadow"));
    paint(isWarp ? kYellow : NpcColor, !isWarp);
  } else if (isAlly) {
    paint(idspace == "StaticNpc" ? NpcColor : type_ == AgentType::My ? MyColor : FriendColor, idspace == "StaticNpc");
  } else {
    paint(idspace == "Item" ? kWhite : idspace == "PC" ? FriendColor : NeutralColor, false);
  }
}

void UIElement_AgentFollowHud::UpdateGuildEmblem() {
  const Str guild = object_->GuildName();
  const bool isShown = (object_->IsMyPlayer() ? OptionShowNameMy() : OptionShowNamePlayer()) == 1;
  SetActive(texture_GuildEmblem, isShown && !guild.empty());
  if (guild.empty()) {
    if (titleName_.empty()) SetLabelText(GuildNameText, "");
    return;
  }
  SetLabelText(GuildNameText, guild);
  SetActive(GuildNameText, isShown);
  GuildNameText->Tint = GuildNameColor;
  SetIcon(texture_GuildEmblem, GetGuildEmblem(object_->GuildEmblemIdx()));
  GameObject& emblem = texture_GuildEmblem->Object();
  emblem.LocalPosition = GuildNameText->Object().LocalPosition + engine::Vector3{-GuildNameText->PrintedSize().x / 2 - 18, 0, 0};
}

void UIElement_AgentFollowHud::Mark(const QuestMarks& marks) {
  if (!object_ || !isBound_ || !agent_ || !agent_->isVisible) return;
  const QuestMark mark = isActive_ ? marks.Of(*object_) : QuestMark();
  isWanted_ = mark.IsCurrent;
  SetActive(questMark, mark.Sprite);
  if (mark.Sprite) questMark->Name = mark.Sprite, questMark->Tint = mark.Tint;
  UpdateShowName();
}
