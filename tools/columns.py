#!/usr/bin/env python3
"""Makes the tables of master data out of the marks in the headers of their records.

  columns.py FOLDER HEADER.h ...

masterdata/Record.h tells what the marks mean. FOLDER receives the column lists, the numbers and files of all tables, the
containers of those that stand in a TABLE mark, their look-ups, and all that a table can say: its columns, and
the names of the kinds that stand in them.

A record is a struct at the start of a line. A member on one line takes the COLUMN marks before it, on the same line or on
the lines above. `using Base::member;` gives a member of a base other columns. A record that has columns of its own gets
those of its bases first.
"""
import re
import sys
from pathlib import Path

MARK = re.compile(r'COLUMN(_FOR)?\(')
RULE = re.compile(r'RULE_COLUMNS\((.*)\)')
SHEET = re.compile(r'(TABLE|SHEET)\((\d+), (\w+), (\w+), "([^"]*)"(?:, )?(.*)\)$')
LOOKUP = re.compile(r'(mutable )?(\w*)(?:\((\w+)\)|\[(\w+)(\.\.\.)?\])?$')
MEMBER = re.compile(r'(?:([\w:<>*, ]+) )?(\w+)\s*(?:\{.*\}|=[^;]*)?;')
GROUPS = ['Important', 'Common', 'Common2']  # Common2 is the second pass over the files of Common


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
        self.header = None  # of a record with columns of its own
        self.byRule = []
        self.columns = {}  # member -> [(kinds, key, value in the member)]
        self.types = {}  # member -> its type
        self.body = ''
        self.group = None  # of a record whose table is made here
        self.lookups = []


def read(path, records, sheets):
    record, marks = None, []

    def joined(found):
        return ' '.join(found[0].split()) + '\n' * found[0].count('\n')

    text = path.read_text(encoding='utf-8')
    text = re.sub(r'(?m)^struct \w+\n    : .*$', joined, text)
    text = re.sub(r'(?ms)^  (TABLE|SHEET)\(.*?\)$', joined, text)
    for number, line in enumerate(text.split('\n'), 1):
        def fail(what):
            sys.exit(f'{path}:{number}: {what}')

        if found := re.match(r'struct (\w+)(?: : ([^{]+))? \{', line):
            bases = [base for base in re.findall(r'\w+', found[2] or '') if base in records]
            record = records[found[1]] = Record(found[1], bases)
        elif 'std::span<const Column> Columns();' in line and record:
            record.header = path.name
        rest = line.strip()
        if record:
            record.body += line + '\n'
        if re.match(r'(TABLE|SHEET)\(', rest):
            found = SHEET.match(rest)
            if not found or not record:
                fail('a table is marked in its record: TABLE(number, name, group, "file", look-ups)')
            mark, no, name, group, file, lookups = found.groups()
            if int(no) in sheets:
                fail(f'{sheets[int(no)][0]} has number {no} already; the next free one is {max(sheets) + 1}')
            sheets[int(no)] = (name, 'Common' if group == 'Common2' else group, file, record.name)
            if mark == 'TABLE':
                if group not in GROUPS:
                    fail(f'only tables of the groups {", ".join(GROUPS)} are made of a TABLE mark; others take SHEET')
                record.header, record.group = path.name, group
                for lookup in filter(None, lookups.split(', ')):
                    if not LOOKUP.match(lookup):
                        fail(f'"{lookup}" is no look-up')
                    record.lookups.append(LOOKUP.match(lookup).groups())
            continue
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
        member = MEMBER.match(re.sub(r'//.*', '', rest)) if record and re.match(r'  \S', line) else None
        if member and member[1]:
            record.types.setdefault(member[2], member[1])
        if not marks or not rest:
            continue
        member = re.search(r'(\w+)\s*(?:\{.*\}|=[^;]*)?;', re.sub(r'//.*', '', rest))
        if not member:
            fail('no member follows the COLUMN mark on its line')
        record.columns.setdefault(member[1], []).extend(marks)
        marks = []


def columns(record, records):
    found = {}
    for base in record.bases:
        found.update(columns(records[base], records))
    return found | record.columns


def column_lists(records):
    for record in records.values():
        if not record.header:
            continue
        yield f'std::span<const Column> {record.name}::Columns() {{'
        yield '  static constexpr Column LIST[] = {'
        for member, marks in columns(record, records).items():
            for kinds, key, value in marks:
                yield (f'      SUB({record.name}, {kinds}, "{key}", {member}, {value}),' if value else
                       f'      COL({record.name}, {kinds}, "{key}", {member}),')
        yield from (f'      columns::ByRule("{key}"),' for key in record.byRule)
        yield '  };\n  return LIST;\n}'


