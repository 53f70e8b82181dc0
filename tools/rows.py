#!/usr/bin/env python3
"""Makes the field lists of the backend's records: every member is a field, in the order of its declaration.

  rows.py OUT.cpp SOURCE_FOLDER HEADER.h ...

Columns of tables are called as their members. In answers a member's name is written in small letters, so `GuildId` reads
"guild_id", unless AT("...") before it names its place.
"""
import re
import sys
from pathlib import Path

MEMBER = r'\w+(?: = [^,;]+)?'


def records(source, outer='', indent=''):
    """Each struct that declares a list, with its members and their keys; the structs inside it first."""
    pattern = rf'^{indent}struct (\w+)(?: : ([^{{\n]+))? \{{\n(.*?)^{indent}\}};$'
    for name, base, body in re.findall(pattern, source, re.M | re.S):
        yield from records(body, f'{outer}{name}::', indent + '  ')
        if not re.search(rf'^{indent}  static std::span<const engine::Field> Fields\(\);', body, re.M):
            continue
        members = []
        for line in re.findall(rf'^{indent}  (\S.*)', body, re.M):
            if re.match(r'static |using |enum |struct |\}', line) or line.endswith('}'):
                continue
            # A member that is passed over would never be saved.
            found = re.fullmatch(rf'(?:AT\(("[^"]*")\) )?[\w:<>]+ ({MEMBER}(?:, {MEMBER})*);', line)
            if not found:
                sys.exit(f'{outer}{name}: "{line}" cannot be read; a field is declared as "type name = value;"')
            for member in re.findall(rf'({MEMBER})(?:, |$)', found[2]):
                member = re.match(r'\w+', member)[0]
                own = member if base.startswith('KvSystem::Record<') else re.sub(r'(?<=[a-z])(?=[A-Z])', '_', member).lower()
                members.append((member, found[1] or f'"{own}"'))
        yield outer + name, members


def main():
    out, folder, headers = Path(sys.argv[1]), Path(sys.argv[2]), sys.argv[3:]
    text = ''
    for header in headers:
        source = re.sub(r'//.*', '', (folder / header).read_text(encoding='utf-8'))
        namespace = re.search(r'^namespace ([\w:]+) \{', source, re.M)[1]
        text += f'#include "{header}"\n\nnamespace {namespace} {{\n'
        for record, members in records(source):
            if not members:
                sys.exit(f'{header}: {record} has no members')
            fields = ', '.join(f'FIELD_NAMED({record}, {member}, {key})' for member, key in members)
            text += f'''std::span<const engine::Field> {record}::Fields() {{
  static const engine::Field FIELDS[] = {{{fields}}};
  return FIELDS;
}}
'''
        text += f'}}  // namespace {namespace}\n\n'
    out.write_text(text, encoding='utf-8')


main()
