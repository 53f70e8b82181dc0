#!/usr/bin/env python3
"""Makes the column lists of the backend's tables: every member of a row is a column, in the order of its declaration.

  rows.py OUT.cpp HEADER.h ...
"""
import re
import sys
from pathlib import Path


def main():
    out, headers = Path(sys.argv[1]), [Path(name) for name in sys.argv[2:]]
    text = '#include "backend/data/DaoEntry.h"\n'
    for header in headers:
        source = re.sub(r'//.*', '', header.read_text(encoding='utf-8'))
        namespace = re.search(r'^namespace ([\w:]+) \{', source, re.M)[1]
        text += f'\n#include "repository/{header.name}"\n\nnamespace {namespace} {{\n'
        for row, body in re.findall(r'^struct (\w+) : KvSystem::Record<\1> \{\n(.*?)^\};', source, re.M | re.S):
            members = [name for names in re.findall(r'^  (?!static)[\w:<>]+ ([^();\n]+);$', body, re.M)
                       for name in re.findall(r'(\w+)(?: = [^,]*)?(?:,|$)', names)]
            if not members:
                sys.exit(f'{header}: {row} has no columns')
            fields = ', '.join(f'FIELD({row}, {name})' for name in members)
            text += f'''std::span<const engine::Field> {row}::Fields() {{
  static const engine::Field FIELDS[] = {{{fields}}};
  return FIELDS;
}}
'''
        text += f'}}  // namespace {namespace}\n'
    out.write_text(text, encoding='utf-8')


main()
