"""What a program of assignments, parts of values, functions and containers must print.

An operand that names something is read when its operator works, not before: `vX + F{}` sees what F
does to vX. A place is a variable and the keys behind it, so the same holds for `vL[1] + F{}`.
Lists and records are copied when they are assigned, script objects are shared.

Fault: the statement fails, and the program goes on.
Unknown: nobody has decided what happens, so such a program proves nothing.
"""

import copy
import operator


class Fault(Exception):
    pass


class Unknown(Exception):
    pass


class Way(Exception):
    """A statement that leaves others behind it out."""


class Next(Way):
    pass


class Leave(Way):
    def __init__(self, levels):
        self.levels = levels


class Return(Way):
    def __init__(self, value=None):
        self.value = value


# ---- Values: int, float, str, None for Null, and what follows ----


class Items:
    """Values by number, from 1; -1 is the last."""

    def __init__(self, items=()):
        self.items = list(items)

    def position(self, key):
        """The place of an element, or where a new one goes, and whether there is one."""
        if not isinstance(key, int):
            raise Fault
        at = key + len(self.items) + 1 if key < 0 else key
        return max(1, min(at, len(self.items) + 1)) - 1, 1 <= at <= len(self.items)

    def get(self, key):
        at, exists = self.position(key)
        if not exists:
            return self.missing()
        return self.items[at]

    def set(self, key, value):
        at, exists = self.position(key)
        self.items[at : at + exists] = [self.convert(value)]

    def missing(self):
        raise Fault

    def convert(self, value):
        return value


class StringList(Items):
    def convert(self, value):
        return text(value)


class IntList(Items):
    def convert(self, value):
        return number(value)


class DataList(Items):
    def missing(self):
        return None


class Fields:
    """Values by name or number. Names that nobody assigned read Null."""

    def __init__(self, **fields):
        self.fields = fields

    def name(self, key):
        if not isinstance(key, int):
            return text(key)
        if not 1 <= key <= len(self.fields):
            return self.missing()
        return list(self.fields)[key - 1]

    def get(self, key):
        return self.fields.get(self.name(key))

    def set(self, key, value):
        name = self.name(key)
        if name is None:
            raise Fault
        self.fields[name] = value


class DataRecord(Fields):
    def missing(self):
        return None


class Shared:
    def __deepcopy__(self, _):
        return self


class EStructure(Shared, Fields):
    def missing(self):
        raise Fault


class EVector(Shared, Items):
    def position(self, key):
        if not isinstance(key, int):
            raise Unknown
        if not 1 <= key <= len(self.items):
            raise Fault
        return key - 1, True


class EArray(EVector):
    pass


def text(value):
    if value is None:
        return ""
    if isinstance(value, (int, str)):
        return str(value)
    if isinstance(value, float):
        return f"{value:f}"
    raise Unknown


def number(value):
    if value is None:
        return 0
    if isinstance(value, float):
        if abs(value) >= 2**31:
            raise Unknown
        return int(value)
    if isinstance(value, str):
        if not value.isdigit():
            raise Unknown
        return min(int(value), 2**31 - 1)
    if isinstance(value, int):
        return (value + 2**31) % 2**32 - 2**31
    raise Unknown


def truth(value):
    if isinstance(value, Shared) and not size(value):
        raise Unknown
    return size(value) > 0 if isinstance(value, (Items, Fields)) else bool(value)


def size(value):
    if isinstance(value, str):
        return len(value)
    if isinstance(value, Items):
        return len(value.items)
    if isinstance(value, Fields):
        return len(value.fields)
    if value is None:
        raise Unknown
    return 1


def copied(value, room=100):
    """Programs that grow without end prove nothing, and the console breaks long lines."""
    left = [value]
    for each in left:
        room -= len(each) if isinstance(each, str) else 1
        if room < 0:
            raise Unknown
        if isinstance(each, (Items, Fields)) and not isinstance(each, Shared):
            left += each.items if isinstance(each, Items) else each.fields.values()
    return copy.deepcopy(value)


# ---- Parts ----


def get_part(value, key):
    """key: an index, or a name behind a dot."""
    if key == ".Size":
        return size(value)
    if isinstance(key, str) and key.startswith("."):
        if not isinstance(value, Fields):
            raise Unknown
        return value.get(key[1:])
    if isinstance(value, (Items, Fields)):
        return value.get(key)
    if isinstance(value, str):
        return Items(value).get(key)
    if not isinstance(key, int) or isinstance(value, float):
        raise Unknown
    return value if key == 1 else 0


