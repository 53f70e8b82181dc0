"""Puts sources into batches that compile as one file each, since neighbours need the same headers.

batches.py FOLDER NAME COUNT ROOT < list of sources (relative to ROOT)

writes FOLDER/NAME_0.cpp to NAME_<COUNT-1>.cpp. Names that a file has for itself (`ROW`, `IconOf`) may stay short: two
files meet in a batch only when neither would read the other's names. A file stays where it is as long as that holds, so
that an edit compiles one batch anew. A new build folder begins with the batches of cmake/Batches.txt, so that all checkouts on a
machine find each other's objects in the compiler cache.

batches.py --keep BUILD    writes that file from the batches of a build folder
"""
import collections
import os
import pickle
import re
import sys

NOISE = re.compile(r'//[^\n]*|/\*.*?\*/|(R"(\w*)\(.*?\)\2"|"(?:\\.|[^"\\\n])*"|\'(?:\\.|[^\'\\\n])*\')', re.S)
INCLUDE = re.compile(r'^[ \t]*#include "(.+)"', re.M)
DECLARED = re.compile(r'(?:template <.*> *)?(?:class|struct|union|enum class|enum|using) (\w+)\b')
OPENED = 'using namespace'
REPOSITORY = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
DIRECTIVE = re.compile(r'^[ \t]*#.*?(?<!\\)$', re.M | re.S)
MACRO = re.compile(r'^[ \t]*#[ \t]*define[ \t]+(\w+)', re.M)
TOKEN = re.compile(r'[A-Za-z_]\w*|::|->|\d[\w.\']*|\S')
USED = re.compile(r'(?<![.>:\w])[A-Z]\w*')
KEYWORDS = {'const', 'constexpr', 'static', 'inline', 'noexcept', 'final', 'override', 'mutable', 'operator', 'auto'}


def without_noise(text):
    return NOISE.sub(lambda match: ' 0 ' if match[1] else '', text)


def own_names(text):
    """Names at the file's own scope, each with its namespace: what stands in nameless ones, static functions, aliases."""
    names = {(name, None) for name in MACRO.findall(text)}
    tokens = TOKEN.findall(DIRECTIVE.sub('', without_noise(text)))
    scopes, statement = [], []  # a scope is a namespace's name, '' for a nameless one, or None for anything else
    parens = 0
    for token in tokens:
        outside = None not in scopes
        if token == '{' and parens == 0:
            head = statement if outside else []
            if head[:1] == ['namespace'] or head[:2] == ['inline', 'namespace']:
                scopes.append(''.join(head[head.index('namespace') + 1:]))
                statement = []
                continue
            scopes.append(None)
            if outside:
                statement.append(token)
        elif token == '}' and parens == 0:
            closed = scopes.pop() if scopes else None
            if closed is not None:
                statement = []
            elif None not in scopes:
                statement.append(token)
                # A function ends with its body; whatever has a value or a list goes on to its semicolon.
                if '(' in statement and '=' not in statement[:statement.index('(')] and statement[0] not in ('struct', 'class', 'enum', 'using'):
                    names.update((name, '::'.join(filter(None, scopes))) for name in declared(statement, scopes))
                    statement = []
        elif outside:
            if token in '([':
                parens += 1
            elif token in ')]':
                parens -= 1
            if token == ';' and parens == 0:
                names.update((name, '::'.join(filter(None, scopes))) for name in declared(statement, scopes))
                statement = []
            else:
                statement.append(token)
        elif token == '{':
            scopes.append(None)
        elif token == '}':
            scopes.pop()
    return names


def declared(statement, scopes):
    """What one statement at the file's own scope declares: names, and aliases with what they stand for."""
    if not statement:
        return set()
    if statement[0] == 'using':
        target = ''.join(statement[3:]) if '=' in statement else ''.join(statement[1:])
        return {(target.removeprefix('namespace'), OPENED) if statement[1] == 'namespace' else
                (statement[1] if '=' in statement else statement[-1], target)}
    if '' not in scopes and statement[0] not in ('static', 'constexpr'):
        return set()
    if statement[0] == 'template':
        depth = 0
        for i, token in enumerate(statement):
            depth += (token == '<') - (token == '>')
            if i > 0 and depth == 0:
                statement = statement[i + 1:]
                break
    names = set()
    if statement[1:2] == ['(']:  # a macro such as TEST
        return names
    if statement and statement[0] in ('struct', 'class', 'enum'):
        words = [word for word in statement[1:] if word != 'class']
        if words and words[0] != '{':
            names.add(words[0])
        if 'class' not in statement[:2]:
            names.update(word for word in words if word.isupper())
        return names
    depth, last, done = 0, None, False
    for token in statement:
        if depth == 0 and not done and token in ('(', '=', '{', '['):
            names.add(last)
            done = True
        if token in ('(', '{', '[', '<'):
            depth += 1
        elif token in (')', '}', ']', '>'):
            depth -= 1
        elif depth == 0 and token == ',':
            if not done:
                names.add(last)
            done = False
        elif depth == 0 and re.match(r'[A-Za-z_]\w*$', token) and token not in KEYWORDS:
            last = token
    if not done:
        names.add(last)
    return names - {None}


