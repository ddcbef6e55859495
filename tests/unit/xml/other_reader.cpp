/*
 * Loads an XML file with the MSXML document of Windows and folds its tree into one line of text,
 * so that two files can be compared by what they mean. ReadByOther sets its options before the
 * load; then ChildrenOf and Describe call each other down the tree, and TextOf trims the texts.
 * The calling thread has to have initialized COM before.
 */
#include "tests/unit/xml/other_reader.h"

#include "base/windows_api.h"

#include <msxml2.h>

#include <string_view>
#include <utility>

namespace {

// Owns an interface.
template <class Interface>
class Com {
  public:
    Com() = default;
    Com(const Com&) = delete;
    ~Com() {
        if (pointer_) pointer_->Release();
    }
    // Gives the place where a call stores an interface. What stood there is not released, so it
    // has to be null by then.
    Interface** operator&() { return &pointer_; }
    Interface* operator->() const { return pointer_; }
    Interface* Get() const { return pointer_; }
    explicit operator bool() const { return pointer_; }

  private:
    Interface* pointer_ = nullptr;
};

std::wstring Take(BSTR text) {
    // Takes over the text and frees it. SysStringLen gives 0 for null, so a null text becomes an
    // empty one.
    std::wstring copy(text ? text : L"", SysStringLen(text));
    SysFreeString(text);
    return copy;
}

std::wstring ValueOf(IXMLDOMNode* node) {
    VARIANT value;
    VariantInit(&value);
    node->get_nodeValue(&value);
    // A node without a value, such as an element, leaves another type here and has nothing to
    // free.
    return value.vt == VT_BSTR ? Take(value.bstrVal) : L"";
}

bool IsElement(IXMLDOMNode* node) {
    DOMNodeType type = NODE_INVALID;
    if (node) node->get_nodeType(&type);
    return type == NODE_ELEMENT;
}

std::wstring TextOf(IXMLDOMNode* node) {
    Com<IXMLDOMNode> before, after;
    node->get_previousSibling(&before);
    node->get_nextSibling(&after);
    std::wstring text = ValueOf(node);
    // Goes before the trimming, so that both searches below are sure to find a character.
    if (text.find_first_not_of(L" \n") == std::wstring::npos) return {};
    // No neighbour means that the parent's own tag is there. Between two tags, "\nlines\n and
    // lines\n" becomes "lines\n and lines"; beside a comment the line ends stay.
    if (!before || IsElement(before.Get())) text.erase(0, text.find_first_not_of(L'\n'));
    if (!after || IsElement(after.Get())) text.erase(text.find_last_not_of(L'\n') + 1);
    return L"'" + text + L"'";
}

std::wstring Describe(IXMLDOMNode* node);

std::wstring ChildrenOf(IXMLDOMNode* node) {
    std::wstring all;
    Com<IXMLDOMNodeList> children;
    node->get_childNodes(&children);
    for (Com<IXMLDOMNode> child; children->nextNode(&child) == S_OK;) {
        all += Describe(child.Get());
        // Releases the child and empties the place, because nextNode stores the next one there
        // without a look at the old.
        std::exchange(*&child, nullptr)->Release();
    }
    return all;
}

std::wstring Describe(IXMLDOMNode* node) {
    DOMNodeType type = NODE_INVALID;
    node->get_nodeType(&type);
    if (type == NODE_TEXT) return TextOf(node);
    // Only the presence of a document type counts, not what it declares.
    if (type == NODE_DOCUMENT_TYPE) return L"!";
    BSTR name = nullptr;
    node->get_nodeName(&name);
    std::wstring all = L"<" + Take(name) + L"=" + ValueOf(node);
    Com<IXMLDOMNamedNodeMap> attributes;
    if (type == NODE_ELEMENT && node->get_attributes(&attributes) == S_OK) {
        for (Com<IXMLDOMNode> attribute; attributes->nextNode(&attribute) == S_OK;) {
            all += Describe(attribute.Get());
            std::exchange(*&attribute, nullptr)->Release();
        }
    }
    // ValueOf has already given an attribute's value, and its text children would repeat it.
    if (type != NODE_ATTRIBUTE) all += ChildrenOf(node);
    return all + L">";
}

}  // namespace

std::optional<std::wstring> ReadByOther(const std::wstring& path) {
    CLSID id;
    Com<IXMLDOMDocument> document;
    if (CLSIDFromProgID(L"MSXML2.DOMDocument", &id) ||
        CoCreateInstance(id, nullptr, CLSCTX_INPROC_SERVER, IID_IXMLDOMDocument,
                         reinterpret_cast<void**>(&document)))
        return std::nullopt;
    // Without this, load could return before the tree is complete. All three options have to be
    // set before the load.
    document->put_async(VARIANT_FALSE);
    document->put_preserveWhiteSpace(VARIANT_TRUE);
    document->put_resolveExternals(VARIANT_FALSE);
    VARIANT source;
    source.vt = VT_BSTR;
    source.bstrVal = SysAllocString(path.c_str());
    VARIANT_BOOL isLoaded = VARIANT_FALSE;
    document->load(source, &isLoaded);
    SysFreeString(source.bstrVal);
    if (!isLoaded) return std::nullopt;
    // Sections that only blanks divide may be one or several.
    constexpr std::wstring_view border = L"><#cdata-section=";
    std::wstring all = ChildrenOf(document.Get());
    // Sections a and b in a row read as one section ab, because the end of the first and the start
    // of the second are cut out.
    for (size_t at; (at = all.find(border)) != std::wstring::npos;) all.erase(at, border.size());
    return all;
}
