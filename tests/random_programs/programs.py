"""Random programs, as tuples for the model and as text for the engine."""

import pickle
import random

from model import (DataList, DataRecord, EArray, EStructure, EVector, Fields, IntList, Items, Run,
                   StringList, Unknown, Variable, size)

# What every program begins with. `#` makes the names of one program its own.
PREPARATION = """
vI# = 2; vT# = 'pq';
New StringList NewVar(vL#) 'a' 'bb' 'ccc';
New IntList NewVar(vN#) 4 5 6;
New DataList NewVar(vD#) Value(7) Value('dd') Value(vN#);
New DataRecord NewVar(vR#) a(1) b('rr') c(vL#);
New EVector NewVar(vV#); vV#.PushBack{8, 'vv', (vL#), (vR#)};
New EStructure NewVar(vS#) a('s') b(vD#);
New EArray NewVar(vA#) Count(2);
"""


def prepared_variables():
    strings = lambda: StringList(["a", "bb", "ccc"])
    numbers = lambda: IntList([4, 5, 6])
    data = lambda: DataList([7, "dd", numbers()])
    record = lambda: DataRecord(a=1, b="rr", c=strings())
    values = dict(vI=2, vT="pq", vL=strings(), vN=numbers(), vD=data(), vR=record(),
                  vV=EVector([8, "vv", strings(), record()]), vS=EStructure(a="s", b=data()),
                  vA=EArray([None, None]))
    return {name: Variable(value) for name, value in values.items()}


NAMES = list(prepared_variables())

# Of the operators between two operands. A sign in front of one is as strong as a power.
PRECEDENCES = {sign: strength for strength, signs in enumerate(
    ["& |", "= <> < <= > >= << >>", "+ -", "* / %", "^ #& #|"]) for sign in signs.split()}

ALL_LOOPS = 99999


