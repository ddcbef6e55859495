/* How other programs start scripts.

   A client of FrameMaker calls the functions below, which `zym.dll` exports.

   Any other program asks by DDE. The service is "NorvScriptFM", or "NorvScriptFM1500" where several
   versions of FrameMaker run. The topic says what XTYP_EXECUTE sends:

     RUNSCRIPT       the path of a script
     RUNSCRIPTMEM    the text of a script
     RUNPARMSCRIPT   a script with arguments, as a block without gaps:
                       12 bytes that nobody reads
                       int32_t   the number of entries
                       and for each entry
                       int32_t   a letter: 'F' the path of the script or 'S' its text,
                                 'A' an argument. The script finds these in Arg1, Arg2 ...
                       int32_t   the length of the text in bytes, with the zero at its end
                       char[]    the text

   Texts are in the Windows code page or in UTF-8 if the engine's are, and end with a zero.
   RUNSCRIPT and RUNSCRIPTMEM take UTF-16, too.

   The request ends when the script has ended, so wait as long as that may take: who gives up
   earlier stops waiting, not the script. The answer is DDE_FACK when the script has run, whatever
   its statements reported; DDE_FBUSY while another script runs that was started so; and 0
   (DMLERR_NOTPROCESSED) when there is no such script, it has errors, or the request isn't whole. */
#ifndef ZYM_CLIENT_H
#define ZYM_CLIENT_H

#include "host_records.h"

#ifdef __cplusplus
extern "C" {
#endif

/* Each runs a script to its end: 0, -2406 without a usable script, or -2801. What goes wrong in the
   script is reported there.

   An entry of the list, if there is one, that has a name becomes a variable of the script, and
   holds the variable's last value afterwards if that is one of these, whatever type the entry had
   before: Integer (1), Metric (2), String (3), Id (4), TextLoc (9), TextRange (10), and Real (100),
   where `integer` is 65536 times the number. With any other value the entry stays as it was. */
int32_t ZYMrunfilescript(const char* path, HostPropValList* arguments); /* ordinal 6 */
int32_t ZYMrunmemscript(const char* text, HostPropValList* arguments);  /* 7 */
uint32_t ZYMreportederrors(void); /* 10: how many since the library was loaded */

/* The list and its texts are blocks of one allocator. */
HostPropValList ZYMallocatePropVals(uint32_t count); /* 2 */
void ZYMdeallocatePropVals(HostPropValList* list);   /* 4 */
void* ZYMalloc(uint32_t size);                       /* 1 */
void* ZYMcalloc(uint32_t count, uint32_t size);      /* 3 */
void ZYMfree(void* block);                           /* 5 */
char* ZYMstrCopyString(const char* text);            /* 8 */
char* ZYMstrNew(uint32_t length);                    /* 9 */

/* 12: "Files.LogFile", or the option whose name is most like the given one; for the caller to free.
 */
char* ZYMfindoption(const char* name);

#ifdef __cplusplus
}
#endif
#endif
