"""Puts sources into batches that compile as one file each, since neighbours need the same headers.

batches.py FOLDER TARGET LAST ROOT [KEPT]

reads FOLDER/TARGET.list, sources below ROOT, and writes FOLDER/TARGET_0.cpp to TARGET_<LAST>.cpp. Names that a file has for
itself (`ROW`, `IconOf`) may stay short: two files meet in a batch only when neither speaks a name that the other has for
itself, since that could compile and mean something else. Whatever else disturbs neighbours, the compiler finds (compile.sh).

The same sources give the same batches, so that all checkouts on a machine find each other's objects in the compiler cache. Each
run begins with the batches of KEPT, and an edit compiles one of them anew. FOLDER/TARGET.kept is what KEPT would say now.
"""
import os
import re
import sys

MACRO = re.compile(r'^[ \t]*#[ \t]*define[ \t]+(\w+)', re.M)
NOISE = re.compile(r'''//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\\n])*"|'(?:\\.|[^'\\\n])*'|^[ \t]*#.*?(?<!\\)$''',
                   re.S | re.M)
SPOKEN = re.compile(r'(?<![.>:\w])[A-Z]\w*')
ALIAS = re.compile(r'^using (?:(\w+) = )?(.*?(\w*));', re.M)
BLOCK = re.compile(r'(\bnamespace\b[\s\w:]*)?{([^{}]*)}')
TYPES, ARGUMENTS = re.compile(r'<[^<>;]*>'), re.compile(r'\([^()]*\)|\[[^][]*\]')
ASIDE = re.compile(r'\busing [^;]*|=[^;,]*|(?<!:):(?!:)[^;]*|\bfinal\b')  # what other files own; values; base classes
DECLARED = re.compile(r'(?<=[\w,*&:])[\s*&]+([A-Z]\w*)\s*(?=,|$)')


def fold(pattern, put, text):
    """Replaces from the inside out, until nothing is left to replace."""
    found = True
    while found:
        text, found = pattern.subn(put, text)
    return text


class Source:
    def __init__(self, root, path):
        with open(os.path.join(root, path), encoding='utf-8') as file:
            text = file.read()
        self.path, self.folder, self.size = path, os.path.dirname(path), len(text)
        self.own = set(MACRO.findall(text))
        text = NOISE.sub(' ', text)
        self.spoken = set(SPOKEN.findall(text))
        self.aliases = {name or last: target for name, target, last in ALIAS.findall(text)}
        fold(BLOCK, self.read, 'namespace file {' + text + '}')

    def read(self, block):
        """Notes the own names of a namespace: all if it has no name, else what is static or constexpr."""
        space, text = block.groups()
        if space is None:
            return ';;'
        for statement in ASIDE.sub('', fold(ARGUMENTS, '', fold(TYPES, '', text))).split(';'):
            if space.strip() == 'namespace' or re.search(r'\b(static|constexpr)\b', statement):
                self.own.update(DECLARED.findall(statement))
        return ''


def clash(a, b):
    return (not a.own.isdisjoint(b.spoken) or not b.own.isdisjoint(a.spoken)
            or any(b.aliases.get(name, target) != target for name, target in a.aliases.items()))


def main():
    folder, target, last, root, *kept = sys.argv[1:]
    with open(os.path.join(folder, target + '.list'), encoding='utf-8') as file:
        sources = [Source(root, path) for path in sorted(file.read().splitlines())]
    places = {}
    for path in kept:
        with open(path, encoding='utf-8') as file:
            places = {path: int(number) for name, number, path in map(str.split, file) if name == target}

    batches, alone = [[] for _ in range(int(last) + 1)], []
    limit = sum(source.size for source in sources) / len(batches) * 1.1
    for source in sorted(sources, key=lambda source: source.path not in places):
        room = [batch for batch in batches if sum(other.size for other in batch) + source.size <= limit]
        near = [batch for batch in room if not batch or any(other.folder == source.folder for other in batch)]
        usual = batches[places[source.path]:][:1] if source.path in places else []
        batch = next((b for b in usual + near + room + batches if not any(clash(source, other) for other in b)), None)
        if batch is None:
            alone.append(source)
            batch = batches[-1]
        batch.append(source)

    lines = []
    for number, batch in enumerate(batches):
        text = ''
        for source in sorted(batch, key=lambda source: source.path):
            if source in alone:  # the compiler takes it by itself
                text += f'#error "{source.path}" speaks the same names as a file in each batch\n'
            text += f'#include "{source.path}"\n'
            lines.append(f'{target} {number} {source.path}\n')
        write(os.path.join(folder, f'{target}_{number}.cpp'), text)
    write(os.path.join(folder, target + '.kept'), ''.join(lines))


def write(path, text):
    """Leaves a file alone that says so already, so that nothing compiles anew."""
    if os.path.exists(path):
        with open(path, encoding='utf-8') as file:
            if file.read() == text:
                return
    with open(path, 'w', encoding='utf-8') as file:
        file.write(text)


if __name__ == '__main__':
    main()
