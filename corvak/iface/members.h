// What scripts see of a class: one row a property, one a method.
//
//     const Property EDb::properties[] = {
//         {"IsOpen", Reads<&EDb::IsOpen>},
//         {"User|UserId", Reads<&EDb::user_>, Writes<&EDb::SetUser>},
//     };
//     const Method EDb::methods[] = {
//         {"SqlCommand", Calls<&EDb::SqlCommand>, "Command, Unicode", LastDecides},
//     };
//
// A name may have synonyms, separated by "|". Case doesn't matter.
//
// `Reads` and `Writes` take a data member or a member function. A function that is read answers the
// value, or puts it into a `Result&` and answers a status; one that is written takes the value as
// the type that it wants and answers a status or nothing. A row without `Writes` is read only.
//
// `Calls` takes a member function. It gets the arguments in the order of the row's list, converted
// to the types of its parameters: a `std::optional` is empty when the argument wasn't given, any
// other is 0 or an empty text. Beside these it can have a `Result&` for what the method answers,
// and `Arguments` for the whole list as it came. It returns a status or nothing. Scripts can pass
// every argument as "FuncArg1", "FuncArg2" ... too.
#pragma once

#include <optional>
#include <span>
#include <tuple>
#include <type_traits>

#include "corvak/iface/values.h"

namespace corvak {

class ExtObject;

using Arguments = std::span<extension::NamedArg>;
inline Arguments ArgumentsOf(extension::NamedArgList* list) {
    return list && list->count > 0 ? Arguments(list->items, list->count) : Arguments();
}

// When a new object gets its options, in whatever order the script has them.
enum PropertyOrder {
    SetFirst,
    Chooses,  // from what others bring
    SetLast,  // it holds over the choice
};

struct Property {
    std::string_view names;
    int32_t (*get)(ExtObject& object, Result& result);
    int32_t (*set)(ExtObject& object, const Value& value) = nullptr;
    PropertyOrder order = SetFirst;
};

// How a method treats arguments that it doesn't know, and two of one name. It isn't called when an
// argument has the wrong type.
enum ArgumentRule {
    SkipUnknown,    // the last of two counts
    RefuseUnknown,  // the same, but -2408 for an unknown one
    LastDecides,    // the same, but what was wrong is forgotten when the last argument is right
    FirstCounts,    // unknown ones are skipped
};

struct Method {
    std::string_view names;
    int32_t (*call)(ExtObject& object, const Method& method, Arguments arguments, Result& result);
    std::string_view arguments{};
    ArgumentRule rule = SkipUnknown;
};

// A class's members. Names that it doesn't know are looked for in its base.
struct Members {
    std::span<const Property> properties;
    std::span<const Method> methods;
    // The names that the debugger lists, up to a null. Without a list it shows those that every
    // object has.
    const char* const* shown = nullptr;
    const Members* base = nullptr;

    const Property* FindProperty(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const;
};

// Is the name one of "NAME|SYNONYM|..."?
bool IsOneOf(std::string_view names, std::string_view name);
// The place of an argument in "FIRST, SECOND|SYNONYM, ..."; -1 for an unknown name.
int32_t ArgumentPlace(std::string_view names, std::string_view name);

// The object has no use for the option, and the engine warns of it.
inline void Ignore(extension::NamedArg& option) {
    option.name = nullptr;
}
inline void IgnoreUnknown(std::string_view names, Arguments options) {
    for (extension::NamedArg& option : options)
        if (option.name && ArgumentPlace(names, option.name) < 0) Ignore(option);
}

// ---- How `Reads`, `Writes` and `Calls` work ----

namespace members {

// Where an argument goes.
struct Target {
    void* place;
    int32_t (*read)(void* place, const Value& value);
    bool given = false;
};
int32_t Bind(std::string_view names, ArgumentRule rule, Arguments arguments,
             std::span<Target> targets);

template <class Content>
int32_t Read(const Value& value, Content& place) {
    return value.Get(place);
}
template <class Content>
int32_t Read(const Value& value, std::optional<Content>& place) {
    Content content{};
    const int32_t status = value.Get(content);
    if (!status) place = std::move(content);
    return status;
}
template <class Content>
Target TargetOf(Content& place) {
    return {&place, [](void* place, const Value& value) {
                return Read(value, *static_cast<Content*>(place));
            }};
}

template <class Object, class Member>
Object ObjectOf(Member Object::*);
template <auto member>
using ClassOf = decltype(ObjectOf(member));

// A parameter of a method: where its argument waits, and how it is passed.
template <class Content>
struct Passed {
    Content value{};

