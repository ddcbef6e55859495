// The module that delivers the host's events to scripts. A watcher holds the reference to a method
// for one kind of event; the reference is called with an event object.
//
// A function shares the names that a script uses outside of functions, so these begin with "_".
#include "standin/kyx/machine.h"

namespace kyx {

const char16_t EventManagerModule[] =
    uR"ULX(
class FmNotifyEventObject
  def onInit(code, args)
    self.code = code
    self.args = args
  end
end
class FmNotifyEventWatcher
  def onInit(code, mr)
    self.code = code
    self.mr = mr
  end
end
class FmMessageEventObject
  def onInit(text)
    self.text = text
  end
end
class FmMessageEventWatcher
  def onInit(mr)
    self.mr = mr
  end
end
class FmMenuCommandEventObject
  def onInit(num)
    self.num = num
  end
end
class FmMenuCommandEventWatcher
  def onInit(num, mr)
    self.num = num
    self.mr = mr
  end
end

class FmEventManager
  cdef make()
    return FmEventManager()
  end
  def onInit()
    self.notifyWatchers = []
    self.menuCommandWatchers = []
    self.findMessageWatcher = null
  end

  def findNotifyWatcher(code)
    _i = 0
    while _i < self.notifyWatchers.size
      if self.notifyWatchers[_i].code == code; return self.notifyWatchers[_i]; end
      _i = _i + 1
    end
    return null
  end
  def updateNotifyWatcher(code, mr)
    _watcher = self.findNotifyWatcher(code)
    if _watcher
      _watcher.mr = mr
    else
      _watcher = FmNotifyEventWatcher(code, mr)
      self.notifyWatchers.append(_watcher)
    end
    return _watcher
  end
  def updateMessageWatcher(mr)
    self.findMessageWatcher = FmMessageEventWatcher(mr)
    return self.findMessageWatcher
  end
  def removeWatcher(w)
    _kept = []
    _i = 0
    while _i < self.notifyWatchers.size
      if self.notifyWatchers[_i] != w; _kept.append(self.notifyWatchers[_i]); end
      _i = _i + 1
    end
    self.notifyWatchers = _kept
    if self.findMessageWatcher == w; self.findMessageWatcher = null; end
  end

  def findMenuCommandWatcher(num)
    _i = 0
    while _i < self.menuCommandWatchers.size
      if self.menuCommandWatchers[_i].num == num; return self.menuCommandWatchers[_i]; end
      _i = _i + 1
    end
    return null
  end
  def updateMenuCommandWatcher(num, mr)
    _watcher = self.findMenuCommandWatcher(num)
    if _watcher
      _watcher.mr = mr
    else
      _watcher = FmMenuCommandEventWatcher(num, mr)
      self.menuCommandWatchers.append(_watcher)
    end
    return _watcher
  end
  def getMenuCommandMR(num)
    _watcher = self.findMenuCommandWatcher(num)
    if _watcher; return _watcher.mr; end
    return null
  end

  def fireNotify(code, args)
    _watcher = self.findNotifyWatcher(code)
    if _watcher; return _watcher.mr.run(FmNotifyEventObject(code, args)); end
  end
  def fireMessage(text)
    _watcher = self.findMessageWatcher
    if _watcher; return _watcher.mr.run(FmMessageEventObject(text)); end
  end
  def fireMenuCommand(num)
    _mr = self.getMenuCommandMR(num)
    if _mr; return _mr.run(FmMenuCommandEventObject(num)); end
  end
end
)ULX";

}  // namespace kyx