def set_part(value, key, new):
    """The value with its new part: the same list, record or object, but another text."""
    if isinstance(key, str) and key.startswith("."):
        if not isinstance(value, Fields) or key == ".Size":
            raise Unknown
        value.set(key[1:], new)
    elif isinstance(value, (Items, Fields)):
        value.set(key, new)
    elif isinstance(value, str):
        letters = Items(value)
        if isinstance(key, int) and letters.position(key)[1]:
            letters.set(key, text(new)[:1])
        else:
            letters.set(key, text(new))
        return "".join(letters.items)
    else:
        raise Fault
    return value


class Variable:
    def __init__(self, value=None):
        self.value = value

    def read(self):
        return self.value

    def assign(self, new):
        self.value = new


class Place:
    """A variable, or a part of a place. Reading and assigning follow the keys anew."""

    def __init__(self, owner, *key):
        self.owner = owner
        self.key = key
        self.whole = None  # what such a place belonged to then

    def refer(self):
        """For a parameter. What that means when the whole has been replaced is open."""
        try:
            whole = self.owner.read() if self.key else None
            if self.depth() > 1:
                self.read()
        except Fault:
            raise Unknown
        reference = Place(self.owner, *self.key)
        reference.whole = whole if isinstance(whole, (Items, Fields)) else None
        return reference

    def check(self):
        if self.whole is not None and self.owner.read() is not self.whole:
            raise Unknown

    def read(self):
        self.check()
        if not self.key:
            return self.owner.read()
        try:
            value = self.owner.read()
        except Fault:
            if str(self.key[0]).startswith("."):
                raise Unknown  # some members of nothing are Null, others an error
            raise
        return get_part(value, *self.key)

    def assign(self, new):
        self.check()
        if not self.key:
            self.owner.assign(new)
            return
        old = self.find_owner()
        changed = set_part(old, *self.key, new)
        if changed is not old:
            self.owner.assign(changed)

    def find_owner(self):
        """The value that gets a new part. What happens to parts of numbers and of characters, and of
        what isn't there, is open."""
        if not isinstance(self.owner, Place) or not self.owner.key:
            return self.owner.read()
        try:
            whole, value = self.owner.owner.read(), self.owner.read()
        except Fault:
            raise Unknown
        if isinstance(whole, str) or not isinstance(value, (str, Items, Fields)):
            raise Unknown
        return value

    def depth(self):
        return len(self.key) + (self.owner.depth() if isinstance(self.owner, Place) else 0)


# ---- Operators ----

COMPARISONS = {
    "=": operator.eq,
    "<>": operator.ne,
    "<": operator.lt,
    "<=": operator.le,
    ">": operator.gt,
    ">=": operator.ge,
}


def quotient(left, right):
    if not right:
        return 0
    return left / right if isinstance(left, float) else int(left / right)


def remainder(left, right):
    return left - right * quotient(left, right) if right else 0


def power(base, exponent):
    if exponent >= 0:
        return pow(base, exponent, 2**32)
    try:
        return 1 / float(base) ** -exponent
    except OverflowError:
        return -0.0 if base < 0 and exponent % 2 else 0.0
    except ZeroDivisionError:
        return 0.0


ARITHMETIC = {"+": operator.add, "-": operator.sub, "*": operator.mul, "/": quotient}
WHOLE_ONLY = {"%": remainder, "^": power}
BITS = {
    "#&": operator.and_,
    "#|": operator.or_,
    "<<": lambda left, right: left << (right & 31),
    ">>": lambda left, right: left >> (right & 31),
}


def apply(sign, left, right):
    if sign == ",":
        return EVector([copied(left), copied(right)])
    if sign in "&|":
        both = [truth(value) for value in (left, right)]
        return int(all(both) if sign == "&" else any(both))
    if isinstance(left, str) or isinstance(right, str):
        return apply_to_texts(sign, left, right)
    if isinstance(left, float) or isinstance(right, float):
        left, right = (each if isinstance(each, float) else float(number(each))
                       for each in (left, right))
        if sign in WHOLE_ONLY:
            raise Fault
        if sign in ARITHMETIC:
            return float(ARITHMETIC[sign](left, right))
    else:
        left, right = number(left), number(right)
    if sign in COMPARISONS:
        return int(COMPARISONS[sign](left, right))
    if sign in BITS:
        return number(BITS[sign](number(left), number(right)))
    result = {**ARITHMETIC, **WHOLE_ONLY}[sign](left, right)
    return result if isinstance(result, float) else number(result)


