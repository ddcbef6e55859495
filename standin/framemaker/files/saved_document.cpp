/*
 * Saves a document or book as lines of words, numbers and texts, and builds one from them again.
 * Writer puts out lists of properties ("looks") before the lines that refer to them by number, and
 * objects before the paragraphs, runs and facets that need them; Reader relies on this order and
 * sends each line to a method by its first word. A checksum over all that precedes it closes the
 * text, and ReadSaved tests it before anything is read. Files named by path are written as seen
 * from the saved one, so that a folder can be moved as a whole.
 */
#include "standin/framemaker/files/saved_document.h"

#include <algorithm>
#include <cassert>
#include <deque>
#include <typeinfo>
#include <unordered_map>

#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/file_text.h"
#include "standin/framemaker/files/soundness.h"
#include "standin/framemaker/journal_text.h"
#include "standin/framemaker/layout/insets.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

constexpr std::string_view firstWords = "FrameMaker stand-in ";
// ReadSaved looks for the last place where this stands. Only digits and a line end follow it, so
// the same word within a document's text does no harm.
constexpr std::string_view lastWord = "end ";

// The words that begin the other lines.
constexpr std::string_view file = "file", look = "look", object = "object", holds = "holds",
                           text = "text", expression = "expression", active = "active",
                           facet = "facet", setting = "setting", markup = "markup",
                           entity = "entity", numbers = "numbers", gone = "gone", home = "home";

// Writer goes through each type from 0 up to this one; an object of a higher type would not be
// saved.
constexpr HostObjectType highestType = 255;

// What a path begins with when it is seen from the file that names it.
constexpr std::string_view here = "./", above = "../";

struct PathRow {
    HostObjectType type;
    HostProperty path;
};
constexpr PathRow paths[] = {
    {ObjectType::BookComponent, PropertyCode::Name},
    {ObjectType::XRef, PropertyCode::XRefFile},
    {ObjectType::Inset, PropertyCode::InsetFile},
    {ObjectType::TiFlow, PropertyCode::TiFile},
    {ObjectType::TiText, PropertyCode::TiFile},
    {ObjectType::TiTextTable, PropertyCode::TiFile},
};
// Where an object of that type names another file; 0 for nowhere.
HostProperty PathProperty(HostObjectType type) {
    // Types without a row give 0, which PropertiesToWrite takes as having no path to change.
    auto row = std::ranges::find(paths, type, &PathRow::type);
    return row != std::end(paths) ? row->path : 0;
}

uint64_t Checksum(std::string_view text) {
    uint64_t sum = 14695981039346656037u;
    // The cast matters where char is signed: a byte above 127 would otherwise set the high bits
    // too and give another sum. Files already saved can be read only as long as this calculation
    // stays the same.
    for (char character : text) sum = (sum ^ static_cast<uint8_t>(character)) * 1099511628211u;
    return sum;
}

// ---- Writing ----

class Writer {
  public:
    Writer(const Object& file, const std::string& name)
        : file_(file), name_(name), contents_(*file.contents) {}

    // The order is part of the format. Reader finds containers, paragraphs and insets among the
    // objects already made, so all objects come first. The proof comes last because it covers
    // everything before it. The text is moved out at the end, so a Writer serves for one call.
    std::string Write() {
        out_.text = firstWords;
        out_.Word(ObjectTypeNameByCode(static_cast<int32_t>(file_.Type())));
        WriteFile();
        EachObject([this](Object& each) { WriteObject(each); });
        EachObject([this](Object& each) { WriteParagraphs(each); });
        EachObject([this](Object& each) { WriteRuns(each); });
        WriteFacets();
        WriteConditions();
        WriteGone();
        WriteHome();
        AppendProof(out_.text);
        return std::move(out_.text);
    }

  private:
    template <class Visit>
    void EachObject(Visit visit) {
        for (HostObjectType type = 0; type <= highestType; ++type)
            for (Object* each = contents_.First(type); each; each = contents_.Next(each->id))
                visit(*each);
    }

    // Lines are ended by the one that follows, not by themselves. Call LookOf before this, never
    // between it and the end of the line, unless the look is known to be written already.
    void Begin(std::string_view word, HostId id) {
        out_.EndLine();
        out_.Word(word);
        out_.Id(id);
    }

