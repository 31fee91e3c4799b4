-- All commanders, the strongest one first. The list may have any length, because only its visible rows exist.
local Panel = require 'Logic.UI.Panel'
local Session = require 'Logic.Session'

local Commanders = Panel.Extend { Title = 'Commanders' }

function Commanders:OnInit()
    Panel.OnInit(self)
    Session.Listen(self, function(what)
        if what == 'commanders' then self:Show() end
    end)
end

function Commanders:OnOpen()
    Panel.OnOpen(self)
    self.View.Portrait:StartSetRenderTexture()
    -- The list plays its entrance each time it is filled, so fill it only once: now, or when the server has answered.
    if #Session.commanders > 0 then
        self:Show()
    else
        Session.Ask 'AskCommanders'
    end
end

function Commanders:Show()
    local list = Session.commanders
    -- The client counts the rows from 0. With "true", the list begins at the top.
    self.View.List:InitDynamicScroll(#list, function(cell, index)
        LuaAssistantCommonUtil.GetLuaBehaviourTable(cell):Show(index + 1, list[index + 1])
    end, true)
end

return Commanders
