#include <gtest/gtest.h>

#include "tests/support/LogLines.h"
#include "tests/zone/Ai/Mind.h"
#include "zone/Ai/FocNpcGimmick.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

struct Gimmicks : testing::Test {
  Mind mind;
  FieldObject& wolf = mind.Wolf;

  Gimmicks() {
    mind.Data.Add(R"xml(<idspace id="NpcGimmick">
      <class ClassId="1" ClassName="rage" GimmickType="buff" BuffName="AttackUp" ApplyType="Force" ActivateCondition_HP="LT:50"/>
      <class ClassId="2" ClassName="once" GimmickType="buff" BuffName="AttackUp" ApplyType="Force" GimmickActivationCount="1"/>
      <class ClassId="3" ClassName="pack" GimmickType="summon" SummonNpcName="{test_boar,test_slime}" SummonLevel="{4,5}" SummonAnchorPos="{l:(3,0),w:(-6,-6)}"
        AttackToPos="{l:(0,2),w:(7,7)}" ActivateCondition_SummonDelay="{3,3}" GimmickActivationCount="{1,1}" SummonDeadEvent_HP="{sub:30,plus:10}"
        ActivateCondition_TargetName="{(false:test_herb)(false:test_herb)}"/>
      <class ClassId="4" ClassName="short" GimmickType="summon" SummonNpcName="{test_boar,test_slime}" SummonLevel="{4}"/>
      <class ClassId="5" ClassName="bomb" GimmickType="timer" ActiveTime="2" RemoveFieldObject="true"/>
      <class ClassId="6" ClassName="odd" GimmickType="Buff"/></idspace>)xml");
  }
  // Gives the wolf these gimmicks, as if its row named them.
  FocNpcGimmick& Give(const char* names) {
    wolf.Set("NpcGimmick", names);
    auto& gimmicks = wolf.AddComp<FocNpcGimmick>();
    gimmicks.FOCreated();
    gimmicks.HandleMsg(mind.Map.get(), ServerMsg::enteredMap, nullptr);
    return gimmicks;
  }
  FieldObject* Find(std::string_view name) {
    for (const auto& fo : mind.Map->Objects())
      if (fo->ClassName() == name) return fo.get();
    return nullptr;
  }
};

TEST_F(Gimmicks, GiveABuffWhileTheNpcIsWeak) {
  Give("{rage}");
  wolf.HP(50);
  mind.Run(0.3);
  EXPECT_FALSE(wolf.HasBuff("AttackUp"));
  for (int i = 0; i < 2; ++i) {
    wolf.HP(49);
    mind.Run(0.3);
    EXPECT_TRUE(wolf.HasBuff("AttackUp"));
    Scripting::BuffHelper::TryRemove(&wolf, "AttackUp");
  }
}

TEST_F(Gimmicks, EndAfterTheirLastUse) {
  Give("{once}");
  mind.Run(0.3);
  EXPECT_TRUE(wolf.HasBuff("AttackUp"));
  Scripting::BuffHelper::TryRemove(&wolf, "AttackUp");
  mind.Run(0.3);
  EXPECT_FALSE(wolf.HasBuff("AttackUp"));
}

TEST_F(Gimmicks, SummonOthers) {
  EXPECT_TRUE(Give("{pack}").IsTargetEvent());
  FieldObject& herb = mind.Add("CollectingResource", "test_herb", {9, 9});
  mind.Run(4);
  EXPECT_FALSE(Find("test_boar"));
  mind.Map->RemoveFieldObject(&herb);
  mind.Run(0.3);
  FieldObject* boar = Find("test_boar");
  ASSERT_TRUE(boar);
  EXPECT_EQ(boar->Level(), 4);
  EXPECT_NEAR(boar->Position().DistanceTo(wolf.Position() + Vec2(3, 0)), 0, 0.1);
  EXPECT_EQ(boar->GetInt("OwnerHandle"), wolf.Handle());
  EXPECT_EQ(boar->GetString("PatrolPoint"), Format("{{{0}}}", (wolf.Position() + Vec2(0, 2)).ToXmlString()));
  EXPECT_FALSE(Find("test_slime"));
  mind.Run(3);
  ASSERT_TRUE(Find("test_slime"));

  wolf.HP(60);
  mind.Map->RemoveFieldObject(boar);
  mind.Run(0.1);
  EXPECT_NEAR(wolf.HP(), 30, 1);
  mind.Map->RemoveFieldObject(Find("test_slime"));
  mind.Run(0.1);
  EXPECT_NEAR(wolf.HP(), 40, 1);
}

TEST_F(Gimmicks, CallNobodyForTheDead) {
  Give("{pack}");
  wolf.HP(0);
  mind.Run(4);
  EXPECT_FALSE(Find("test_boar"));
}

TEST_F(Gimmicks, TakeTheirSummonsWithThem) {
  Give("{pack}");
  mind.Run(4);
  FieldObject* boar = Find("test_boar");
  ASSERT_TRUE(boar);
  mind.Map->RemoveFieldObject(&wolf);
  mind.Run(0.3);
  EXPECT_FALSE(boar->IsAlive());
}

TEST_F(Gimmicks, KillTheNpcInTime) {
  Give("{bomb}");
  mind.Run(1.8);
  EXPECT_TRUE(wolf.IsAlive());
  mind.Run(0.5);
  EXPECT_FALSE(wolf.IsAlive());
}

TEST_F(Gimmicks, AreLeftOutIfTheirRowIsWrong) {
  LogLines log;
  Give("{short,odd,missing,once}");
  mind.Run(0.3);
  EXPECT_TRUE(wolf.HasBuff("AttackUp"));
  const std::string text = log.Take();
  for (const char* part : {"E FocNpcGimmick: short", "ClassName(odd).GimmickType(Buff)", "ClassName(missing)"})
    EXPECT_NE(text.find(part), std::string::npos) << text;
}

}  // namespace