    // The number of a list of properties, which is written when it is met for the first time.
    uint32_t LookOf(const PropertyBag& properties) {
        // Numbers follow the order of the look lines, from 1; 0 is the empty list and has no line.
        // Lists A, B and again A give two lines and the numbers 1, 2, 1.
        auto entries = properties.Entries();
        if (entries.empty()) return 0;
        // The quick way: a list whose entries lie at an address met before needs no text. This
        // holds only while the lists live and don't change, so don't pass a temporary one.
        auto [number, isNew] = looks_.try_emplace(entries.data(), 0);
        if (!isNew) return number->second;

        FileWriter line;
        auto count = static_cast<uint32_t>(entries.size());
        line(count);
        for (const PropertyBag::Entry& entry : entries) {
            WriteNumber(line.text, entry.property, Meaning::Property);
            line.text += ' ';
            line(entry.value);
        }
        // Equal lists at different addresses meet here by their text and share a number. The size
        // is taken before the insertion, so the first list gets 0 + 1 = 1.
        auto [same, isDifferent] =
            looksByText_.try_emplace(std::move(line.text), looksByText_.size() + 1);
        if (isDifferent) {
            out_.EndLine();
            out_.Word(look);
            out_.text += same->first;
        }
        return number->second = same->second;
    }

    // Its name and its window are not the file's affair.
    void WriteFile() {
        for (const PropertyBag::Entry& entry : file_.properties.Entries()) {
            const Property* property = FindProperty(file_.Type(), entry.property);
            // Left out are the name, properties that the table doesn't know and those it marks
            // with keepsFile.
            if (entry.property != PropertyCode::Name && property && !property->keepsFile)
                fileProperties_.Set(entry.property, entry.value);
        }
        // The reduced list is a member so that its entries stay in place for looks_ until all is
        // written.
        uint32_t look = LookOf(fileProperties_);
        out_.EndLine();
        out_.Word(file);
        out_(look);
    }

    const PropertyBag& PropertiesToWrite(const Object& each) {
        const HostProperty property = name_.empty() ? 0 : PathProperty(each.Type());
        if (!property) return each.properties;
        std::string path = each.Text(property);
        // NameSeenFrom is given backslashes alone, so that the spelling of the path makes no
        // difference. If the name comes back unchanged, the properties are written as they are,
        // with the path's own slashes.
        std::ranges::replace(path, '/', '\\');
        std::string seen = NameSeenFrom(name_, path);
        if (seen == path) return each.properties;
        // A name like "c.fm" becomes "./c.fm", while one with "../" in front stays. FindFiles
        // knows by these beginnings which paths it has to complete; others it leaves alone.
        if (!seen.starts_with(above)) seen.insert(0, here);
        namesOthers_ = true;
        PropertyBag& changed = changed_.emplace_back(each.properties);
        changed.Set(property, Value::String(seen));
        return changed;
    }
    void WriteObject(const Object& each) {
        // Or the reader would make something else of it.
        assert(checked_[each.Type()] || typeid(each) == typeid(*MakeObject(each.id)));
        // One object of each type is enough for the check, which makes a second object to compare
        // with.
        checked_[each.Type()] = true;
        uint32_t look = LookOf(PropertiesToWrite(each));
        Begin(object, each.id);
        out_(look);
    }

    void WriteParagraphs(const Object& each) {
        const TextObject* container = FindTextObject(contents_, each.id);
        // Containers without paragraphs get no line. The others list their paragraphs in order,
        // and an id of 0 ends the list, as ReadParagraphs expects.
        if (!container || !container->first) return;
        Begin(holds, each.id);
        for (const Paragraph* one = container->first; one; one = one->next) out_.Id(one->id);
        out_.Id(0);
    }

    void WriteRuns(const Object& each) {
        const TextHolder* holder = FindTextHolder(contents_, each.id);
        if (!holder || holder->runs.All().empty()) return;
        // Writes the looks that are still missing. The same calls in the loop below then only find
        // numbers; without this pass a look line would land in the middle of the text line.
        for (const Run& run : holder->runs.All()) LookOf(run.properties);
        Begin(text, each.id);
        auto count = static_cast<uint32_t>(std::ranges::distance(holder->runs.All()));
        out_(count);
        for (const Run& run : holder->runs.All()) {
            uint32_t look = LookOf(run.properties);
            out_(look, run.item);
            // An item of 0 means plain text, anything else an object's id; ReadRun makes the same
            // choice.
            run.item ? out_.Id(run.object) : out_(run.text);
        }
    }

