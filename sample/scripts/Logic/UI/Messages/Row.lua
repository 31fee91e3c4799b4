-- A row in the list of chat messages.
local Avatars = require 'Logic.Avatars'
local Class = require 'Utils.Class'

local Row = Class()

function Row:Show(message, size, color)
    self.View.Name.text = message.name
    self.View.Text:SetText(message.markup, size, color)
    self.View.Bubble:Reposition()
    Avatars.Show(self.View.Picture, message.uid, message.avatar)
end

return Row
