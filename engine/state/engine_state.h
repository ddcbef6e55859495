// What the engine knows from its start to its end. Made when the host initialises the client, gone
// after the host's last notification; every callback looks whether it is there.
//
// Settings that one part reads at every step stand with that part, and the options file fills them
// in there: base/program_info.h, base/text_settings.h, engine/language/script_settings.h,
// engine/state/execution.h.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/link.h"
#include "engine/state/script_manager.h"
#include "hostkit/calls.h"
#include "values/arguments.h"

struct HWND__;
struct HINSTANCE__;
struct HICON__;
class ZymObjectManager;

// The product's menu in FrameMaker.
struct ProductMenuItem {
    std::string label;
    bool isShown = true;
    uint32_t id = 0;  // the host's; 0 while there is none
};

struct ProductMenu {
    ProductMenuItem main;  // titled with the product's name unless the options say otherwise
    ProductMenuItem run{"Run..."};
    ProductMenuItem runDebug{"Run Debug..."};  // a label without a menu item
    ProductMenuItem install{"Install..."};
    ProductMenuItem uninstall{"Uninstall..."};
    ProductMenuItem options{"Options..."};
    ProductMenuItem scriptWindow{"Script Window..."};
    ProductMenuItem compile{"Compile..."};
    ProductMenuItem scripts{"Scripts"};
    ProductMenuItem recentScripts{"Recent Scripts"};
    std::vector<uint32_t> recentScriptIds;
};

// A menu, a command or a separator that a script made.
struct ScriptMenuItem {
    HostId id;
    Link<THRSTR> maker;   // an installed script, or Null
    bool isLeft = false;  // taken away, but the host has kept it
};

// What this engine last read of the options file, or had to write there: where it still has the
// same, another one may have changed the file.
struct OptionsInFile {
    std::vector<std::string> values;  // one for each option
    std::vector<std::string> searchPath;
    std::vector<std::string> eventScripts;
    std::vector<std::string> standardScripts;
};

struct EngineState {
    EngineState() = default;
    EngineState(const EngineState&) = delete;
    EngineState& operator=(const EngineState&) = delete;

    // ---- Script objects: none are made where there is no manager ----
    Result NewObject(THRSTR* run, std::string_view typeName, Arguments values);
    int32_t DeleteObject(THRSTR* run, ZymObjectInterface* object);
    bool HasObjectType(std::string_view typeName) const;
    void MarkObjectSingletons();
    // Objects of extension libraries that were made in this run.
    void DeleteExtensionObjects(THRSTR* run);

    // ---- Names of the host's fonts: null and -1 when there is none ----
    const char* GetFontFamilyName(int32_t index) const { return NameAt(fontFamilies, index); }
    const char* GetFontVariationName(int32_t index) const { return NameAt(fontVariations, index); }
    const char* GetFontWeightName(int32_t index) const { return NameAt(fontWeights, index); }
    const char* GetFontAngleName(int32_t index) const { return NameAt(fontAngles, index); }
    int32_t FindFontFamily(const char* name) const { return IndexOf(fontFamilies, name); }
    int32_t FindFontVariation(const char* name) const { return IndexOf(fontVariations, name); }
    int32_t FindFontWeight(const char* name) const { return IndexOf(fontWeights, name); }
    int32_t FindFontAngle(const char* name) const { return IndexOf(fontAngles, name); }

    // ---- The encoding in which texts are exchanged with the host ----
    // 0, or -2529 for an unknown name. Every text that the engine keeps is converted.
    int32_t SetEncoding(std::string_view name);
    static std::vector<std::string> GetEncodingNameList();

    // Along the script search path; null extensions mean those of scripts.
    std::string FindFileOnSearchPath(const char* name, const char* extensions) const;
    // Event scripts first.
    std::vector<std::string> GetInstalledScriptNames(bool standardScripts, bool eventScripts) const;

    // ---- Settings of the options file ----
    bool signonScreen = true;
    bool signonMessage = true;
    bool globalDataSpaceForInitialScript = true;
    bool disableMenuItems = false;
    bool useNorvEdit = false;
    std::string initialScript;
    std::string extensionLibraryName;
    std::string encodingName;
    ProductMenu menus;
    std::vector<std::string> recentScripts;  // the last one first
    int32_t recentScriptCapacity = 10;
    // Lines of the options file, emptied once the scripts are installed.
    std::vector<std::string> eventScriptsToInstall;
    std::vector<std::string> standardScriptsToInstall;
    OptionsInFile optionsInFile;

    // ---- The surroundings ----
    std::string userDataDirectory;
    std::string sharedDataDirectory;
    std::string userOptionsPath;  // empty when there is one that could not be read
    std::string clientName;
    std::vector<std::string> fontFamilies;
    std::vector<std::string> fontVariations;
    std::vector<std::string> fontWeights;
    std::vector<std::string> fontAngles;
    int32_t windowsMajor = 0;
    int32_t windowsMinor = 0;
    std::string windowsName;
    HWND__* hostMainWindow = nullptr;
    HINSTANCE__* dialogLibrary = nullptr;
    HICON__* icon = nullptr;

    ZymObjectManager* objectManager = nullptr;  // outlives the state
    ZymScriptManager scriptManager;
    std::vector<ScriptMenuItem> scriptMenuItems;

  private:
    static const char* NameAt(const std::vector<std::string>& names, int32_t index);
    static int32_t IndexOf(const std::vector<std::string>& names, const char* name);
};
extern std::unique_ptr<EngineState> engineState;
