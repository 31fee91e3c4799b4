-- The chat of all players, which uses the platform's chat library.
local Json = require 'Utils.Json'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

-- The kinds of events that the chat library reports: a new message, a list of messages, and that the chat opens or closes.
local MESSAGE = 1
local LIST = 11
local OPEN = 20
local CLOSE = 21

-- The number of the chat library's action that sends a message.
local SAY = 1

local ENVIRONMENT = 'sample'
local SERVER = '1'

-- The start index that requests the latest messages.
local LATEST = -1
local REQUESTED_COUNT = 30
local MOST_KEPT = 100

-- Number of letters of a message that are shown. The game's input field does not take more, but another player may have changed the game.
local MOST_LETTERS = 300

-- Shown in place of each emoji, because the game's fonts do not have any.
local EMOJI = '*'

-- All messages, the latest one first.
local Chat = { said = {} }

-- The message that was the latest one when a list of messages was requested.
local latestAtRequest

local function joinChat(player)
    latestAtRequest = Chat.said[1]
    DataCacheUtil.SetEmojiReplaceStr(EMOJI)
    LuaAssistantMovrinSDKUtil.InitIMSDK(ENVIRONMENT, Texts.Language(), LuaAssistantMovrinSDKUtil.GetChannelId())
    LuaAssistantMovrinSDKUtil.SetUserInfo(player.id, '', SERVER)
    -- The sample's chat has only one room, so the first three and the last two numbers make no difference.
    LuaAssistantMovrinSDKUtil.GetChatMessageList(1, 0, 0, LATEST, REQUESTED_COUNT, 0, 0)
end

Session.Listen(Chat, function(what)
    if what == 'player' then joinChat(Session.player) end
end)

-- Prepares a message to be shown. Only the server may write markup. Texts of players become one line of plain text.
local function prepare(message)
    message.name = Texts.Line(message.name, MOST_LETTERS)
    if message.isMarkup then
        message.markup = message.text
        message.text = message.text:gsub('<[^>]*>', ''):gsub(' +', ' ')
    else
        message.text = Texts.Line(message.text, MOST_LETTERS)
        message.markup = Texts.Plain(message.text)
    end
end

-- Adds a message as the latest one, unless the list has it already. Drops the oldest message if there are too many.
local function keep(message)
    for _, known in ipairs(Chat.said) do
        if known.id == message.id then return end
    end
    table.insert(Chat.said, 1, message)
    Chat.said[MOST_KEPT + 1] = nil
end

local function receive(message)
    -- The client has already replaced the older emoji, but does not know the newest ones. Replace these here.
    message.text = message.text:gsub('[\240-\244][\128-\191]+', EMOJI)
    prepare(message)
    keep(message)
end

local handlers = {
    [MESSAGE] = receive,
    [LIST] = function(list)
        local said = Chat.said
        local newCount = 0
        while said[newCount + 1] and said[newCount + 1] ~= latestAtRequest do newCount = newCount + 1 end
        Chat.said = {}
        for _, message in ipairs(list) do receive(message) end
        -- The list may be older than the messages that have arrived since it was requested, so add those again.
        for i = newCount, 1, -1 do keep(said[i]) end
        latestAtRequest = Chat.said[1]
    end,
    [OPEN] = function() Panels.Open 'Messages' end,
    [CLOSE] = function() Panels.Close 'Messages' end,
}

function Chat.OnCallBack(event, json)
    local handle = handlers[event]
    if not handle then return end
    handle(json and Json.Decode(json))
    if event == MESSAGE or event == LIST then Session.Changed 'said' end
end

function Chat.Open() LuaAssistantMovrinSDKUtil.StartChat(0, '{}') end

function Chat.Say(text)
    local json = Json.Encode { name = Session.player.name, text = text }
    LuaAssistantMovrinSDKUtil.ExecuteAction(SAY, json, '', #json)
end

return Chat
