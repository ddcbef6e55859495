// Texts that other clients of the host send to the engine. "CMD" and a command word starts a
// script, or is about structured import and export:
//     CMD RunFileScript "C:\Scripts\count.dvq" first second
//     CMD RunScriptText "Write Console 'a';"
//     CMD ReadStructMsg Importer 1234 5678
// Any other first word names an installed script, which gets the rest.
#pragma once

#include <cstdint>

void HandleMessage(const char* text, uint32_t document, uint32_t object);
// -2529 for an empty text or an unknown script.
int32_t HandleClientCallMessage(uint32_t document, const char* text, int32_t parameter);
