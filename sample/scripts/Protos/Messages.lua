-- The messages of the game server: their number, and their fields in order. The server writes the greatest byte first.
return {
    -- to the server
    Login = { id = 1, { 'account', 'text' } },
    Collect = { id = 2 },
    AskCommanders = { id = 3 },
    Order = { id = 4, { 'text', 'text' } },
    -- from the server
    Welcome = { id = 101, { 'id', 'number' }, { 'name', 'text' } },
    Stores = { id = 102, { 'supplies', 'number' }, { 'fuel', 'number' }, { 'steel', 'number' }, { 'waiting', 'number' } },
    Commanders = { id = 103, { 'list', { { 'name', 'text' }, { 'power', 'number' } } } },
}
