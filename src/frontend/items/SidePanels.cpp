/*
 * Keeps one row for each inventory element, entered by the SidePanel constructors and looked up by
 * FindPanel; elements without a panel stay null.
 */
#include "frontend/items/SidePanels.h"

namespace ViewModel {

namespace {

// A static inside a function exists whichever file's SidePanel is constructed first.
const PanelRow** Rows() {
  static const PanelRow* rows[static_cast<size_t>(InventoryElement::ItemBundleSell) + 1]{};
  return rows;
}

}  // namespace

// The table points into this object, so a SidePanel has to live as long as the lookups.
SidePanel::SidePanel(const PanelRow& row) : row_(row) { Rows()[static_cast<size_t>(row.Element)] = &row_; }

Ptr<const PanelRow> FindPanel(InventoryElement element) { return Rows()[static_cast<size_t>(element)]; }

}  // namespace ViewModel
