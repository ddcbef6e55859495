// Lists of what scripts can say: statements, properties, values, objects, forms, and the names of
// structured import and export. A double click inserts a name at the caret.
//
// The lists are files in the folder Quarlow of the home directory; the build makes them.
#pragma once

#include "editor/catalogue/catalogue_file.h"
#include "editor/catalogue/tool_window.h"

class CatalogWindow : public ToolWindow {
  public:
    explicit CatalogWindow(ZedOVOved& editor);

  private:
    void Initialise() override;
    void Resize(int32_t width, int32_t height) override;
    void Command(int32_t id) override;
    void Notify(int32_t control, uint32_t code, intptr_t notification) override;

    void ShowTab(int32_t tab);
    void InsertSelected();

    int32_t tab_ = 0;
    CatalogueNode root_;  // the items of the tree point into it
};
