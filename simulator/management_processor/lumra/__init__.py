"""The library of the simulated management processor, with the object tree that the component walks.

What other tools show as well comes from the shared state; the rest of the server is tables. Setters (set_...) take
effect at commit_all_data(), actions (do_..., delete_...) at once. Faults on request: see Resource.
"""
import ssl  # as libraries that talk to a server do: a host that hides the interpreter's symbols must fail here

from . import server, tavo
from .resource import Resource
from .state import State

__version__ = "18.2.1"


class RisManager(Resource):
    """A session. It has a location from login to logout."""

    def __init__(self, address, user, password, flag):
        state = State()
        super().__init__(
            state,
            set_lumra_logfile=lambda path: None,
            set_tavorest_logfile=lambda path: None,
            login=lambda: self._move("/sessions/1"),
            logout=lambda: self._move(None),
            commit_all_data=state.commit,
        )
        self.session_location = None
        self.system = server.system(state)
        self.rom = server.rom(state)
        self.tavo = tavo.tavo(state)

    def _move(self, location):
        self.session_location = location
