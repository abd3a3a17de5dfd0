"""The state that the stand-ins of the management processor share, as State.h describes it."""
import ast
import os
import time


def _read_usual_values():
    """Without its comments, Values.def is Python, too: calls with a C++ name, a key and a value."""
    with open(os.path.join(os.path.dirname(__file__), "Values.def"), encoding="utf-8") as lines:
        calls = ast.parse("".join(line for line in lines if not line.startswith("//"))).body
    return {key.value: str(usual.value) for _, key, usual in (call.value.args for call in calls)}


USUAL = _read_usual_values()


class State:
    def __init__(self):
        self._folder = os.environ.get("SIMULATED_MANAGEMENT_PROCESSOR")
        self._pending = {}

    def get(self, name):
        if name in self._pending:
            return str(self._pending[name])
        usual = USUAL.get(name, USUAL.get(name.split(".")[0] + ".", ""))
        if not self._folder:
            return usual
        try:
            with open(os.path.join(self._folder, name), encoding="utf-8", newline="") as file:
                return file.read()
        except FileNotFoundError:
            return usual

    def get_number(self, name):
        return int(self.get(name) or 0)

    def get_list(self, name):
        return [line.split("|") for line in self.get(name).splitlines()]

    def set(self, name, value):
        if not self._folder:
            return
        draft = os.path.join(self._folder, f".{name}.{os.getpid()}.lumra")
        with open(draft, "w", encoding="utf-8", newline="") as file:
            file.write(str(value))
        os.rename(draft, os.path.join(self._folder, name))

    def take_one(self, name):
        """For faults that happen a number of times: counts the value down. False when it was 0."""
        left = self.get_number(name)
        if left > 0:
            self.set(name, left - 1)
        return left > 0

    def change(self, name, value):
        """Changes the value at the next commit. The library itself answers with the new one at once."""
        if name == "powerCap":
            self._pending["powerCapSince"] = time.time_ns()
        self._pending[name] = value

    def commit(self):
        if not self.get_number("settingsKept"):
            for name, value in self._pending.items():
                self.set(name, value)
        self._pending.clear()
