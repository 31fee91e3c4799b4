-- Shows a short text that disappears by itself.
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'

-- Seconds until the text disappears.
local SECONDS = 2.5

local Hint = Panel.Extend {}

function Hint:OnOpen(text)
    self.View.Frame:SetText(text)
    Panels.Close(self.ltName, SECONDS)
end

return Hint