class Writer:
    """Makes up a program."""

    def __init__(self, seed):
        self.random = random.Random(seed)
        self.functions = {}
        self.callable = []
        self.subs = []
        # Half of the programs have few lists: they come further in their loops.
        self.variables = self.names = NAMES if self.chance(0.5) else ["vI", "vI", "vI", "vT"]
        self.loops = 0  # around the statement that is being written
        self.kind = "main"

    def program(self):
        for letter in "ABC"[: self.random.randint(0, 3)]:
            names = "pq"[: self.random.randint(0, 2)]
            self.names = self.variables
            parameters = [(self.chance(0.4), name, self.chance(0.5) and self.expression(1))
                          for name in names]
            self.names = self.variables + list(names) * 4
            self.kind = "function"
            function = parameters, self.statements(4), self.expression(1)
            self.functions["F" + letter] = function
            self.callable.append("F" + letter)
        for name in "SA", "SB":
            self.names = self.variables + ["PARM1", "PARM2"] * 4
            self.kind = "sub"
            self.functions[name] = [], self.statements(3), None
            self.subs.append(name)
        self.names = self.variables
        self.kind = "main"
        return self.functions, self.statements(12)

    def chance(self, share):
        return self.random.random() < share

    def pick(self, **weights):
        return self.random.choices(list(weights), list(weights.values()))[0]

    # ---- Expressions ----

    def expression(self, depth):
        if not depth:
            return getattr(self, self.pick(literal=3, name=4, part=5))(0)
        kind = self.pick(literal=1, name=2, part=4, operation=8, prefix=1, parentheses=1, call=4,
                         pop=1)
        return getattr(self, kind)(depth - 1)

    def literal(self, _):
        return "literal", self.random.choice([0, 1, 2, 3, 9, 1.5, "x", "yz", "", "5"])

    def name(self, _):
        return "name", self.random.choice(self.names)

    def part(self, depth):
        whole = self.name(0)
        if self.variables is not NAMES and self.chance(0.8):
            return whole
        for _ in range(self.pick(a=5, aa=2, aaa=1).count("a")):
            whole = "part", whole, self.key(depth)
        return whole

    def key(self, depth):
        kind = self.pick(number=6, member=4, size=1, any=1)
        if kind == "number":
            return "literal", self.random.choice([1, 2, 3, 3, 4, -1])
        if kind == "any":
            return self.expression(depth)
        return "." + (self.random.choice("abc") if kind == "member" else "Size")

    def operation(self, depth):
        sign = self.random.choice(["+"] * 8 + [",", *PRECEDENCES])
        return "operation", sign, self.expression(depth), self.expression(depth)

    def prefix(self, depth):
        return "prefix", self.random.choice("--!~"), self.expression(depth)

    def parentheses(self, depth):
        return "parentheses", self.expression(depth)

    def call(self, depth):
        if not self.callable:
            return self.part(depth)
        name = self.random.choice(self.callable)
        arguments = [
            self.name(0) if by_reference else self.expression(depth)
            for by_reference, _, _ in self.functions[name][0]
        ]
        if arguments and self.chance(0.2):
            arguments.pop()
        return "call", name, tuple(arguments)

    def pop(self, _):
        return "pop", "vV", self.random.choice(["Front", "Back"])

    # ---- Statements ----

    def statements(self, most):
        return [self.statement() for _ in range(self.random.randint(1, most))]

    def statement(self):
        kind = self.pick(set=8, write=5, push=1, call=1, run=2, local=1, way=2,
                         **{"each": 1, "loop": 1, "if": 2} if self.loops < 3 else {})
        if kind == "if":
            cases = [(self.expression(1), self.statements(2))
                     for _ in self.pick(a=5, aa=2, aaa=1)]
            return kind, cases, self.statements(2) if self.chance(0.5) else []
        if kind == "loop":
            return kind, self.loop_options(), self.body()
        if kind == "way":
            return self.way()
        if kind == "local" and self.kind != "main":
            return kind, self.random.choice(self.variables), self.chance(0.8) and self.expression(1)
        if kind == "write":
            return kind, self.expression(2)
        if kind == "push":
            return kind, "vV", self.random.choice(["Front", "Back"]), self.expression(1)
        if kind == "call" and self.callable:
            return self.call(1)
        if kind == "run" and self.subs:
            arguments = [(self.chance(0.7), self.part(0)) for _ in "12"]
            return kind, self.random.choice(self.subs), arguments
        if kind == "each":
            name = self.random.choice(["vI", "vT"])
            return kind, name, self.expression(0), self.body()
        target = self.part(0) if self.chance(0.7) else self.name(0)
        value = self.expression(2)
        if self.chance(0.2):  # texts grow where they stand
            value = "operation", "+", ("operation", "+", target, self.expression(0)), value
        return "set", target, value

    def body(self):
        self.loops += 1
        statements = self.statements(3)
        self.loops -= 1
        return statements

    def loop_options(self):
        variable = self.name(0) if self.chance(0.8) else self.part(0)
        limit = "operation", self.random.choice(["<", "<=", "<>"]), variable, ("literal", 3)
        options = [("LoopVar", variable), ("Init", ("literal", self.random.randint(0, 2))),
                   ("Incr", ("literal", 1)), ("While", limit)]
        for option in "Init", "Incr", "While", "Until":
            if self.chance(0.1):
                options.append((option, self.expression(1)))
        if self.chance(0.1):
            options.append(("Forever", True))
        self.random.shuffle(options)
        return [option for option in options if self.chance(0.95)]

    def way(self):
        """Out of here; the main procedure must go on to its end."""
        ways = [("next",), ("leave", 1), ("leave", self.loops)] if self.loops else []
        if self.kind != "main":
            ways += [("next",), ("leave", 2), ("leave", ALL_LOOPS)]
        if self.kind == "function":
            ways += [("return", self.expression(1))] * 3
        return self.random.choice(ways or [("write", self.expression(1))])


# ---- The text ----


