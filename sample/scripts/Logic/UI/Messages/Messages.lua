-- What the players say to each other, the latest first.
local Chat = require 'Logic.Chat'
local Events = require 'Logic.UI.Events'
local Panel = require 'Logic.UI.Panel'
local Session = require 'Logic.Session'

local Messages = Panel.Extend { Title = 'Messages', Empty = 'NothingSaid' }

function Messages:OnInit()
    Panel.OnInit(self)
    self:OnClick('Send', self.Send)
    Events.OnSubmit(self.View.Input, function() self:Send() end)
    Session.Listen(self, function(what)
        if what == 'said' then self:Show() end
    end)
end

function Messages:OnOpen()
    Panel.OnOpen(self)
    self:Show()
end

function Messages:Send()
    local input = self.View.Input
    if input.value == '' then return end
    -- orders to the sample's game server, for trying what it does when it fails
    if input.value:sub(1, 1) == '/' then Session.Send('Order', { text = input.value }) else Chat.Say(input.value) end
    input.value = ''
end

function Messages:Show()
    local said = Chat.said
    self.View.Empty.alpha = #said == 0 and 1 or 0
    self.View.List:InitDynamicScroll(#said, function(cell, index)
        LuaAssistantCommonUtil.GetLuaBehaviourTable(cell):Show(said[index + 1])
    end, true)
end

return Messages
