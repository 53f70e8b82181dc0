#!/usr/bin/env python3
"""Makes the column lists of master-data records out of the COLUMN marks in their headers.

  columns.py OUT.cpp HEADER.h ...

A record is a struct at the start of a line. A member on one line takes the marks before it, on the same line or on the
lines above. `using Base::member;` gives a member of a base other columns. A record that declares Columns() gets the
columns of its bases first.
"""
import re
import sys
from pathlib import Path

MARK = re.compile(r'COLUMN(_FOR)?\(')
RULE = re.compile(r'RULE_COLUMNS\((.*)\)')
MEMBER = re.compile(r'(\w+)\s*(?:\{.*\}|=[^;]*)?;')


def closing(text, start):
    depth = 1
    for i in range(start, len(text)):
        depth += {'(': 1, ')': -1}.get(text[i], 0)
        if depth == 0:
            return i
    return -1


class Record:
    def __init__(self, name, bases):
        self.name, self.bases = name, bases
        self.header = None
        self.byRule = []
        self.columns = {}  # member -> [(kinds, key, value in the member)]


def read(path, records):
    record, marks = None, []
    # The bases may stand on a line of their own.
    text = re.sub(r'(?m)^(struct \w+)\n    (: .*)$', r'\1 \2\n', path.read_text(encoding='utf-8'))
    for number, line in enumerate(text.split('\n'), 1):
        def fail(what):
            sys.exit(f'{path}:{number}: {what}')

        if found := re.match(r'struct (\w+)(?: : ([^{]+))? \{', line):
            bases = [base for base in re.findall(r'\w+', found[2] or '') if base in records]
            record = records[found[1]] = Record(found[1], bases)
        elif 'std::span<const Column> Columns();' in line and record:
            record.header = path.name
        rest = line.strip()
        if record and (found := RULE.match(rest)):
            record.byRule += re.findall(r'\w+', found[1])
            continue
        if rest.startswith('#'):
            continue
        while found := MARK.match(rest):
            end = closing(rest, found.end())
            if end < 0 or not record:
                fail('a COLUMN mark stands on one line, inside a record')
            parts = [part.strip() for part in re.split(r',(?![^(]*\))', rest[found.end():end])]
            kinds = parts.pop(0) if found[1] else 'ALL_KINDS'
            marks.append((kinds, parts[0], parts[1] if len(parts) > 1 else None))
            rest = rest[end + 1:].strip()
        if not marks or not rest:
            continue
        member = MEMBER.search(re.sub(r'//.*', '', rest))
        if not member:
            fail('no member follows the COLUMN mark on its line')
        record.columns.setdefault(member[1], []).extend(marks)
        marks = []


def columns(record, records):
    found = {}
    for base in record.bases:
        found.update(columns(records[base], records))
    return found | record.columns


def main():
    out, headers = Path(sys.argv[1]), [Path(name) for name in sys.argv[2:]]
    records = {}
    # Bases first: a header that includes another one comes after it.
    texts = {path: path.read_text(encoding='utf-8') for path in headers}
    done = []

    def visit(path):
        if path in done:
            return
        for other in headers:
            if other != path and f'#include "masterdata/{other.name}"' in texts[path]:
                visit(other)
        done.append(path)
        read(path, records)

    for path in headers:
        visit(path)
    tables = [record for record in records.values() if record.header]
    lines = [f'#include "masterdata/{name}"' for name in sorted({record.header for record in tables})]
    lines += ['', 'namespace Orvane {', '']
    for record in tables:
        lines.append(f'std::span<const Column> {record.name}::Columns() {{')
        lines.append('  static constexpr Column LIST[] = {')
        for member, marks in columns(record, records).items():
            for kinds, key, value in marks:
                lines.append(f'      SUB({record.name}, {kinds}, "{key}", {member}, {value}),' if value else
                             f'      COL({record.name}, {kinds}, "{key}", {member}),')
        lines += [f'      columns::ByRule("{key}"),' for key in record.byRule]
        lines += ['  };', '  return LIST;', '}']
    lines += ['', 'std::span<const Column> GetColumns(DataType dataType) {',
              '#define TABLE(name, group, file, Record) Record::Columns,', '  static constexpr std::span<const Column> (*TABLES[])() = {',
              '#include "masterdata/Tables.inc"', '#undef TABLE', '  };', '  return TABLES[+dataType]();', '}', '',
              '}  // namespace Orvane']
    text = '\n'.join(lines) + '\n'
    if not out.exists() or out.read_text(encoding='utf-8') != text:
        out.write_text(text, encoding='utf-8')


if __name__ == '__main__':
    main()