    void AddTo(Target* targets, size_t& count) { targets[count++] = TargetOf(value); }
    Content& Pass(Arguments, Result&) { return value; }
};
template <>
struct Passed<Result&> {
    void AddTo(Target*, size_t&) {}
    Result& Pass(Arguments, Result& result) { return result; }
};
template <>
struct Passed<Arguments> {
    void AddTo(Target*, size_t&) {}
    Arguments Pass(Arguments arguments, Result&) { return arguments; }
};

template <class Parameter>
using PassedAs = Passed<std::conditional_t<std::is_same_v<Parameter, Result&>, Parameter,
                                           std::remove_cvref_t<Parameter>>>;

// A function that answers nothing succeeds.
template <class Function>
int32_t StatusOf(Function function) {
    if constexpr (std::is_void_v<decltype(function())>) {
        function();
        return 0;
    } else {
        return function();
    }
}

template <class Object, class Answer, class... Parameters>
int32_t CallWith(Object& object, Answer (Object::*function)(Parameters...), const Method& method,
                 Arguments arguments, Result& result) {
    std::tuple<PassedAs<Parameters>...> passed;
    Target targets[sizeof...(Parameters) + 1];
    size_t count = 0;
    std::apply([&](auto&... each) { (each.AddTo(targets, count), ...); }, passed);
    if (const int32_t status = Bind(method.arguments, method.rule, arguments, {targets, count}))
        return status;
    if constexpr (!(std::is_same_v<std::remove_cvref_t<Parameters>, Arguments> || ...))
        IgnoreUnknown(method.arguments, arguments);
    return std::apply(
        [&](auto&... each) {
            return StatusOf([&] { return (object.*function)(each.Pass(arguments, result)...); });
        },
        passed);
}

template <class Object, class Answer, class Parameter>
int32_t WriteWith(Object& object, Answer (Object::*function)(Parameter), const Value& value) {
    std::remove_cvref_t<Parameter> content{};
    if (const int32_t status = value.Get(content)) return status;
    return StatusOf([&] { return (object.*function)(content); });
}

}  // namespace members

// The values of the arguments go to the places, in the order of the names.
template <class... Contents>
int32_t TakeArguments(Arguments arguments, std::string_view names, ArgumentRule rule,
                      Contents&... places) {
    members::Target targets[] = {members::TargetOf(places)...};
    return members::Bind(names, rule, arguments, targets);
}

// For `Create`, which ignores all others.
template <class... Contents>
int32_t TakeOptions(Arguments options, std::string_view names, Contents&... places) {
    IgnoreUnknown(names, options);
    return TakeArguments(options, names, SkipUnknown, places...);
}

template <auto member>
int32_t Reads(ExtObject& base, Result& result) {
    auto& object = static_cast<members::ClassOf<member>&>(base);
    if constexpr (std::is_member_object_pointer_v<decltype(member)>)
        return result.Set(object.*member);
    else if constexpr (std::is_invocable_v<decltype(member), decltype(object), Result&>)
        return members::StatusOf([&] { return (object.*member)(result); });
    else
        return result.Set((object.*member)());
}

template <auto member>
int32_t Writes(ExtObject& base, const Value& value) {
    auto& object = static_cast<members::ClassOf<member>&>(base);
    if constexpr (!std::is_member_object_pointer_v<decltype(member)>)
        return members::WriteWith(object, member, value);
    else if constexpr (std::is_base_of_v<EVarData, std::remove_cvref_t<decltype(object.*member)>>)
        return (object.*member).SetData(value);
    else
        return value.Get(object.*member);
}

template <auto function>
int32_t Calls(ExtObject& object, const Method& method, Arguments arguments, Result& result) {
    return members::CallWith(static_cast<members::ClassOf<function>&>(object), function, method,
                             arguments, result);
}

}  // namespace corvak