class Source:
    def __init__(self, text, home):
        self.home = home
        found = own_names(text)
        self.opened = {(name[0], space) for name, space in found if isinstance(name, tuple) and name[1] == OPENED}
        self.aliases = {name[0]: (name[1], space) for name, space in found if isinstance(name, tuple) and name[1] != OPENED}
        self.spaces = {name: space for name, space in found if not isinstance(name, tuple)}
        self.own = set(self.spaces)
        self.used = set(USED.findall(without_noise(text))) - self.aliases.keys()
        self.includes = INCLUDE.findall(text)
        self.size = len(text)


class Headers:
    """Which types a source can see. A set of names is a number with a bit for each."""

    def __init__(self, known):
        self.known, self.seen, self.opened, self.bits = known, {}, collections.defaultdict(set), {}

    def find(self, include, home):
        folders = (home, os.path.join(REPOSITORY, 'src'), os.path.join(REPOSITORY, 'tests'))
        return next((full for folder in folders if os.path.exists(full := os.path.join(folder, include))), None)

    def visible(self, path):
        if path is None or path in self.seen:
            return self.seen.get(path, 0)
        self.seen[path] = 0
        stamp = os.stat(path).st_mtime_ns
        if self.known.get(path, (None,))[0] != stamp:
            with open(path, encoding='utf-8') as file:
                text = file.read()
            spaces, names, opened = [], set(), set()
            for line in text.splitlines():  # what counts stands at the margin
                if line[:1] in ('', ' ', '/', '#'):
                    continue
                if line[0] == '}':
                    spaces and spaces.pop()
                    continue
                if line.startswith(OPENED):
                    opened.add((line[len(OPENED):].strip(' ;'), '::'.join(filter(None, spaces))))
                elif match := DECLARED.match(line):
                    names.add((match[1], '::'.join(filter(None, spaces))))
                if line.endswith('{'):
                    spaces.append(line.split()[1] if line.startswith('namespace ') else '')
            self.known[path] = (stamp, names, opened, INCLUDE.findall(text))
        _, names, opened, includes = self.known[path]
        result = 0
        for name in names:
            result |= 1 << self.bits.setdefault(name, len(self.bits))
        for include in includes:
            other = self.find(include, os.path.dirname(path))
            result |= self.visible(other)
            opened = opened | self.opened[other]
        self.opened[path] = opened
        self.seen[path] = result
        return result

    def enumerators(self, declared):
        """Those of that enumeration, and all words of a list that is included between its braces."""
        found = set()
        for path, (_, names, _, _) in self.known.items():
            if not any(name == declared for name, _ in names):
                continue
            with open(path, encoding='utf-8') as file:
                text = file.read()
            for body in re.findall(r'\benum(?: class)? %s\b[^{;]*{(.*?)}' % declared, text, re.S):
                found.update(re.findall(r'(?:^|,)\s*(\w+)', without_noise(DIRECTIVE.sub('', body))))
                for include in INCLUDE.findall(body):
                    full = self.find(include, os.path.dirname(path))
                    if full is not None:  # one that the build makes is not there yet
                        with open(full, encoding='utf-8') as file:
                            found.update(re.findall(r'\w+', file.read()))
        return found

    def tell(self, sources):
        for source in sources:
            source.visible = 0
            for include in source.includes:
                header = self.find(include, source.home)
                source.visible |= self.visible(header)
                source.opened = source.opened | self.opened[header]
        named = collections.defaultdict(int)
        for (name, _), bit in self.bits.items():
            named[name] |= 1 << bit
        words = {}
        for source in sources:
            source.disturbs = source.opens = 0
            source.enumerators = {}
            for name, (target, _) in source.aliases.items():
                if target.startswith('enum'):
                    if name not in words:
                        words[name] = self.enumerators(name)
                    source.enumerators[name] = words[name]
            for name, space in source.spaces.items():
                if (name, space) in self.bits:
                    source.disturbs |= 1 << self.bits[name, space]
            for name, (target, space) in source.aliases.items():
                if (name, space) in self.bits and f'{space}::{name}' != target:
                    source.disturbs |= 1 << self.bits[name, space]
            for opened, space in source.opened:
                for (name, home), bit in self.bits.items():
                    if f'::{home}'.endswith(f'::{opened}'):
                        source.opens |= 1 << bit
                        if home == f'{space}::{opened}' and (name, space) in self.bits:
                            source.disturbs |= 1 << self.bits[name, space]
            source.uses = [named[name] for name in source.used if name in named]
            source.hides = 0
            for name in source.own:
                source.hides |= named.get(name, 0)
            for name, (target, _) in source.aliases.items():
                for bit in (bit for (other, home), bit in self.bits.items() if other == name and f'{home}::{name}' != target):
                    source.hides |= 1 << bit


def confuses(a, b):
    """Whether a name that one of them uses means two things once both have opened their namespaces."""
    seen = a.visible | b.visible
    if b.hides & (a.opens & seen | b.opens & a.visible & ~b.visible):
        return True
    both, more = (a.opens | b.opens) & seen, a.opens & ~b.opens & seen
    return bool(more) and any(more & use and (both & use).bit_count() > 1 for use in b.uses)


