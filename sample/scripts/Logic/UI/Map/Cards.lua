-- The cards of what is chosen on the map: one at a time, at the same place.
local Panels = require 'Logic.UI.Panels'

-- In wider windows a card leaves room for the buttons beside it.
local WIDE = 1400

local Cards = {
    -- The screen that makes way, and the news while there are any.
    map = nil, report = nil,
}

function Cards.IsOpen() return Panels.IsOpen 'Troop' or Panels.IsOpen 'Village' end

-- Opens a card in place of the one before.
function Cards.Open(name, what)
    local other = name == 'Troop' and 'Village' or 'Troop'
    if Panels.IsOpen(other) then Panels.Close(other) end
    Panels.Open(name, what)
    Cards.MakeRoom()
end

function Cards.Close()
    for _, name in ipairs { 'Troop', 'Village' } do
        if Panels.IsOpen(name) then Panels.Close(name) end
    end
end

-- Whatever lies above a card rises while one is open.
function Cards.MakeRoom()
    local map, isOpen = Cards.map, Cards.IsOpen()
    if not map or isOpen == map.isRaised then return end
    map.isRaised = isOpen
    if Cards.report then LuaAssistantKivuUtil.DoTween(Cards.report.View.Foot, isOpen) end
    if map.View.Top.width <= WIDE then LuaAssistantKivuUtil.DoTween(map.View.Foot, isOpen) end
end

return Cards
