// Scripts that use every form of the language; tests store them, and change them at random.
#pragma once

inline constexpr const char* SampleScripts[] = {
    R"(// Counts the words of a document
Local vCount; Local vPgf(0);
Set vCount = 0;
Loop ForEach(Pgf) In(ActiveDoc) LoopVar(vPgf);
  If vPgf.Text = '' LoopNext;
  ElseIf (vPgf.Name = 'Title') AND NOT (vCount > 10)
    vCount = vCount + CountWords{vPgf.Text, ' '}; LeaveLoop 1;
  Else
    vCount = vCount + 1;
  EndIf
EndLoop
MsgBox 'Words: '+vCount;
Function CountWords vText, vBlank=' ', BYREF vTotal(0);
  Loop LoopVar(i) Init(1) Incr(1) While(i <= vText.Size);
    If vText[i] = vBlank Result = Result + 1; End
  EndLoop
  Return Result+1;
EndFunc
)",
    R"(/* Marks the changes */
Sub MarkChanges
  New TextRange Object(vPgf) Begin(0) End(vPgf.Text.Size) NewVar(vRange);
  Apply TextProps Range(vRange) Properties(vProps) Remove(1);
  Run Report BYREF vRange 'done' Level(vLevel * 2 + 1);
  Fn{1.5in, .5, 12.in, @vRange};
  <#INCLUDE 'common.dvq'>
EndSub
Event NoteClientCall
  Write Console 'unclosed
  LeaveSub;
EndEvent
Delete File('C:\temp\x.txt')
)",
};
