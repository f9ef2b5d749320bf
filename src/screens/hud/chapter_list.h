#pragma once

#include "engine/containers.h"
#include "screens/shell/shell.h"

struct QuestChapter;
struct QuestTask;

/// The tasks that come after the one on the plaque, at most three.
std::vector<const QuestTask*> next_tasks(const GameState& game);

/// Under the plaque with the next task: how far the chapter is, and what else it asks for.
class ChapterList {
  public:
    ChapterList(Control& root, Shell& shell);

    /// `y`: where it begins. It goes with the plaque.
    void refresh(double y, bool is_wanted);

    Control& area() const { return box_; }
    /// More than its head is seen.
    bool is_open() const;

  private:
    void fold();
    void fill(const QuestChapter& chapter, const std::vector<const QuestTask*>& tasks, int done);
    void add_head(const QuestChapter& chapter, int done);
    void add_task(const QuestTask& task);
    void tap(const QuestTask& task, Vec2 from);

    Shell& shell_;
    Column& box_;
    std::string signature_;
    bool open_in_city_, open_on_map_ = false;
};
