-- Every panel by the name of its template and script: its id, and the layer that it lies in.
return {
    Login = { id = 1, layer = 'screen' },
    Servers = { id = 2, layer = 'window' },
    Lobby = { id = 3, layer = 'screen' },
    Commanders = { id = 4, layer = 'window' },
    Messages = { id = 5, layer = 'window' },
    Settings = { id = 6, layer = 'window' },
    Waiting = { id = 7, layer = 'dialog' },
    Dialog = { id = 8, layer = 'dialog' },
    Hint = { id = 9, layer = 'hint' },
    Start = { id = 10, layer = 'screen' },
    Map = { id = 11, layer = 'screen' },
}