    void WriteFacets() {
        for (Object* each = contents_.First(ObjectType::Inset); each;
             each = contents_.Next(each->id))
            for (auto& [name, value] : static_cast<Inset*>(each)->facets) {
                Begin(facet, each->id);
                out_(name, value);
            }
    }

    void WriteConditions() {
        const Conditions& conditions = contents_.conditions;
        for (auto& [name, condition] : conditions.expressions) {
            out_.EndLine();
            out_.Word(expression);
            out_(name, condition);
        }
        if (!conditions.active.empty()) {
            out_.EndLine();
            out_.Word(active);
            out_(conditions.active);
        }
        for (auto& [code, value] : conditions.settings) {
            out_.EndLine();
            out_.Word(setting);
            out_(code, value);
        }
        WriteMarkup();
        // Ends the last line begun so far. The lines that may still follow end themselves, so that
        // the proof starts on a line of its own.
        out_.EndLine();
    }
    void WriteMarkup() {
        const Markup& kept = contents_.markup;
        // Joined together, the four texts are empty only if each of them is, and then the line is
        // left out.
        if (!(kept.subset + kept.before + kept.after + kept.entities).empty()) {
            out_.EndLine();
            out_.Word(markup);
            out_(kept.subset, kept.before, kept.after, kept.entities);
        }
        for (const EntityUse& use : contents_.entityUses.all) {
            out_.EndLine();
            out_.Word(entity);
            // The file's name is repeated in each entity line, and ReadEntity sets it anew each
            // time.
            out_(contents_.entityUses.file, use.name, use.xml);
            for (HostId id : {use.around, use.first, use.last}) out_.Id(id);
        }
        if (contents_.firstNumbers.empty()) return;
        out_.EndLine();
        out_.Word(numbers);
        out_(contents_.firstNumbers);
    }
    // What came after all others of its type and was deleted: its id stays its own.
    void WriteGone() {
        for (HostObjectType type = 0; type <= highestType; ++type) {
            const HostId last = contents_.LastId(type);
            // Only a last id without an object needs a line. If numbers 1 to 3 were given and 3
            // was deleted, the objects alone would show 2 as the highest, and a new one could take
            // 3 again.
            if (!last || contents_.Find(last)) continue;
            out_.Word(gone);
            out_.Id(last);
            out_.EndLine();
        }
    }

    // Where the files are that don't go along when this one is copied.
    void WriteHome() {
        // Without a path seen from this file, the old place is of no use to the reader.
        if (!namesOthers_) return;
        out_.Word(home);
        out_(name_);
        out_.EndLine();
    }

    const Object& file_;
    const std::string& name_;
    const Contents& contents_;
    bool namesOthers_ = false;
    PropertyBag fileProperties_;
    std::deque<PropertyBag> changed_;  // They stay: looks_ knows them by their places.
    FileWriter out_;
    std::array<bool, highestType + 1> checked_{};
    std::unordered_map<const PropertyBag::Entry*, uint32_t> looks_;
    std::unordered_map<std::string, uint32_t> looksByText_;
};

// ---- Reading ----

class Reader {
  public:
    Reader(std::string_view text, Object& file, const std::string& name)
        : in_(text), file_(file), name_(name), contents_(*file.contents) {}

    // False means that the file is damaged; its contents may be partly filled by then.
    bool Read() {
        struct Line {
            std::string_view word;
            void (Reader::*read)();
        };
        constexpr Line lines[] = {
            {file, &Reader::ReadFile},     {look, &Reader::ReadLook},
            {object, &Reader::ReadObject}, {holds, &Reader::ReadParagraphs},
            {text, &Reader::ReadRuns},     {expression, &Reader::ReadExpression},
            {active, &Reader::ReadActive}, {setting, &Reader::ReadSetting},
            {facet, &Reader::ReadFacet},   {markup, &Reader::ReadMarkup},
            {entity, &Reader::ReadEntity}, {numbers, &Reader::ReadNumbers},
            {gone, &Reader::ReadGone},     {home, &Reader::ReadHome},
        };
        while (!in_.HasFailed() && !in_.AtEnd()) {
            std::string_view word = in_.Word();
            auto line = std::ranges::find(lines, word, &Line::word);
            // An unknown word fails the whole file instead of being skipped, so a new kind of line
            // needs a row in the table above.
            line == std::end(lines) ? in_.Fail() : (this->*line->read)();
        }
        // Waits for the last line, as the home line stands at the end and FileSeenAs needs it.
        FindFiles();
        // The texts go in only after the structure has been found sound; until then ReadRuns just
        // keeps them.
        return !in_.HasFailed() && IsStructureSound(contents_) && PutTextsIn(contents_, texts_);
    }

