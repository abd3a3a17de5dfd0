"""How the library's methods answer: [status, payload]."""
import sys
from types import SimpleNamespace as Record


class Refusal(Exception):
    """What a method raises to answer with this status and no payload."""

    def __init__(self, code, message):
        self.status = Record(status_code=code, message=message)


class Resource:
    """Methods by their names, each with its payload or a function that gives it.

    The state can ask for faults: the next "refused.METHOD" calls are refused with the status "refusal", the next
    "raised.METHOD" raise an error, and the next "exited.METHOD" try to end the process.
    """

    def __init__(self, state, **methods):
        for name, payload in methods.items():
            setattr(self, name, self._make_method(state, name, payload))

    @staticmethod
    def _make_method(state, name, payload):
        give = payload if callable(payload) else lambda: payload

        def method(*arguments):
            if state.take_one("exited." + name):
                sys.exit("The library has ended the process.")
            if state.take_one("raised." + name):
                raise RuntimeError(f"{name} has failed.")
            try:
                if state.take_one("refused." + name):
                    raise Refusal(int(state.get("refusal"), 0), "The request was refused.")
                return [Record(status_code=0, message="Success"), give(*arguments)]
            except Refusal as refusal:
                return [refusal.status, None]

        return method


def choose(value, known):
    """The value, if it is one of the known ones."""
    if value not in known:
        raise Refusal(3, f'The value "{value}" is invalid.')
    return value


def table(names, *rows, **same):
    """A record for each row, with an attribute for each of its values; all records also have the `same` ones."""
    return [Record(**dict(zip(names.split(), row, strict=True)), **same) for row in rows]