def apply_to_texts(sign, left, right):
    if sign in COMPARISONS:
        return int(COMPARISONS[sign](text(left), text(right)))
    if sign == "+":
        return text(left) + text(right)
    if sign == "*" and (isinstance(left, int) or isinstance(right, int)):
        count = min(value for value in (left, right) if isinstance(value, int))
        if count < 0:
            raise Fault
        if count > 1000:
            raise Unknown
        return left * right
    for value in (left, right):
        text(value)
    raise Fault


def apply_prefix(sign, value):
    if sign == "!":
        return int(not truth(value))
    if sign == "~":
        if not isinstance(value, int):
            raise Fault
        return ~value
    return -value if isinstance(value, float) else number(-number(value))


# ---- Programs: tuples, whose first word says what they are ----


class Run:
    """Carries out a program and keeps what it prints; a statement that fails prints FAULT."""

    FAULT = "!"
    MOST_STATEMENTS = 2000

    def __init__(self, functions):
        self.functions = functions  # name: ([(by reference, name, default)], statements, result)
        self.variables = {}
        self.scopes = [({}, {})]  # the local variables and the parameters of each call
        self.output = []
        self.changes = 0  # so far
        self.left = self.MOST_STATEMENTS

    def find(self, name):
        for scope in *self.scopes[-1], self.variables:
            if name in scope:
                return scope[name]
        raise Unknown

    # ---- Expressions give a value or a place ----

    def evaluate(self, expression):
        return getattr(self, expression[0])(*expression[1:])

    def value(self, expression):
        return self.follow(self.evaluate(expression))

    def follow(self, operand):
        return operand.read() if isinstance(operand, Place) else operand

    def literal(self, value):
        return value

    def name(self, name):
        found = self.find(name)
        return found if isinstance(found, Place) else Place(found)

    def parentheses(self, inner):
        return self.evaluate(inner)

    def part(self, whole, key):
        try:
            whole = self.evaluate(whole)
        except Fault:
            if not isinstance(key, str):
                self.check_silence(key)
            raise
        if not isinstance(key, str):
            before = self.changes
            key = self.key(key)
            self.check_depth(whole, before)
        if not isinstance(whole, Place):
            return get_part(whole, key)
        if not (whole.key or isinstance(whole.read(), Shared)):
            # An element of a variable's text or list of one type is a value of its own.
            part = get_part(whole.read(), key)
            if part is None or isinstance(whole.read(), (str, int, StringList, IntList)):
                return part
        return Place(whole, key)

    def key(self, expression):
        key = self.value(expression)
        if not isinstance(key, (int, str)):
            raise Unknown
        return key

    def operation(self, sign, left, right):
        try:
            operand = self.evaluate(left)
        except Fault:
            self.check_silence(right)
            raise
        before = self.changes
        right = self.value(right)
        self.check_depth(operand, before, left)
        return apply(sign, self.follow(operand), right)

    def prefix(self, sign, operand):
        return apply_prefix(sign, self.value(operand))

    def check_depth(self, operand, before, expression=()):
        """Whether a part of a part, or of a number, is read before or after what stands behind it is
        open."""
        while expression[:1] == ("parentheses",):
            expression = expression[1]
        is_deep = expression[:1] == ("part",) and (expression[1][0] == "part" or
                                                   isinstance(operand, int))
        if self.changes != before and (is_deep or
                                       isinstance(operand, Place) and operand.depth() > 1):
            raise Unknown

    def check_silence(self, expression):
        """Whether it is still evaluated when the operand before it has failed is open."""
        before = self.changes, len(self.output)
        try:
            self.evaluate(expression)
        except Fault:
            pass
        if before != (self.changes, len(self.output)):
            raise Unknown

    def call(self, name, arguments):
        parameters, statements, result = self.functions[name]
        given = []
        for argument in arguments:
            while argument[0] == "parentheses":
                argument = argument[1]
            given.append(self.name(argument[1]) if argument[0] == "name" else
                         Variable(copied(self.value(argument))))
        scope = {}
        failed = False
        for (by_reference, parameter, _), operand in zip(parameters, given):
            failed = False
            if by_reference:
                if not isinstance(operand, Place):
                    raise Unknown
                scope[parameter] = operand.refer()
                continue
            try:
                scope[parameter] = Variable(copied(operand.read()))
            except Fault:
                failed = True
        for _, parameter, default in parameters[len(given) :]:
            failed = False
            try:
                scope[parameter] = Variable(copied(self.value(default)) if default else None)
            except Fault:
                failed = True
        if failed:
            raise Fault
        try:
            self.run_call(scope, statements + [("return", result)])
        except Return as way:
            return way.value

    def run_call(self, scope, statements):
        self.scopes.append(({}, scope))
        try:
            self.run(statements)
        except (Next, Leave):
            pass
        finally:
            self.scopes.pop()

    def vector(self, name):
        vector = self.find(name).read()
        if type(vector) is not EVector:
            raise Unknown
        return vector.items

    def pop(self, name, end):
        items = self.vector(name)
        if not items:
            raise Fault
        self.changes += 1
        return items.pop(0 if end == "Front" else -1)

    # ---- Statements ----

    def run(self, statements):
        for statement in statements:
            self.left -= 1
            if self.left < 0:
                raise Unknown
            try:
                getattr(self, "do_" + statement[0])(*statement[1:])
            except Fault:
                self.output.append(self.FAULT)

    def do_set(self, target, expression):
        if target[0] == "literal":
            raise Unknown
        value = copied(self.value(expression))
        place = self.place(target)
        self.changes += 1
        place.assign(value)

    def place(self, target):
        if target[0] == "name":
            return self.name(target[1])
        _, whole, key = target
        return Place(self.place(whole), key if isinstance(key, str) else self.key(key))

    def do_write(self, expression):
        """The console breaks long texts."""
        line = text(self.value(expression))
        width = 129 if len(line) > 250 else 250
        self.output += [line[at : at + width] for at in range(0, len(line) or 1, width)]

    def do_call(self, name, arguments):
        self.call(name, arguments)

    def do_run(self, name, arguments):
        """The first argument that fails ends the call."""
        scope = {}
        for number, (by_reference, expression) in enumerate(arguments, 1):
            if expression[0] == "literal" and str(expression[1]).startswith("-"):
                raise Unknown  # in parentheses it would be the value of the word in front
            scope[f"PARM{number}"] = (self.place(expression).refer() if by_reference else
                                      Variable(copied(self.value(expression))))
        self.run_call(scope, self.functions[name][1])

    def do_push(self, name, end, expression):
        value = copied(self.value(expression))
        items = self.vector(name)
        self.changes += 1
        items.insert(0 if end == "Front" else len(items), value)

    def do_each(self, name, expression, statements):
        """Walks the living list: what the body changes is what the loop meets."""
        members = self.value(expression)
        if not isinstance(members, (StringList, IntList, DataList, DataRecord)):
            raise Unknown
        at, count = 1, size(members)
        while at <= min(count, size(members)):
            self.changes += 1
            self.find(name).assign(copied(members.get(at)))
            if not self.goes_on_after(statements):
                break
            at += 1

    def goes_on_after(self, statements):
        """Carries out one round of a loop."""
        self.left -= 1
        try:
            self.run(statements)
        except Next:
            pass
        except Leave as way:
            if way.levels > 1:
                raise Leave(way.levels - 1)
            return False
        return True

    def do_loop(self, options, statements):
        """options: (name, expression)"""
        options = dict(options)
        variable = options.get("LoopVar")
        if variable and "Init" in options:
            self.do_set(variable, options["Init"])
        while self.has_reason(**options):
            if not self.goes_on_after(statements):
                break
            if variable and "Incr" in options:
                self.do_set(variable, ("operation", "+", variable, options["Incr"]))

    def has_reason(self, While=None, Until=None, Forever=None, **_):
        """A test that fails counts as 0 for While, and ends the loop for Until."""
        if Forever:
            return True
        try:
            if While and number(self.value(While)) == 1:
                return True
        except Fault:
            pass
        return Until is not None and number(self.value(Until)) == 0

    def do_if(self, cases, otherwise):
        """cases: (condition, statements)"""
        for condition, statements in cases:
            try:
                holds = truth(self.value(condition))
            except Fault:
                holds = False
            if holds:
                return self.run(statements)
        self.run(otherwise)

    def do_leave(self, levels):
        raise Leave(levels)

    def do_next(self):
        raise Next

    def do_return(self, expression):
        value = None
        try:
            value = copied(self.value(expression))
        except Fault:
            self.output.append(self.FAULT)
        raise Return(value)

    def do_local(self, name, expression):
        value = copied(self.value(expression)) if expression else None
        self.changes += 1
        self.scopes[-1][0].setdefault(name, Variable()).assign(value)
