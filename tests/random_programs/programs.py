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


class Writer:
    """Makes up a program."""

    def __init__(self, seed):
        self.random = random.Random(seed)
        self.functions = {}
        self.callable = []
        self.subs = []
        self.names = NAMES

    def program(self):
        for letter in "ABC"[: self.random.randint(0, 3)]:
            parameters = [(self.chance(0.4), name) for name in "pq"[: self.random.randint(0, 2)]]
            self.names = NAMES + [name for _, name in parameters] * 4
            function = parameters, self.statements(2), self.expression(1)
            self.functions["F" + letter] = function
            self.callable.append("F" + letter)
        for name in "SA", "SB":
            self.names = NAMES + ["PARM1", "PARM2"] * 4
            self.functions[name] = [], self.statements(3), None
            self.subs.append(name)
        self.names = NAMES
        return self.functions, self.statements(12)

    def chance(self, share):
        return self.random.random() < share

    def pick(self, **weights):
        return self.random.choices(list(weights), list(weights.values()))[0]

    # ---- Expressions ----

    def expression(self, depth):
        if not depth:
            return getattr(self, self.pick(literal=3, name=4, part=5))(0)
        kind = self.pick(literal=1, name=2, part=4, operation=6, parentheses=1, call=4, pop=1)
        return getattr(self, kind)(depth - 1)

    def literal(self, _):
        return "literal", self.random.choice([0, 1, 2, 3, 9, "x", "yz", "", "5"])

    def name(self, _):
        return "name", self.random.choice(self.names)

    def part(self, depth):
        whole = self.name(0)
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
        sign = self.random.choice("+++++-*%=<&|,")
        return "operation", sign, self.expression(depth), self.expression(depth)

    def parentheses(self, depth):
        return "parentheses", self.expression(depth)

    def call(self, depth):
        if not self.callable:
            return self.part(depth)
        name = self.random.choice(self.callable)
        arguments = [
            self.name(0) if by_reference else self.expression(depth)
            for by_reference, _ in self.functions[name][0]
        ]
        return "call", name, tuple(arguments)

    def pop(self, _):
        return "pop", "vV", self.random.choice(["Front", "Back"])

    # ---- Statements ----

    def statements(self, most):
        return [self.statement() for _ in range(self.random.randint(1, most))]

    def statement(self):
        kind = self.pick(set=8, write=5, push=1, call=1, run=2, each=1)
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
            return kind, name, self.expression(0), self.statements(2)
        return "set", self.part(0) if self.chance(0.7) else self.name(0), self.expression(2)


# ---- The text ----


class Text:
    """The program as a script. Its names end in the number of the program."""

    def __init__(self, number):
        self.number = number

    def of(self, thing):
        return getattr(self, thing[0])(*thing[1:])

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
        sides = [f"({self.of(side)})" if side[0] == "operation" else self.of(side)
                 for side in (left, right)]
        return f"{sides[0]} {sign} {sides[1]}"

    def whole(self, expression):
        """In front of options and other arguments."""
        is_list = expression[:2] == ("operation", ",")
        return f"({self.of(expression)})" if is_list else self.of(expression)

    def call(self, name, arguments):
        return f"{name}{self.number}{{{', '.join(map(self.whole, arguments))}}}"

    def run(self, name, arguments):
        given = "".join(" ByRef" * by_reference + " " + self.of(expression)
                        for by_reference, expression in arguments)
        return f"Run {name}{self.number}{given}"

    def pop(self, name, end):
        return f"{self.name(name)}.Pop{end}{{}}"

    def set(self, target, expression):
        return f"{self.of(target)} = {self.whole(expression)}"

    def write(self, expression):
        return f"Write {self.whole(expression)}"

    def push(self, name, end, expression):
        return f"{self.name(name)}.Push{end}{{{self.whole(expression)}}}"

    def each(self, name, expression, statements):
        return (f"Loop ForEach(Member) In({self.of(expression)}) LoopVar({self.name(name)}); "
                f"{self.all(statements)}EndLoop")

    def all(self, statements):
        return "".join(self.of(statement) + ";\n" for statement in statements)

    def function(self, name, function):
        parameters, statements, result = function
        if not result:
            return f"Sub {name}{self.number};\n{self.all(statements)}EndSub\n"
        names = "".join(" ByRef" * by_reference + " " + self.name(parameter)
                        for by_reference, parameter in parameters)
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