class Table:
    """A record whose table is made here: its containers, and the look-ups in them."""

    def __init__(self, record, records):
        self.record, self.name, self.lookups = record, record.name, []
        field = 'f_' + re.sub(r'^([A-Z]+(?=[A-Z][a-z])|[A-Z])', lambda found: found[1].lower(), self.name)
        self.list, self.dictionary = field + 'List', field + 'Dictionary'
        self.containers = {self.list: f'RecordList<{self.name}>'}
        create = re.search(r'static void Create\((.*?)\)', record.body, re.S)
        if create and 'RecordList<' not in create[1]:
            self.containers = {}
        for changes, getter, member, key, many in record.lookups:
            const = '' if changes else 'const '
            if key:
                if not re.search(rf'Key\(\) const {{ return {key}; }}', record.body) and key != 'ID':
                    sys.exit(f'{record.header}: {self.name} needs a function Key() that answers {key}')
                type = self.type_of(key, records)
                value = f'RecordList<{self.name}>' if many else self.name + '*'
                self.containers[self.dictionary] = f'engine::OrderedMap<{type}, {value}>'
                if getter:
                    self.lookups.append((f'const {value}*' if many else const + value, f'{getter}({type} {key})',
                                         f'tables().{self.dictionary}.Find({key})' if many else
                                         f'records::Find(tables().{self.dictionary}, {key})'))
            elif member:
                type = self.type_of(member, records).replace('std::string', 'std::string_view')
                self.lookups.append((f'{const}{self.name}*', f'{getter}({type} {member})',
                                     f'records::Find(tables().{self.list}, {member}, &{self.name}::{member})'))
            else:
                self.lookups.append((f'const RecordList<{self.name}>&', f'{getter}()', f'tables().{self.list}'))

    def type_of(self, member, records):
        lines = [self.record]
        while lines:
            record = lines.pop(0)
            if member in record.types:
                return record.types[member]
            lines += [records[base] for base in record.bases]
        sys.exit(f'{self.record.header}: {self.name} has no member {member}')

    def links(self, *names):
        """The functions of these names that take the table alone."""
        for name in names:
            if re.search(rf'static void {name}\(const RecordList<{self.name}>&(?: \w+)?\)', self.record.body):
                yield f'  {self.name}::{name}(tables.{self.list});'


def in_link_order(tables):
    """Those that a record points to come before it."""
    done = []

    def visit(table):
        if table in done:
            return
        done.append(table)  # before its own, since some records point to each other
        for type in table.record.types.values():
            for other in tables:
                if other != table and re.search(rf'\b{other.name}\*', type):
                    visit(other)
        order.append(table)

    order = []
    for table in tables:
        visit(table)
    return order


def sayable(records, defined):
    """Which members columns fill, and the names of all kinds."""
    for record in filter(lambda record: record.header, records.values()):
        for member, marks in columns(record, records).items():
            yield from (f'ENTRY({record.name}, {key}, {member}, {value})' if value else f'MEMBER({record.name}, {key}, {member})'
                        for _, key, value in marks)
        yield from (f'BY_RULE({record.name}, {key})' for key in record.byRule)
    for name, values in re.findall(r'(?m)^enum class (\w+) : int32_t \{([^}]*)\}', defined):
        yield from (f'KIND({name}, {value})' for value in re.findall(r'(?:^|,)\s*(\w+)', values) if value not in ('None', 'Num'))


def main():
    out, headers = Path(sys.argv[1]), [Path(name) for name in sys.argv[2:]]
    records, sheets = {}, {}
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
        read(path, records, sheets)

    for path in headers:
        visit(path)
    if missing := set(range(len(sheets))) - set(sheets):
        sys.exit(f'no table has number {min(missing)}')
    numbers = {record: no for no, (*_, record) in sorted(sheets.items(), reverse=True)}
    tables = [Table(record, records) for record in records.values() if record.group]
    tables.sort(key=lambda table: numbers[table.name])

    def write(name, *lines):
        text = '\n'.join(lines) + '\n'
        path = out / name
        path.parent.mkdir(parents=True, exist_ok=True)
        if not path.exists() or path.read_text(encoding='utf-8') != text:
            path.write_text(text, encoding='utf-8')

    write('masterdata/DataTypes.inc', *(f'DATA_TYPE({name}, {group}, "{file}", {record})'
                                        for _, (name, group, file, record) in sorted(sheets.items())))
    write('masterdata/Sayable.inc', *sayable(records, *(text for path, text in texts.items() if path.name == 'DefineTypes.h')))
    write('masterdata/RecordNames.h', '#pragma once', '', 'namespace Orvane {',
          *(f'struct {name};' for name in sorted(records) if re.search('Info(Set)?$', name)), '}')
    write('masterdata/Lookups.inc', *(f'static {answer} {call};' for table in tables for answer, call, _ in table.lookups))

    containers = ['#pragma once', '', 'namespace Orvane {', '']
    reading = []
    for group in GROUPS:
        inGroup = [table for table in tables if table.record.group == group]
        containers += [f'struct {group}Records {{', '  void Read();', '',
                       *(f'  {type} {name};' for table in inGroup for name, type in table.containers.items()), '};', '']
        reading += [f'void {group}Records::Read() {{',
                    *(f'  {table.name}::Create({", ".join(table.containers)});' for table in inGroup), '}']
    write('masterdata/RecordTables.h', *containers, '}  // namespace Orvane')

    linked = in_link_order([table for table in tables if table.record.group != 'Important'])
    write('RecordTables.cpp', '#include "masterdata/Data.h"', '#include "masterdata/DataLoad.h"', '', 'namespace Orvane {', '',
          *column_lists(records), '',
          'std::span<const Column> GetColumns(DataType dataType) {', '  static constexpr std::span<const Column> (*TABLES[])() = {',
          '#define DATA_TYPE(name, group, file, Record) Record::Columns,', '#include "masterdata/DataTypes.inc"', '#undef DATA_TYPE',
          '  };', '  return TABLES[+dataType]();', '}', '', *reading, '',
          'void LinkRecords(DataTables& tables) {',
          *(link for table in linked for link in table.links('SetReference', 'SetEventInfoTime')), '}',
          'void MoveRecords(DataTables& tables) {',
          *(link for table in linked for link in table.links('SetEventTime', 'ChangeEventTimeAtMasterData')), '}', '',
          *(f'{answer} Data::{call} {{ return {find}; }}' for table in tables for answer, call, find in table.lookups), '',
          '}  // namespace Orvane')


if __name__ == '__main__':
    main()
