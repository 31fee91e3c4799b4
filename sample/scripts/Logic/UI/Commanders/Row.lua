-- A commander in the list.
local Class = require 'Utils.Class'
local Texts = require 'Utils.Texts'

-- The colours of the medals for the first three places, and of the background for all others.
local MEDAL_COLOURS = { Color.New(0.85, 0.7, 0.42), Color.New(0.66, 0.7, 0.68), Color.New(0.62, 0.44, 0.3) }
local NO_MEDAL_COLOUR = Color.New(0.11, 0.15, 0.14)
-- The colours of the number on a medal, and on all other places.
local TEXT_ON_MEDAL = Color.New(0.05, 0.08, 0.07)
local TEXT_WITHOUT_MEDAL = Color.New(0.94, 0.92, 0.87)

local Row = Class()

function Row:Show(place, commander)
    local view = self.View
    view.Place.text = tostring(place)
    view.Place.color = MEDAL_COLOURS[place] and TEXT_ON_MEDAL or TEXT_WITHOUT_MEDAL
    view.Medal.color = MEDAL_COLOURS[place] or NO_MEDAL_COLOUR
    view.Name.text = commander.name
    view.Power.text = Texts.Number(commander.power)
end

return Row
