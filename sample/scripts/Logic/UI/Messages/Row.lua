-- One thing said.
local Avatars = require 'Logic.Avatars'
local Class = require 'Utils.Class'

local Row = Class()

function Row:Show(message)
    self.View.Name.text = message.name
    self.View.Text.text = message.text
    Avatars.Show(self.View.Picture, message.uid, message.avatar)
end

return Row
