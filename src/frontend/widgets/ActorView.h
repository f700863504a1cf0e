// Figures in screens. The layout's part "ModelView" shows one of them, which the player can turn:
//
//   Use<engine::FigureView> ModelView;
//   ShowActor(ModelView, *this, *partner->Row);
//
// It stands there until the screen hides or shows another one.
#pragma once

#include "client/Fwd.h"
#include "data/IES/Fwd.h"
#include "engine/Ui/FigureView.h"
#include "engine/Ui/Layout.h"

class Actor;

// An empty Actor for the user to build.
Actor& NewActor(const engine::Use<engine::FigureView>& view, engine::Component& user);
// Shows the figure of a row: a partner, a monster, somebody of a zone.
Actor& ShowActor(const engine::Use<engine::FigureView>& view, engine::Component& user, const IES::IESClass& row);
// With what he wears, and with an item that he tries on.
Actor& ShowActor(const engine::Use<engine::FigureView>& view, engine::Component& user, const ClientLib::FieldObject& player,
                 Ptr<const IES::IESClass> tried = nullptr);