  private:
    void ReadLook() {
        uint32_t count = 0;
        in_(count);
        // The new list takes the next number, matching the order in which LookOf wrote them.
        PropertyBag& properties = looks_.emplace_back();
        for (; count > 0 && !in_.HasFailed(); --count) {
            std::string name(in_.Word());
            const HostPropertyRow* row = FindPropertyByName(name.c_str());
            Value value;
            in_(value);
            // Properties go by name, and one that isn't known, or whose value has an unfitting
            // type, fails the file.
            if (!row || !Fits(row->type, value.Record().type)) return in_.Fail();
            properties.Set(row->code, AtHome(std::move(value)));
        }
    }
    // A document or book that is named in its own file is the one that is being read.
    Value AtHome(Value value) const {
        // The id in the file dates from when it was saved, while the document being read has its
        // own now. Any id of the file's type is therefore replaced by that one.
        const HostTypedValue& record = value.Record();
        bool isFile = record.type == DataType::Id && HostTypeOf(record.object) == file_.Type();
        return isFile ? Value::Id(file_.id) : std::move(value);
    }

    PropertyBag TakeLook() {
        uint32_t number = 0;
        in_(number);
        // A look can be used only after its line. The number 0 is always there and gives an empty
        // list.
        if (number >= looks_.size()) in_.Fail();
        return in_.HasFailed() ? PropertyBag() : looks_[number];
    }

    void ReadFile() { file_.properties = TakeLook(); }
    void ReadObject() {
        HostId id = 0;
        in_.Id(id);
        PropertyBag properties = TakeLook();
        // Refuses an id that is already taken, and one whose number is 0.
        if (in_.HasFailed() || contents_.Find(id) || !NumberOf(id)) return in_.Fail();
        contents_.KeepFree(id);
        Object& made = contents_.Add(MakeObject(id));
        made.properties = properties;
        // Books from before don't say that their lists are made anew.
        if (made.Type() == ObjectType::BookComponent && !made.Find(PropertyCode::GenerateInclude))
            made.Set(PropertyCode::GenerateInclude, Value::Integer(1));
    }

    void FindFiles() {
        // Several objects often name the same file, so each path is worked out once; an empty
        // entry is one that hasn't been yet.
        std::unordered_map<std::string, std::string> found;
        for (const PathRow& row : paths)
            for (Object* each = contents_.First(row.type); each; each = contents_.Next(each->id)) {
                const std::string seen = each->Text(row.path);
                if (!seen.starts_with(here) && !seen.starts_with(above)) continue;
                std::string& file = found[seen];
                if (file.empty()) file = FileSeenAs(seen, row.type);
                each->Set(row.path, Value::String(file));
            }
    }
    // A copy of a document that was made without the files around it leads to the old ones. A book
    // has its own chapters.
    std::string FileSeenAs(const std::string& seen, HostObjectType type) const {
        const std::string file = FullName(seen, name_);
        // Say a document saved in C:\old names ./p.png and is copied to C:\new. If C:\new\p.png is
        // no file, the result is C:\old\p.png, whether or not that one exists. Without a home
        // line, the first answer stands.
        const bool isOwn = home_.empty() || type == ObjectType::BookComponent || IsFile(file);
        return isOwn ? file : FullName(seen, home_);
    }

    void ReadParagraphs() {
        HostId id = 0;
        in_.Id(id);
        TextObject* container = FindTextObject(contents_, id);
        if (!container) return in_.Fail();
        for (in_.Id(id); id; in_.Id(id)) {
            Paragraph* paragraph = FindParagraph(contents_, id);
            // A paragraph belongs to one container, so one that is listed twice fails here.
            // Linking each behind the last restores the saved order.
            if (!paragraph || paragraph->container) return in_.Fail();
            Link(*paragraph, *container, container->last);
        }
    }

