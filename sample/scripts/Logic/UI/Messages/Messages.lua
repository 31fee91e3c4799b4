-- The messages of all players, the latest one first.
local Chat = require 'Logic.Chat'
local Events = require 'Logic.UI.Events'
local Panel = require 'Logic.UI.Panel'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

local TEXT_SIZE = 30
local TEXT_COLOR = 'F1EBDCFF'

-- Height of a message without its text: the name above it, the edges of its bubble, and the gap to the next message.
local HEIGHT_AROUND_TEXT = 104

-- Number of letters that the input field takes.
local MOST_LETTERS = 300
-- The player is told how many letters are left when there are not more than these.
local FEW_LETTERS = 40

-- Height of the visible part of the list.
local VISIBLE_HEIGHT = 1192
-- A speed at which the list scrolls to any place within a frame.
local AT_ONCE = 1000

local Messages = Panel.Extend { Title = 'Messages', Empty = 'NothingSaid' }

function Messages:OnInit()
    Panel.OnInit(self)
    self:OnClick('Send', self.Send)
    Events.OnSubmit(self.View.Input, function() self:Send() end)
    Events.OnInput(self.View.Input, function() self:ShowLeft() end)
    Session.Listen(self, function(what)
        if what == 'said' then self:Show(self:Scrolled()) end
    end)
end

function Messages:OnOpen()
    Panel.OnOpen(self)
    self:Show()
end

function Messages:Send()
    local input = self.View.Input
    if input.value == '' then return end
    -- A slash begins an order to the sample's game server. With these orders developers try what the game does when the server fails.
    local isOrder = input.value:sub(1, 1) == '/'
    if isOrder then
        Session.Send('Order', { text = input.value })
    else
        Chat.Say(input.value)
    end
    input.value = ''
end

function Messages:ShowLeft()
    local lettersLeft = MOST_LETTERS - Texts.Length(self.View.Input.value)
    self.View.Left.text = lettersLeft <= FEW_LETTERS and Texts.Get('LettersLeft', math.max(0, lettersLeft)) or ''
end

-- Returns the height of a message, which is measured when it is shown for the first time.
function Messages:HeightOf(message)
    if not message.height then
        self.View.Ruler:SetText(message.markup, TEXT_SIZE, TEXT_COLOR)
        message.height = self.View.Ruler:GetTextDrawHeight() + HEIGHT_AROUND_TEXT
    end
    return message.height
end

-- Returns how far the player has scrolled back to read older messages, or nil if the list should begin with the latest one.
function Messages:Scrolled()
    local latest = Chat.said[1]
    if not latest then return end
    local isOwnMessage = latest.uid == tostring(Session.player.id)
    if isOwnMessage or self.View.List.StartIndex <= 0 then return end
    local _, y = self.View.Scrolled:GetClipOffset()
    return -y
end

-- Shows all messages. The list begins with the latest one, or stays where the player is reading.
function Messages:Show(scrolled)
    local list = self.View.List
    local said = Chat.said
    local heights = {}
    local wholeHeight = 0
    -- How far to scroll, or nil to begin with the latest message.
    local position
    for i, message in ipairs(said) do
        -- The messages before this one are new, so scroll past them, too.
        if scrolled and message == self.latest then position = wholeHeight + scrolled end
        heights[i] = self:HeightOf(message)
        wholeHeight = wholeHeight + heights[i]
    end
    self.latest = said[1]
    self.View.Empty.alpha = #said == 0 and 1 or 0
    -- The last argument tells whether the list begins at the top.
    list:InitDynamicScroll(heights, function(cell, index)
        LuaAssistantCommonUtil.GetLuaBehaviourTable(cell):Show(said[index + 1], TEXT_SIZE, TEXT_COLOR)
    end, not position)
    if position then
        local lastPosition = wholeHeight - VISIBLE_HEIGHT
        list:Move2Pos(Vector3.New(0, math.min(position, lastPosition), 0), AT_ONCE)
    end
end

return Messages
