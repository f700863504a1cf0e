// For each place of the hero's gear, the best that he has, if it is better than what he wears there. A weapon for both hands comes without
// anything for the second one, and of bracelets one is chosen at a time.
#pragma once

#include "base/Seq.h"
#include "client/Account/ItemInstance.h"

Seq<Ref<ClientLib::ItemInstance>> RecommendedItems();

// A costume that he could put on.
bool IsClothesToWear(const Ref<ClientLib::ItemInstance>& item);
bool HasClothesToWear();

// Where he would wear it: at a free place, else in place of the weakest.
int32_t PlaceFor(const ClientLib::ItemInstance& item);

// How strong the best is that he could wear at a place, be it worn or in his bag; for things of which he wears two, the second best.
int32_t BestPoints(int32_t place);

// His weapon takes the second hand, too.
bool IsHandTaken(int32_t place);

// Whether he has learnt to fight with it. He may hold other weapons, too, but as one who never did.
bool IsPractised(const IES::IESClass& weapon);

// A trunk of which the player may choose something, in his bag; null if he has none. What he needs may lie in it.
Ref<ClientLib::ItemInstance> UnopenedTrunk();
bool IsTrunk(const ClientLib::ItemInstance& item);
