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
    """A session. It has a location from login to logout, and the state's "sessions" tells how many are open."""

    def __init__(self, address, user, password, flag):
        state = State()
        super().__init__(
            state,
            set_lumra_logfile=lambda path: None,
            set_tavorest_logfile=lambda path: None,
            login=lambda: self._move("/sessions/1", 1),
            logout=lambda: self._move(None, -1),
            commit_all_data=state.commit,
        )
        self._state = state
        self.session_location = None
        self.system = server.system(state)
        self.rom = server.rom(state)
        self.tavo = tavo.tavo(state)

    def _move(self, location, change):
        self.session_location = location
        self._state.set("sessions", self._state.get_number("sessions") + change)