class Text:
    """The program as a script. Its names end in the number of the program."""

    WORDS = {"if": "cases", "return": "do_return"}  # those that Python needs

    def __init__(self, number):
        self.number = number

    def of(self, thing):
        return getattr(self, self.WORDS.get(thing[0], thing[0]))(*thing[1:])

    def literal(self, value):
        if isinstance(value, str):
            return f"'{value}'"
        return str(value) if value >= 0 else f"({value})"

    def name(self, name):
        return name if name.startswith("PARM") else f"{name}{self.number}"

    def parentheses(self, inner):
        return f"({self.of(inner)})"

    def part(self, whole, key):
        whole = self.of(whole)
        return whole + key if isinstance(key, str) else f"{whole}[{self.of(key)}]"

    def operation(self, sign, left, right):
        strength = PRECEDENCES.get(sign, 9)
        return f"{self.side(left, strength)} {sign} {self.side(right, strength + 1)}"

    def side(self, expression, strength):
        """In parentheses, unless it is at least that strong."""
        is_weak = (expression[0] == "operation" and PRECEDENCES.get(expression[1], -1) < strength or
                   expression[0] == "prefix" and expression[1] != "-")
        return f"({self.of(expression)})" if is_weak else self.of(expression)

    def prefix(self, sign, operand):
        return sign + self.side(operand, 9)

    def whole(self, expression):
        """In front of options and other arguments."""
        return self.side(expression, 0)

    def call(self, name, arguments):
        return f"{name}{self.number}{{{', '.join(map(self.whole, arguments))}}}"

    def run(self, name, arguments):
        given = "".join(" ByRef" * by_reference + " " + self.of(expression)
                        for by_reference, expression in arguments)
        return f"Run {name}{self.number}{given}"

    def pop(self, name, end):
        return f"{self.name(name)}.Pop{end}{{}}"

    def set(self, target, expression):
        place = self.of(target)
        if not place[0].isalpha():
            raise Unknown  # no statement begins so
        return f"{place} = {self.whole(expression)}"

    def write(self, expression):
        return f"Write {self.whole(expression)}"

    def push(self, name, end, expression):
        return f"{self.name(name)}.Push{end}{{{self.whole(expression)}}}"

    def each(self, name, expression, statements):
        return (f"Loop ForEach(Member) In({self.of(expression)}) LoopVar({self.name(name)}); "
                f"{self.all(statements)}EndLoop")

    def loop(self, options, statements):
        head = " ".join(name if value is True else f"{name}({self.of(value)})"
                        for name, value in options)
        return f"Loop {head}; {self.all(statements)}EndLoop"

    def cases(self, cases, otherwise):
        text = "Else".join(f"If {self.whole(condition)}\n{self.all(statements)}"
                           for condition, statements in cases)
        if not cases:
            return self.all(otherwise)
        return text + (f"Else {self.all(otherwise)}" if otherwise else "") + "EndIf"

    def next(self):
        return "LoopNext"

    def leave(self, levels):
        return "LeaveSub" if levels == ALL_LOOPS else f"LeaveLoop {levels}"

    def do_return(self, expression):
        return f"Return {self.whole(expression)}"

    def local(self, name, expression):
        return f"Local {self.name(name)}" + (f"({self.of(expression)})" if expression else "")

    def all(self, statements):
        return "".join(self.of(statement) + ";\n" for statement in statements)

    def function(self, name, function):
        parameters, statements, result = function
        if not result:
            return f"Sub {name}{self.number};\n{self.all(statements)}EndSub\n"
        names = "".join(" ByRef" * by_reference + " " + self.name(parameter) +
                        (f"({self.of(default)})" if default else "")
                        for by_reference, parameter, default in parameters)
        return (f"Function {name}{self.number}{names};\n{self.all(statements)}"
                f"Return {self.whole(result)};\nEndFunc\n")

    def program(self, functions, statements):
        return (PREPARATION.replace("#", str(self.number)) + self.all(statements) +
                "".join(self.function(*each) for each in functions.items()))


# ---- What it leaves behind ----


def leaves(value, place, depth=0):
    """Statements that write every value that a place holds."""
    if isinstance(value, (Items, Fields)):
        yield "write", ("operation", "+", ("literal", "size "), ("part", place, ".Size"))
        if depth < 3:
            for number in range(1, size(value) + 1):
                part = "part", place, ("literal", number)
                yield from leaves(value.get(number), part, depth + 1)
    else:
        yield "write", place


def expected(functions, statements):
    """What the program prints, and the program with a look at all variables at its end. Statements
    that the model knows nothing of are left out."""
    run = Run(functions)
    run.variables = prepared_variables()
    known = []
    for statement in statements:
        before = pickle.dumps((run.variables, run.output))
        try:
            run.run([statement])
            known.append(statement)
        except Unknown:
            run.variables, run.output = pickle.loads(before)
    look = [statement for name in NAMES
            for statement in leaves(run.variables[name].value, ("name", name))]
    run.left += len(look)
    run.run(look)
    return run.output, known + look
