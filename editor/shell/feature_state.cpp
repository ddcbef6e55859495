// What single features keep in the editor, whose header only declares these types.
#include <utility>

#include "editor/core/zed_ovoved.h"
#include "editor/files/recent_files.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/find_state.h"
#include "editor/pane/macros.h"
#include "editor/pane/pane_lexer.h"
#include "editor/pane/typing_state.h"
#include "editor/tools/command_queue.h"

// The feature objects are made here because their types are complete only in this file. The
// command queue is handed the editor while that is still being constructed, so its constructor
// mustn't rely on a finished one.
ZedOVOved::ZedOVOved(FilePath home, FilePath user)
    : PropertySets(std::move(home), std::move(user)),
      recentFiles(std::make_unique<RecentFiles>()),
      lexer(std::make_unique<PaneLexer>()),
      api(std::make_unique<ApiWordList>()),
      find(std::make_unique<FindState>()),
      typing(std::make_unique<TypingState>()),
      macros(std::make_unique<MacroState>()),
      commands(std::make_unique<CommandQueue>(*this)) {}

// Defaulted here because deleting the feature objects needs their complete types.
ZedOVOved::~ZedOVOved() = default;
