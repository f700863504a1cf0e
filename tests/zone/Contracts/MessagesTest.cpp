#include <gtest/gtest.h>

#include "base/Errors.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"

using namespace ZoneServerLib;
using IES::As;

TEST(Messages, KnowWhatTheyAre) {
  HitMessage hit;
  const Ptr<MessageBase> body = &hit;
  EXPECT_EQ(As<HitMessage>(body).get(), &hit);
  EXPECT_EQ(As<DamageMessage>(body).get(), &hit);
  EXPECT_FALSE(As<DOTMessage>(body));
  EXPECT_FALSE(As<HitMessage>(Ptr<MessageBase>()));
  EXPECT_THROW(As<DOTMessage>(body)->damage = 1, NullError);

  // A copy has only the declared type's members.
  DamageMessage part = hit;
  EXPECT_FALSE(As<HitMessage>(&part));
  part = hit;
  EXPECT_TRUE(As<DamageMessage>(&part));
  EXPECT_FALSE(As<HitMessage>(&part));

  hit.KbMsg = Ref<KnockbackMessage_Location>::New();
  EXPECT_TRUE(As<KnockbackMessage_Location>(hit.KbMsg));
  EXPECT_FALSE(As<KnockbackMessage_Direction>(hit.KbMsg));
}

TEST(Messages, HandlersChangeTheSendersBody) {
  HitMessage hit;
  hit.damage = 10;
  auto handler = [](std::string_view msgId, Ptr<MessageBase> msgBody) {
    if (msgId == Scripting::ApplyMsg::TakeDamage) As<DamageMessage>(msgBody)->damage *= 2;
  };
  handler("Attack", &hit);
  handler("TakeDamage", &hit);
  EXPECT_EQ(hit.damage, 20);
}

TEST(Messages, HitsNameTheirBuffElseTheirSkill) {
  HitMessage hit;
  EXPECT_EQ(hit.ToString(), "Unknown HitMessage");
  hit.SkillType = GameCommon::ESkillType::NormalAttack;
  hit.SkillName = "Slash";
  EXPECT_EQ(hit.ToString(), "NormalAttack.Slash");
  hit.buffType = "Debuff";
  hit.buffName = "Bleeding";
  EXPECT_EQ(hit.ToString(), "Debuff.Bleeding");
}

TEST(Messages, HitResultsReadTheirFlags) {
  HitMessageResult result;
  result.HitType = GameCommon::HitType::CRITICAL | GameCommon::HitType::DEAD;
  EXPECT_TRUE(result.IsCRITICAL() && result.IsDEAD());
  EXPECT_FALSE(result.IsDodge() || result.IsBlocking());
}