def brings_in(source, names, but=None):
    """Whether `using enum` gives it one of these names, from an enumeration other than `but`."""
    return any(name != but and not words.isdisjoint(names) for name, words in source.enumerators.items())


def clash(a, b):
    """Whether one file would read a name of the other, or disturb a type that the other's headers declare."""
    return (a.disturbs & b.visible or b.disturbs & a.visible
            or not a.own.isdisjoint(b.own) or not a.own.isdisjoint(b.used) or not b.own.isdisjoint(a.used)
            or not a.own.isdisjoint(b.aliases) or not b.own.isdisjoint(a.aliases)
            or any(b.aliases.get(name, alias)[0] != alias[0] for name, alias in a.aliases.items())
            or brings_in(a, b.own) or brings_in(b, a.own) or confuses(a, b) or confuses(b, a)
            or any(brings_in(b, words, name) for name, words in a.enumerators.items()))


KEPT = os.path.join(REPOSITORY, 'cmake', 'Batches.txt')


def keep(build):
    folder = os.path.join(build, 'batches')
    names = [name for name in os.listdir(folder) if name.endswith('.cpp')]
    with open(KEPT, 'w', encoding='utf-8') as file:
        for name in sorted(names, key=lambda name: (name.rsplit('_', 1)[0], int(re.search(r'(\d+)\.cpp', name)[1]))):
            with open(os.path.join(folder, name), encoding='utf-8') as batch:
                file.write(' '.join([name, *INCLUDE.findall(batch.read())]) + '\n')


def kept():
    """Of each batch its text."""
    if not os.path.exists(KEPT):
        return {}
    with open(KEPT, encoding='utf-8') as file:
        lines = [line.split() for line in file]
    return {line[0]: ''.join(f'#include "{path}"\n' for path in line[1:]) for line in lines}


def main():
    if sys.argv[1] == '--keep':
        return keep(sys.argv[2])
    folder, name, count, root = sys.argv[1], sys.argv[2], int(sys.argv[3]), sys.argv[4]
    files = sorted(line.strip() for line in sys.stdin if line.strip())
    os.makedirs(folder, exist_ok=True)
    notes = os.path.join(folder, name + '.names')
    try:
        with open(notes, 'rb') as file:
            known, headers = pickle.load(file)
    except Exception:
        known, headers = {}, {}
    sources, fresh = {}, {}
    for path in files:
        full = os.path.join(root, path)
        stamp = os.stat(full).st_mtime_ns
        if path not in known or known[path][0] != stamp:
            with open(full, encoding='utf-8') as file:
                known[path] = (stamp, Source(file.read(), os.path.dirname(full)))
        fresh[path] = known[path]
        sources[path] = known[path][1]
    with open(notes, 'wb') as file:
        Headers(headers).tell(sources.values())
        pickle.dump((fresh, headers), file)

    batches, left = [[] for _ in range(count)], dict.fromkeys(files)
    outputs = [os.path.join(folder, f'{name}_{i}.cpp') for i in range(count)]
    free = lambda batch, path: not any(clash(sources[other], sources[path]) for other in batch)
    before, first = [], None
    for output in outputs:
        try:
            with open(output, encoding='utf-8') as file:
                before.append(file.read())
        except OSError:
            first = first or kept()
            before.append(first.get(os.path.basename(output), ''))
    for batch, text in zip(batches, before):
        for path in re.findall(r'#include "(.+)"', text):
            if path in left and free(batch, path):
                batch.append(path)
                del left[path]

    size = lambda batch: sum(sources[path].size for path in batch)
    limit = sum(source.size for source in sources.values()) / count * 1.1
    folders = lambda batch: {os.path.dirname(path) for path in batch}
    queue, tries, hard = list(left), 20 * len(files), collections.Counter()
    while queue and tries:
        path, tries = queue.pop(0), tries - 1
        home, room = os.path.dirname(path), limit - sources[path].size
        for fits in (lambda b: home in folders(b) and size(b) <= room, lambda b: not b, lambda b: size(b) <= room, lambda b: True):
            batch = next((b for b in sorted(filter(fits, batches), key=size) if free(b, path)), None)
            if batch is not None:
                break
        else:  # whoever is in the way will find another place more easily
            in_the_way = lambda b: [other for other in b if clash(sources[other], sources[path])]
            hard[path] += len(files)
            batch = min(batches, key=lambda b: sum(1 + hard[other] for other in in_the_way(b)))
            for other in in_the_way(batch):
                batch.remove(other)
                queue.append(other)
        batch.append(path)
    if queue:
        sys.exit(f'{queue[0]}: its own names clash with a file in each batch')

    for output, batch, text in zip(outputs, batches, before):
        now = ''.join(f'#include "{path}"\n' for path in sorted(batch))
        if now != text or not os.path.exists(output):
            with open(output, 'w', encoding='utf-8') as file:
                file.write(now)


if __name__ == '__main__':
    main()
