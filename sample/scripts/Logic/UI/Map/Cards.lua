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
    Panels.Open(name, what)
    if Panels.IsOpen(other) then Panels.Close(other) end
    Cards.MakeRoom()
end

function Cards.Close()
    for _, name in ipairs { 'Troop', 'Village' } do
        if Panels.IsOpen(name) then Panels.Close(name) end
    end
end

local function raise(panel, isRaised)
    if panel.isRaised == isRaised then return end
    panel.isRaised = isRaised
    LuaAssistantKivuUtil.DoTween(panel.View.Foot, isRaised)
end

-- Whatever lies above a card rises while one is open. The window may have got wider or slimmer since.
function Cards.MakeRoom()
    local map, report, isOpen = Cards.map, Cards.report, Cards.IsOpen()
    if map then raise(map, isOpen and map.View.Top.width <= WIDE) end
    if report then raise(report, isOpen) end
end

return Cards
