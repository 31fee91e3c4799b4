-- All commanders by their strength: a list of any length, of which only the visible rows exist.
local Panel = require 'Logic.UI.Panel'
local Session = require 'Logic.Session'

local Commanders = Panel.Extend { Title = 'Commanders' }

function Commanders:OnInit()
    Panel.OnInit(self)
    Session.Listen(self, function(what)
        if what == 'commanders' then self:Show(true) end
    end)
end

function Commanders:OnOpen()
    Panel.OnOpen(self)
    self:Show(true)
    Session.Send 'AskCommanders'
end

function Commanders:Show(isFromTop)
    local list = Session.commanders
    self.View.List:InitDynamicScroll(#list, function(cell, index)
        LuaAssistantCommonUtil.GetLuaBehaviourTable(cell):Show(index + 1, list[index + 1])
    end, isFromTop)
end

return Commanders
