-- The player's session on the game server: logs in, keeps what the server reports, and offers to connect again when the connection is lost.
local Codec = require 'Logic.Net.Codec'
local Panels = require 'Logic.UI.Panels'
local Tasks = require 'Utils.Tasks'
local Texts = require 'Utils.Texts'

local LOCAL_ADDRESS = '127.0.0.1'
local LOCAL_PORT = 8090

-- Names under which values are stored on this device. The intro itself stores that it was shown.
local SERVER_KEY = 'serverName'
local ADDRESS_KEY = 'serverAddress'
local INTRO_KEY = 'introSeen'
local DEVELOPER_KEY = 'isDeveloper'

-- Seconds until the client asks the platform for the account again, if there is none yet.
local ACCOUNT_INTERVAL = 0.5

-- Seconds without a message from the server until the player sees a warning, while the server has to answer something.
local ANSWER_TIME = 2
-- The same while the server has nothing to answer.
local SILENCE_TIME = 8
-- Seconds without a message until the connection counts as lost.
local LOSS_TIME = 12

local Session = {
    player = { id = 0, name = '' },
    stores = { supplies = 0, fuel = 0, steel = 0, waiting = 0 },
    commanders = {},
    -- True for developers, who have more choices in the settings. This is kept over a restart.
    isDeveloper = Cookie.Get(DEVELOPER_KEY) or false,
}

local netManager, account
-- The state of the connection: "away", "connecting" or "connected".
local state = 'away'
-- Number of attempts to connect. When there is a newer attempt, the regular checks of the earlier connection end.
local attemptCount = 0
-- Seconds without a message from the server. When the client starts to wait for an answer, they are counted from 0 again.
local silence = 0
-- True while the client waits for the answer to a message that needs one.
local isAnswerDue = false
-- The functions to call when something changes, by their owners.
local listeners = {}

function Session.Bind(manager)
    netManager = manager
    -- No frame waits for data from the server. Data that arrives later is read in the next frame.
    DataCacheUtil.SetPollReadWaitTime(0)
end

-- Sets the function that a panel, or another owner, wants to have called when something changes. The function gets a name for what has
-- changed.
function Session.Listen(owner, call) listeners[owner] = call end

function Session.Changed(what)
    for _, call in pairs(listeners) do call(what) end
end

-- Returns the server in the remote configuration, or else one on this machine.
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

-- Stores the server that a developer has chosen. It is used from the next login on.
function Session.ChooseServer(server)
    -- Store no address for the usual server, because that may have another address at the next start.
    local isUsual = server.address == ('%s:%d'):format(usualAddress())
    KeyValueStore.Set(SERVER_KEY, server.name)
    KeyValueStore.Set(ADDRESS_KEY, isUsual and '' or server.address)
    KeyValueStore.Save()
end

local function connect()
    -- Connecting closes the old connection first. In the state "away", this does not count as a loss.
    state = 'away'
    attemptCount = attemptCount + 1
    Panels.Open('Waiting', Texts.Get 'Connecting')
    local isConnecting, fault = pcall(netManager.ConnectGameServer, netManager, address())
    state = 'connecting'
    if isConnecting then return end
    -- This happens, for example, if the address contains the name of a server instead of its IP address.
    DebugUtil.LogE(fault)
    Session.OnDisconnected()
end

-- Logs in when the account is known. On a mobile device, the platform's own login may still be running. The account is then empty, so ask
-- for it again until it is there.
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
    Cookie.Set(DEVELOPER_KEY, true)
    Session.Login(name)
end

function Session.Send(name, values) netManager:SendMsg(Codec.Encode(name, values or {})) end

-- Sends a message that the server has to answer.
function Session.Ask(name, values)
    Session.Send(name, values)
    -- Begin to count the time until the answer, unless the server already has to answer an earlier message.
    if not isAnswerDue then
        silence = 0
        isAnswerDue = true
    end
end

-- Collects the supplies that wait in the depot.
function Session.Collect()
    local waiting = Session.stores.waiting
    if waiting == 0 then return end
    Panels.Open('Hint', Texts.Get('Collected', Texts.Number(waiting)))
    Session.Ask 'Collect'
end

-- Checks each second whether the server still sends something. It does so every few seconds, so a longer silence means that the connection
-- is lost, even if nothing has reported this.
local function checkConnection(attempt)
    if attempt ~= attemptCount or state ~= 'connected' then return end
    silence = silence + 1
    if silence >= LOSS_TIME then return netManager:Close() end
    local longestSilence = isAnswerDue and ANSWER_TIME or SILENCE_TIME
    if silence >= longestSilence and not Panels.IsOpen 'Waiting' then Panels.Open('Waiting', Texts.Get 'NoAnswer') end
    LuaAssistantCommonUtil.CallDelay(function() checkConnection(attempt) end, 1)
end

function Session.OnConnected()
    state = 'connected'
    isAnswerDue = false
    Session.Ask('Login', { account = account })
    checkConnection(attemptCount)
end

function Session.OnDisconnected()
    if state == 'away' then return end
    local wasConnected = state == 'connected'
    state = 'away'
    Panels.Close 'Waiting'
    -- On the login screen, the player can try another server. Everywhere else, the game cannot go on without this one, so the player has to
    -- answer the dialog. While the intro is loading, the login screen still covers it, but the login is over.
    local mustReconnect = not Panels.IsOpen 'Login' or Panels.IsOpen 'Intro'
    Panels.Open('Dialog', {
        title = Texts.Get 'ConnectionTitle',
        text = Texts.Get(wasConnected and 'ConnectionLost' or 'ConnectionFailed'),
        mustAnswer = mustReconnect,
        no = Texts.Get(mustReconnect and 'Quit' or 'Cancel'),
        onNo = mustReconnect and LuaAssistantCommonUtil.QuitGame,
        yes = Texts.Get 'Reconnect',
        onYes = connect,
    })
end

-- Ends the session before the scripts end. From then on, a closed connection does not count as lost, and nobody is told of changes. If the
-- platform still reports an account, it is ignored here, because the scripts of the next start will ask for it.
function Session.Leave()
    state = 'away'
    listeners = {}
    Tasks.Clear()
    Session.Login = function() end
end

local handlers = {}

-- Sets the function that handles a message. It runs as a task and gets the values of the message.
function Session.Hear(name, call) handlers[Codec.Check(name)] = call end

function handlers.Welcome(player)
    Session.player = player
    -- Another account may play from here on, so let the client ask for the player's id again.
    DataCacheUtil.ClearSelfPlayerId()
    -- After a lost connection the player goes on in the same place.
    local isInGame = Panels.IsOpen 'Lobby' or Panels.IsOpen 'Map' or Panels.IsOpen 'Intro'
    if not isInGame then
        local isNewPlayer = KeyValueStore.GetInt(INTRO_KEY) == 0
        Panels.Open(isNewPlayer and 'Intro' or 'Lobby')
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
    silence = 0
    isAnswerDue = false
    if Panels.IsOpen 'Waiting' then Panels.Close 'Waiting' end
    local name, values = Codec.Decode(LuaProtocalData.datas, LuaProtocalData.offset + 1)
    if handlers[name] then return Tasks.Add(handlers[name], values) end
    local reason = name and 'because no script handles it' or 'because Protos/Messages does not define it'
    DebugUtil.LogI(('Ignored the message %s, %s.'):format(name or values, reason))
end

return Session
