// Facets of a graphic, which scripts read and only FrameMaker makes.
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/record_copies.h"
#include "tests/unit/client/client_fixture.h"

TEST_F(Client, ReadsFacetsOfGraphics) {
    Start();
    // The inset is selected so that the code below and the second script can find it through the
    // document.
    Run("New Document Portrait NewVar(vDoc); New Pgf NewVar(vPgf) DocObject(vDoc) Text('a'); "
        "New TextLoc NewVar(vPlace) Object(vPgf) Offset(0); "
        "New AFrame NewVar(vFrame) DocObject(vDoc) TextLoc(vPlace); "
        "New Inset NewVar(vInset) ParentObject(vFrame); vInset.GraphicIsSelected = 1;");
    const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    const HostId inset = HostGetId(document, document, PropertyCode::FirstSelectedGraphicInDoc);
    char pages[] = "Pages", width[] = "Width", preview[] = "Preview";
    uint8_t bytes[] = {7, 8, 9};
    // A Metric has 16 bits for the fraction, so 12 << 16 is read back as 12.000000pts.
    HostPropVal facets[] = {{{0, pages}, {.type = DataType::Integer, .integer = 3}},
                            {{0, width}, {.type = DataType::Metric, .metric = 12 << 16}},
                            {{0, preview}, {.type = DataType::UBytes}}};
    facets[2].value.bytes = {3, bytes};
    // Without the facets the script below would have nothing to read, so the test stops here if
    // this fails.
    ASSERT_EQ(HostSetProps(document, inset, {3, facets}), 0);
    // HasFacet with a type wants that very type: Pages is an Integer, so both 'Metric' and
    // 'String' give 0. The names are counted from 1, and the count 3 joined with the first name
    // prints as "3Pages".
    EXPECT_EQ(Run("vInset = ActiveDoc.FirstSelectedGraphicInDoc; "
                  "Write eUtl.GetFacet{vInset, 'Pages'} + '/' + eUtl.GetFacet{vInset, 'Width'};"
                  "vBytes = eUtl.GetFacet{vInset, 'Preview'}; Write vBytes.Count;"
                  "Write eUtl.HasFacet{vInset, 'Preview'} + '/' + eUtl.HasFacet{vInset, 'None'} + "
                  "'/' + eUtl.HasFacet{vInset, 'Pages', 'Metric'} + '/' + "
                  "eUtl.HasFacet{vInset, 'Pages', 'String'};"
                  "vNames = eUtl.GetFacetNameList{vInset}; Write vNames.Count + vNames[1];"),
              "3/12.000000pts\n3\n1/0/0/0\n3Pages\n");
}
