// What the options of a New statement ask for when it makes something in a document or a book.
#pragma once

#include <optional>

#include "hostkit/calls.h"
#include "statements/option_rows.h"

struct ObjectRequest {
    explicit ObjectRequest(HostObjectType type);

    // Options that are properties of the type are left to ApplyPropertyOptions.
    int32_t Read(THRSTR* run, ZymCommand* command);
    int32_t BringDocument(HostId other);

    HostObjectType type;
    // Where to make it. Most places and objects that an option names bring their document along,
    // which counts more than one that is named alone.
    HostId document = 0;
    HostId book = 0;
    HostId documentOfObjects = 0;
    bool needsDocument = false;                    // not the one in front
    std::optional<HostTextLocation> textLocation;  // without an object: it names no place
    std::optional<HostElementLocation> elementLocation;
    HostId parent = 0;
    HostId previous = 0;

    HeapText name;
    ZymCommandOption* nameOption = nullptr;
    HeapText format;
    HeapText paragraphFormat;
    OwnedRecord<HostStringList> paragraphFormats;  // of an inline component
    HeapText markerType;
    HeapText text;

    HostId table = 0;
    HostId row = 0;
    int32_t columns;  // -1: not given, as the rows
    int32_t bodyRows = -1;
    int32_t headingRows = -1;
    int32_t footingRows = -1;
    int32_t direction;
    int32_t startColumn = 0;

    IdValue elementDef{};
    HeapText elementDefName;  // counts more than the id
    HostProperty ruleList = 0;
    int32_t bookComponentType = 0;
    int32_t inlineComponentType = 0;
    int32_t hyperlinks = 1;

    const ZymCommandOption* newVar = nullptr;
    const ZymCommandOption* textEndVar = nullptr;
};
