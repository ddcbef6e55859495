// DocCompare: FrameMaker's comparison of two documents or books.
#include "engine/run/executor.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"

namespace {

struct Comparison {
    ZymCommand* command;
    HostId older = 0;
    HostId newer = 0;
    HeapText insertTag;
    HeapText deleteTag;
    HeapText replacement;  // stands for deleted text
    int32_t threshold = 75;
    uint32_t flags = 0;
    const ZymCommandOption* composite = nullptr;
    const ZymCommandOption* summary = nullptr;
};

int32_t TakeThreshold(THRSTR* run, ZymCommandOption& option, Comparison& comparison) {
    return TakeOption<GetArgAsInt>(run, option, &comparison.threshold)
               ? InvalidOption(run, comparison.command, option)
               : 0;
}

template <uint32_t Flag>
constexpr OptionRow<Comparison> FlagRow(const char* name) {
    return {name, nullptr, AddFlag<&Comparison::flags, Flag>};
}

constexpr OptionRow<Comparison> Options[] = {
    {"OldDocObject", FillDocument<&Comparison::older>},
    {"NewDocObject", FillDocument<&Comparison::newer>},
    {"InsertCondName", FillField<GetArgAsString, &Comparison::insertTag>},
    {"DeleteCondName", FillField<GetArgAsString, &Comparison::deleteTag>},
    {"DeleteText", FillField<GetArgAsString, &Comparison::replacement>},
    {"Threshold", TakeThreshold},
    FlagRow<1>("SUMMARYONLY"),
    FlagRow<2>("CHANGEBARS"),
    FlagRow<4>("HYPERLINKS"),
    FlagRow<8>("OPENSUMMARY"),
    FlagRow<16>("OPENCOMPOSITE"),
    FlagRow<32>("ATTRIBUTES"),
    {"ReturnComp", FillTarget<&Comparison::composite>},
    {"ReturnComposite", FillTarget<&Comparison::composite>},
    {"ReturnSum", FillTarget<&Comparison::summary>},
    {"ReturnSummary", FillTarget<&Comparison::summary>},
    {PositionalOptionName, Miss},
};

}  // namespace

int32_t ExecDocCompareCommand(THRSTR* run, ZymCommand* command) {
    Comparison asked{command};
    int32_t status = FillFromOptions(run, command, Options, asked, nullptr);
    if (!status) status = NeedDocument(&asked.older);
    if (!status) status = NeedDocument(&asked.newer);
    if (status) return status;
    if (asked.older == asked.newer)
        return ReportRunError(run, command, "Comparing the same doc/book", Status::CommandError);

    HostSetError(0);
    const auto [summary, composite] =
        ConvCompareDocuments(asked.older, asked.newer, asked.flags, asked.insertTag.get(),
                             asked.deleteTag.get(), asked.replacement.get(), asked.threshold);
    status = HostError();
    if (!status && asked.summary) status = SetVarAsId(run, asked.summary, {summary, summary});
    if (!status && asked.composite)
        status = SetVarAsId(run, asked.composite, {composite, composite});
    return status;
}
