// make_reference TEXTS SETTINGS PAGES PRODUCT: asks the engine, and writes the reference's pages
// and the files that the editor reads. SETTINGS is the file of the editor's own settings.
#include <cstdio>

#include "reference/language.h"

int main(int count, char** arguments) {
    if (count != 5) {
        fprintf(stderr, "make_reference TEXTS SETTINGS PAGES PRODUCT\n");
        return 2;
    }
    const std::filesystem::path pages = std::filesystem::absolute(arguments[3]);
    const std::filesystem::path product = std::filesystem::absolute(arguments[4]);
    const Texts texts(arguments[1]);
    const Language language = AskEngine(texts);
    if (language.statements.empty() || language.hostObjects.empty()) {
        fprintf(stderr, "make_reference: the engine didn't answer\n");
        return 1;
    }
    const std::vector<std::string> unread = texts.Unread();
    for (const std::string& name : unread)
        fprintf(stderr, "make_reference: the texts tell of [%s], which isn't there\n",
                name.c_str());
    if (!unread.empty()) return 1;
    WritePages(language, arguments[2], pages);
    WriteHelp(pages, product / "Reference");
    WriteCatalogue(language, product / "Quarlow");
    WriteCompletion(language, product);
}
