// Libraries that are loaded when they are first needed. Asked for a bare name, Windows looks in the
// current folder, too, and that may be the one of anybody's document. So these look only where
// programs are installed.
#pragma once

struct HINSTANCE__;

// One of Windows' own.
HINSTANCE__* LoadSystemLibrary(const wchar_t* name);
// One that comes with the engine, FrameMaker or Windows, in this order.
HINSTANCE__* LoadComponent(const wchar_t* name);
