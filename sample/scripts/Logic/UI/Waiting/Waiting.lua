-- Lies over everything while the player has to wait.
local Panel = require 'Logic.UI.Panel'

local Waiting = Panel.Extend {}

function Waiting:OnOpen(text) self.View.Text.text = text end

return Waiting
