-- The player's stay on the game server: logs in, keeps what the server tells, and gets back after a loss.
local Codec = require 'Logic.Net.Codec'
local Panels = require 'Logic.UI.Panels'
local Tasks = require 'Utils.Tasks'
local Texts = require 'Utils.Texts'

local LOCAL_ADDRESS, LOCAL_PORT = '127.0.0.1', 8090
local SERVER_KEY, ADDRESS_KEY = 'serverName', 'serverAddress'
-- The intro remembers here that it was shown.
local INTRO_KEY = 'introSeen'
local DEVELOPER = 'isDeveloper'
local ACCOUNT_INTERVAL = 0.5

-- Seconds without a word from the server until the player is told, sooner where an answer is due, and until the connection counts as lost.
local ANSWER_TIME, SILENCE_TIME, LOSS_TIME = 2, 8, 12

local Session = {
    player = { id = 0, name = '' },
    stores = { supplies = 0, fuel = 0, steel = 0, waiting = 0 },
    commanders = {},
    -- Developers are offered more in the settings, also after a restart.
    isDeveloper = Cookie.Get(DEVELOPER) or false,
}

local netManager, account
-- "away", "connecting" or "connected"
local state, attempts = 'away', 0
local silence, isAnswerDue = 0, false
local listeners = {}

function Session.Bind(manager)
    netManager = manager
    -- no frame waits for the server: what comes is read in the next one
    DataCacheUtil.SetPollReadWaitTime(0)
end

-- A panel that shows what the session knows is told when it changes.
function Session.Listen(owner, call) listeners[owner] = call end

function Session.Changed(what)
    for _, call in pairs(listeners) do call(what) end
end

-- What the remote configuration names, or a server on this machine.
local function usualAddress()
    if LuaAssistantCommonUtil.IsInternetServer() then
        return LuaAssistantCommonUtil.GetInternetServerUrl(), LuaAssistantCommonUtil.GetInternetServerPort()
    end
    return LOCAL_ADDRESS, LOCAL_PORT
end

local function address()
    local host, port = KeyValueStore.GetText(ADDRESS_KEY):match '^(.+):(%d+)$'
    if host then return host, tonumber(port) end
    return usualAddress()
end

-- The developers' choice, which counts from the next login on.
function Session.ChooseServer(server)
    -- the usual server may have moved by the next time
    local isUsual = server.address == ('%s:%d'):format(usualAddress())
    KeyValueStore.Set(SERVER_KEY, server.name)
    KeyValueStore.Set(ADDRESS_KEY, isUsual and '' or server.address)
    KeyValueStore.Save()
end

local function connect()
    -- connecting closes the old connection first, which is no loss
    state, attempts = 'away', attempts + 1
    Panels.Open('Waiting', Texts.Get 'Connecting')
    local isConnecting, fault = pcall(netManager.ConnectGameServer, netManager, address())
    state = 'connecting'
    if isConnecting then return end
    -- such as the name of a server in place of its address
    DebugUtil.LogE(fault)
    Session.OnDisconnected()
end

-- On a device the platform's login goes on by itself.
function Session.WaitForAccount(found)
    if found ~= '' then return Session.Login(found) end
    LuaAssistantCommonUtil.CallDelay(function() Session.WaitForAccount(LuaAssistantCommonUtil.GetAppUid()) end, ACCOUNT_INTERVAL)
end

function Session.Login(name)
    account = name
    connect()
end

function Session.LoginAsDeveloper(name)
    Session.isDeveloper = true
    Cookie.Set(DEVELOPER, true)
    Session.Login(name)
end

function Session.Send(name, values) netManager:SendMsg(Codec.Encode(name, values or {})) end

-- Sends what the server has an answer to.
function Session.Ask(name, values)
    Session.Send(name, values)
    -- the time runs from the first question
    if not isAnswerDue then silence, isAnswerDue = 0, true end
end

-- Fetches what waits in the depot.
function Session.Collect()
    local waiting = Session.stores.waiting
    if waiting == 0 then return end
    Panels.Open('Hint', Texts.Get('Collected', Texts.Number(waiting)))
    Session.Ask 'Collect'
end

-- A connection can die without a sign: the server speaks every few seconds, so its silence tells.
local function listen(attempt)
    if attempt ~= attempts or state ~= 'connected' then return end
    silence = silence + 1
    if silence >= LOSS_TIME then return netManager:Close() end
    if silence >= (isAnswerDue and ANSWER_TIME or SILENCE_TIME) and not Panels.IsOpen 'Waiting' then Panels.Open('Waiting', Texts.Get 'NoAnswer') end
    LuaAssistantCommonUtil.CallDelay(function() listen(attempt) end, 1)
end

function Session.OnConnected()
    state, isAnswerDue = 'connected', false
    Session.Ask('Login', { account = account })
    listen(attempts)
end

function Session.OnDisconnected()
    if state == 'away' then return end
    local wasConnected = state == 'connected'
    state = 'away'
    Panels.Close 'Waiting'
    -- from the login the player may try another server; anywhere else there is nothing to do without this one
    local isLost = not Panels.IsOpen 'Login' or Panels.IsOpen 'Intro'
    Panels.Open('Dialog', {
        title = Texts.Get 'ConnectionTitle', text = Texts.Get(wasConnected and 'ConnectionLost' or 'ConnectionFailed'), mustAnswer = isLost,
        no = Texts.Get(isLost and 'Quit' or 'Cancel'), onNo = isLost and LuaAssistantCommonUtil.QuitGame,
        yes = Texts.Get 'Reconnect', onYes = connect,
    })
end

-- From here on a closed connection is wanted, and nobody is there to hear of anything; an account that comes still is for the next scripts.
function Session.Leave()
    state, listeners = 'away', {}
    Tasks.Clear()
    Session.Login = function() end
end

local handlers = {}

-- Others hear of messages here, each as a task: the call gets the message's values.
function Session.Hear(name, call) handlers[Codec.Check(name)] = call end

function handlers.Welcome(player)
    Session.player = player
    -- another account may play from here on
    DataCacheUtil.ClearSelfPlayerId()
    -- who comes back after a loss goes on where he was
    if not Panels.IsOpen 'Lobby' and not Panels.IsOpen 'Map' and not Panels.IsOpen 'Intro' then
        Panels.Open(KeyValueStore.GetInt(INTRO_KEY) == 0 and 'Intro' or 'Lobby')
    end
    Session.Changed 'player'
end

function handlers.Stores(stores)
    Session.stores = stores
    Session.Changed 'stores'
end

function handlers.Commanders(message)
    Session.commanders = message.list
    Session.Changed 'commanders'
end

function Session.HandleMessage()
    silence, isAnswerDue = 0, false
    if Panels.IsOpen 'Waiting' then Panels.Close 'Waiting' end
    local name, values = Codec.Decode(LuaProtocalData.datas, LuaProtocalData.offset + 1)
    if handlers[name] then Tasks.Add(handlers[name], values) end
end

return Session
