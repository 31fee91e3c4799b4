-- Covers everything while the player has to wait.
local Panel = require 'Logic.UI.Panel'

local Waiting = Panel.Extend {}

function Waiting:OnOpen(text) self.View.Text:ResetText(text) end
function Waiting:OnBack() return true end

return Waiting
