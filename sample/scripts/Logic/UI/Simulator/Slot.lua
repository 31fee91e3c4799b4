-- A group of one side: its kind of army, its number of figures, and what the fight has left of it.
local Armies = require 'GameData.Armies'
local Class = require 'Utils.Class'
local Events = require 'Logic.UI.Events'

local Slot = Class()

function Slot:OnClick(call) Events.OnClick(self.View.Button, call) end

-- Shows a group with the remaining share of its hit points, from 0 to 1. Without a template the slot is empty.
function Slot:Show(template, count, hpShare, deadCount)
    local view = self.View
    view.Icon.alpha = template and 1 or 0
    view.Bar.alpha = template and 1 or 0
    view.Name.text = template and template.armyName or '+'
    view.Count.text = template and ('%d / %d'):format(count - deadCount, count) or ''
    view.Fill.fillAmount = hpShare
    if template then view.Icon.spriteName = Armies[tonumber(template.armyId)].icon end
end

return Slot
