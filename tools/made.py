"""Puts what a script makes of content/ into the folder of made files. A game that runs meanwhile never finds one of them
missing or half written, and what has not changed keeps its time."""


def put(file, text):
    if file.exists() and file.read_text(encoding='utf-8') == text:
        return
    file.parent.mkdir(parents=True, exist_ok=True)
    part = file.with_name(file.name + '.part')
    part.write_text(text, encoding='utf-8')
    part.replace(file)


def put_all(out, listed, files):
    """`listed` names what the last run has put there: the next one takes away what is no longer made."""
    listed = out / listed
    for name, text in files.items():
        put(out / name, text + '\n')
    for old in listed.read_text().splitlines() if listed.exists() else []:
        if old not in files:
            (out / old).unlink(missing_ok=True)
    listed.parent.mkdir(parents=True, exist_ok=True)
    listed.write_text('\n'.join(files))
