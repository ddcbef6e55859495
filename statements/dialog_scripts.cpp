#include "statements/dialog_scripts.h"

#include "base/paths.h"
#include "base/program_info.h"
#include "engine/client/script_requests.h"
#include "engine/state/run_state.h"
#include "values/conversions.h"
#include "values/list_values.h"

namespace {

// What a script gets as variables, and gives back as it leaves them. Its forms show texts of the
// engine, whatever those of the caller are.
class SharedValues {
  public:
    explicit SharedValues(THRSTR* caller) : caller_(caller) {}
    void Add(const char* name, const Value& value) {
        OwnedRecord<HostPropVal> entry;
        entry.record.identifier.name = StrDup(name);
        entry.record.value.type = value.Type();
        if (ConvertValueToHost(nullptr, value, &entry.record.value) ||
            !AdoptIntoList(list_.record, entry.record))
            throw std::bad_alloc();
        entry.record = {};
    }
    void AddText(const char* name, const char* text) {
        if (text) Add(name, Value(caller_->ToEngineText(text)));
    }
    void AddTexts(const char* name, const HostStringList& texts) {
        OwnedRecord<HostStringList> converted;
        for (uint32_t i = 0; i < texts.count; ++i) {
            const std::string text = caller_->ToEngineText(std::string(View(texts.items[i])));
            if (!InsertIntoList(converted.record, text.c_str())) throw std::bad_alloc();
        }
        Add(name, Value::CopyOf<DataType::Strings>(converted.record));
    }
    int32_t Run(const char* script, const char* runName) {
        const std::string path = JoinPath(programInfo.engineDirectory.c_str(), script);
        return RunScriptFile(path.c_str(), {.runName = runName,
                                            .runMode = RunMode::SystemScript,
                                            .callerValues = &list_.record,
                                            .keepsCalledScripts = true});
    }
    int32_t Number(const char* name) const {
        const HostTypedValue* value = Find(name);
        return value && value->type == DataType::Integer ? value->integer : 0;
    }
    std::string Text(const char* name) const {
        const HostTypedValue* value = Find(name);
        if (!value || value->type != DataType::String) return "";
        return caller_->FromEngineText(std::string(View(value->text)));
    }

  private:
    const HostTypedValue* Find(const char* name) const {
        for (uint32_t i = 0; i < list_.record.count; ++i)
            if (StrEqualNoCase(list_.record.items[i].identifier.name, name))
                return &list_.record.items[i].value;
        return nullptr;
    }

    THRSTR* caller_;
    OwnedRecord<HostPropValList> list_;
};

constexpr const char* LabelNames[] = {"ME_LABEL1", "ME_LABEL2", "ME_LABEL3"};
constexpr const char* EditNames[] = {"ME_EDIT1", "ME_EDIT2", "ME_EDIT3"};
constexpr const char* ButtonNames[] = {"ME_BUTTON3", "ME_BUTTON4"};
constexpr const char* BoxLabelNames[] = {"ME_CBXLABEL1", "ME_CBXLABEL2", "ME_CBXLABEL3",
                                         "ME_CBXLABEL4"};
constexpr const char* BoxNames[] = {"ME_CBX1", "ME_CBX2", "ME_CBX3", "ME_CBX4"};

}  // namespace

int32_t RunScrollBoxScript(THRSTR* run, const char* title, const char* caption,
                           const HostStringList& items, int32_t initialIndex, int32_t* index,
                           int32_t* answer) {
    SharedValues values(run);
    values.AddText("TITLE", title ? title : "");
    values.AddText("CAPTION", caption ? caption : "");
    values.Add("INIT", Value(initialIndex));
    values.Add("Button", Value(0));
    values.Add("ReturnIndex", Value(0));
    values.AddTexts("List", items);
    const int32_t status = values.Run("SysScripts\\ScrollBox", "ScrollBoxScript");
    *index = values.Number("ReturnIndex");
    *answer = values.Number("Button");
    return status;
}

int32_t RunMultiEditScript(THRSTR* run, MultiEditDialog& dialog) {
    SharedValues values(run);
    values.AddText("ME_CAPTION", dialog.caption);
    values.AddText("ME_TITLE", dialog.title);
    const auto addAll = [&](const auto& names, const auto& texts) {
        for (size_t i = 0; i < std::size(names); ++i) values.AddText(names[i], texts[i]);
    };
    addAll(LabelNames, dialog.labels);
    addAll(EditNames, dialog.edits);
    addAll(ButtonNames, dialog.buttons);
    addAll(BoxLabelNames, dialog.boxLabels);
    for (size_t i = 0; i < std::size(BoxNames); ++i)
        values.Add(BoxNames[i], Value(dialog.boxes[i]));
    values.Add("ME_BUTTON", Value(1));
    values.Run("SysScripts\\MEdit", "MEditScript");
    const int32_t answer = values.Number("ME_BUTTON");
    if (answer == 1) return answer;
    for (size_t i = 0; i < std::size(BoxNames); ++i) dialog.boxes[i] = values.Number(BoxNames[i]);
    for (size_t i = 0; i < std::size(EditNames); ++i)
        if (dialog.edits[i]) dialog.texts[i] = values.Text(EditNames[i]);
    return answer;
}
