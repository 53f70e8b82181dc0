#!/usr/bin/env python3
"""Makes the calls of the backend out of the declarations of its services.

  services.py OUT.cpp Services.h

Each static function of a service class becomes a call whose parameters are its arguments, under their own names. A record
among them adds its members, their first letter in lower case. ENTRY(Name) before a function names its entry, which is
otherwise the class followed by the function.
"""
import re
import sys
from pathlib import Path


def members(body):
    for kind, names in re.findall(r'^  ([\w:<>]+) (.*);$', body, re.M):
        for name in re.findall(r'(\w+)(?: = [^,]*)?(?:,|$)', names):
            yield name


def main():
    out, header = Path(sys.argv[1]), Path(sys.argv[2])
    text = re.sub(r'//.*', '', header.read_text(encoding='utf-8'))
    records, calls, entries = [], [], []
    for service, body in re.findall(r'^struct (\w+) \{\n(.*?)^\};', text, re.M | re.S):
        if 'static' not in body:
            adds = ''.join(f'.Add("{name[0].lower()}{name[1:]}", record.{name})' for name in members(body))
            records.append(f'Parameters& Parameters::Add(std::string_view, const {service}& record) {{ return (*this){adds}; }}\n')
            continue
        declarations = re.findall(r'(?:ENTRY\((\w+)\) )?static TalliskCall (\w+)\((.*?)\);', body, re.S)
        if len(declarations) != body.count('static '):
            sys.exit(f'{header}: a declaration of {service} cannot be read')
        for entry, name, arguments in declarations:
            arguments = re.sub(r' = [^,]*', '', re.sub(r'\s+', ' ', arguments))
            names = re.findall(r'(\w+)(?:, |$)', re.sub(r'<[^()]*?>(?= |&)', '', arguments))
            entries.append(service + (entry or name))
            adds = ''.join(f'.Add("{argument}", {argument})' for argument in names)
            json = f'Parameters(){adds}.Write()' if names else '{}'
            calls.append(f'TalliskCall {service}::{name}({arguments}) {{ return {{"{entries[-1]}", {json}}}; }}\n')
    if len(set(entries)) != len(entries):
        sys.exit(f'{header}: two operations share an entry')
    listed = ''.join(f'    "{entry}",\n' for entry in sorted(entries))
    out.write_text(f'''#include "backend/sdk/Parameters.h"
#include "backend/sdk/Services.h"

#include <algorithm>

namespace KvSystem {{

{''.join(records)}
{''.join(calls)}
bool IsTalliskEntry(std::string_view name) {{
  static constexpr std::string_view ENTRIES[] = {{
{listed}  }};
  return std::ranges::binary_search(ENTRIES, name);
}}

}}  // namespace KvSystem
''', encoding='utf-8')


main()
