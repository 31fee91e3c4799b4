-- A commander in the list.
local Class = require 'Utils.Class'
local Texts = require 'Utils.Texts'

local MEDALS = { Color.New(0.85, 0.7, 0.42), Color.New(0.66, 0.7, 0.68), Color.New(0.62, 0.44, 0.3) }
local NO_MEDAL = Color.New(0.11, 0.15, 0.14)
local ON_MEDAL, ON_NO_MEDAL = Color.New(0.05, 0.08, 0.07), Color.New(0.94, 0.92, 0.87)

local Row = Class()

function Row:Show(place, commander)
    local view = self.View
    view.Place.text = tostring(place)
    view.Place.color = MEDALS[place] and ON_MEDAL or ON_NO_MEDAL
    view.Medal.color = MEDALS[place] or NO_MEDAL
    view.Name.text = commander.name
    view.Power.text = Texts.Number(commander.power)
end

return Row
