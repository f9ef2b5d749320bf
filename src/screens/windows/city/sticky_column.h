#pragma once

#include "engine/containers.h"
#include "engine/scroll_area.h"

/// A column that stays in sight while higher ones beside it are scrolled.
class StickyColumn : public Control {
  public:
    explicit StickyColumn(double gap) : column_(add<Column>(gap)) {}

    Column& content() { return column_; }

  protected:
    double content_width() const override { return column_.needed_width(); }
    double content_height(double width) const override { return column_.needed_height(width); }
    void arrange(Vec2 size) override;
    void entered() override;

  private:
    Column& column_;
    ScrollArea* area_ = nullptr;
};
