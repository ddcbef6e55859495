// DocCompare: FrameMaker's comparison of two documents or books.
#include "host/operations/host_calls.h"
#include "host/statements/forms.h"
#include "host/statements/statements.h"
#include "hostkit/error_word.h"

namespace {

enum Option : int32_t {
    Older,
    Newer,
    InsertTag,
    DeleteTag,
    Replacement,
    Threshold,
    Composite,
    Summary,
    Word,
    Flags = 100,
};
constexpr CodeNameRow Words[] = {
    {Older, "OLDDOCOBJECT"},       {Newer, "NEWDOCOBJECT"},        {InsertTag, "INSERTCONDNAME"},
    {DeleteTag, "DELETECONDNAME"}, {Replacement, "DELETETEXT"},    {Threshold, "THRESHOLD"},
    {Flags + 1, "SUMMARYONLY"},    {Flags + 2, "CHANGEBARS"},      {Flags + 4, "HYPERLINKS"},
    {Flags + 8, "OPENSUMMARY"},    {Flags + 16, "OPENCOMPOSITE"},  {Flags + 32, "ATTRIBUTES"},
    {Composite, "RETURNCOMP"},     {Composite, "RETURNCOMPOSITE"}, {Summary, "RETURNSUM"},
    {Summary, "RETURNSUMMARY"},    {Word, PositionalOptionName},   {0, nullptr},
};

}  // namespace

int32_t ExecDocCompareCommand(THRSTR* run, ZymCommand* command) {
    HostId documents[2] = {};
    HeapText texts[3];  // the tags, and what stands for deleted text
    int32_t threshold = 75;
    uint32_t flags = 0;
    const ZymCommandOption *composite = nullptr, *summary = nullptr;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case Older:
            case Newer:
                return TakeDocument(run, option, &documents[code]);
            case InsertTag:
            case DeleteTag:
            case Replacement:
                return TakeOption<GetArgAsString>(run, option, &texts[code - InsertTag]);
            case Threshold:
                return TakeOption<GetArgAsInt>(run, option, &threshold)
                           ? InvalidOption(run, command, option)
                           : 0;
            case Composite:
                return TakeTarget(option, &composite);
            case Summary:
                return TakeTarget(option, &summary);
            case Word:
                code = LookupCodeByName(Words, option.value.c_str());
                if (code < Flags) return MissingParameter(run, command, option.value.c_str());
                flags |= static_cast<uint32_t>(code - Flags);
                return 0;
        }
        return InvalidOption(run, command, option);
    };
    int32_t status = WalkOptions(run, command, Words, take);
    for (HostId& document : documents)
        if (!status) status = NeedDocument(&document);
    if (status) return status;
    if (documents[Older] == documents[Newer])
        return ReportRunError(run, command, "Comparing the same doc/book", Status::CommandError);

    HostSetError(0);
    const HostComparison made =
        ConvCompareDocs(documents[Older], documents[Newer], flags, texts[0].get(), texts[1].get(),
                        texts[2].get(), threshold);
    status = HostError();
    if (!status && summary) status = SetVarAsId(run, summary, {made.summary, made.summary});
    if (!status && composite) status = SetVarAsId(run, composite, {made.composite, made.composite});
    return status;
}