    void ReadRuns() {
        HostId id = 0;
        uint32_t count = 0;
        in_.Id(id);
        in_(count);
        std::vector<Run> runs;
        // Runs are added one at a time and reading stops at the first failure, so a wrong count
        // reserves no memory in advance.
        for (; count > 0 && !in_.HasFailed(); --count) runs.push_back(ReadRun());
        // A second text line for the same object fails the file.
        if (!texts_.emplace(id, std::move(runs)).second) in_.Fail();
    }
    Run ReadRun() {
        PropertyBag properties = TakeLook();
        uint32_t item = 0;
        in_(item);
        if (item) {
            HostId object = 0;
            in_.Id(object);
            return Run::Item(item, object, properties);
        }
        std::string text;
        in_(text);
        return Run::Of(text, properties);
    }

    void ReadFacet() {
        HostId id = 0;
        std::string name;
        Value value;
        in_.Id(id);
        in_(name, value);
        // The type is tested before the cast below, which checks nothing itself.
        Object* inset = HostTypeOf(id) == ObjectType::Inset ? contents_.Find(id) : nullptr;
        if (!inset) return in_.Fail();
        static_cast<Inset*>(inset)->facets[name] = value;
    }

    void ReadExpression() {
        std::string name, condition;
        in_(name, condition);
        contents_.conditions.expressions[name] = condition;
    }
    void ReadMarkup() {
        Markup& kept = contents_.markup;
        in_(kept.subset, kept.before, kept.after, kept.entities);
    }
    void ReadEntity() {
        EntityUse& use = contents_.entityUses.all.emplace_back();
        in_(contents_.entityUses.file, use.name, use.xml);
        // The same order as in WriteMarkup: around, first, last.
        for (HostId* id : {&use.around, &use.first, &use.last}) in_.Id(*id);
    }
    void ReadNumbers() { in_(contents_.firstNumbers); }
    void ReadGone() {
        HostId id = 0;
        in_.Id(id);
        // Reserves the id of a deleted object, so that new ones don't get it.
        contents_.KeepFree(id);
    }
    void ReadHome() { in_(home_); }
    void ReadActive() { in_(contents_.conditions.active); }
    void ReadSetting() {
        uint32_t code = 0;
        Value value;
        in_(code, value);
        contents_.conditions.settings[code] = value;
    }

    FileReader in_;
    Object& file_;
    const std::string& name_;
    std::string home_;  // its name when it was saved
    Contents& contents_;
    std::vector<PropertyBag> looks_{1};  // 0 is an empty one
    SavedTexts texts_;
};

}  // namespace

void AppendProof(std::string& text) {
    // The sum is taken before the last word is added, so it covers exactly the part that ReadSaved
    // cuts off in front of that word.
    const uint64_t sum = Checksum(text);
    (text += lastWord) += std::to_string(sum) + '\n';
}

std::string SavedText(const Object& file, const std::string& name) {
    return Writer(file, name).Write();
}

HostObjectType TypeOfSaved(std::string_view text) {
    // Looks at the beginning only, and 0 means that it is no saved file. Whether the rest is whole
    // is for ReadSaved to find out.
    if (!text.starts_with(firstWords)) return 0;
    text.remove_prefix(firstWords.size());
    for (HostObjectType type : {ObjectType::Doc, ObjectType::Book})
        if (text.starts_with(ObjectTypeNameByCode(static_cast<int32_t>(type)))) return type;
    return 0;
}

bool ReadSaved(std::string_view text, Object& file, const std::string& name) {
    // Searched from the end, as the word may also occur in the document's own text.
    size_t end = text.rfind(lastWord);
    if (end == std::string_view::npos) return false;
    FileReader proof(text.substr(end + lastWord.size()));
    uint64_t sum = 0;
    proof(sum);
    std::string_view lines = text.substr(0, end);
    if (proof.HasFailed() || sum != Checksum(lines)) return false;
    // Drops the first line, which TypeOfSaved understands and Reader doesn't. If there is no line
    // end, find gives npos and min makes that the whole length, so nothing is left.
    lines.remove_prefix(std::min(lines.find('\n'), lines.size()));
    return Reader(lines, file, name).Read();
}

}  // namespace framemaker
