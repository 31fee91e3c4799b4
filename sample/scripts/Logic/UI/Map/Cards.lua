-- The cards of the troop or village that the player has chosen on the map. Only one card is open at a time.
local Panels = require 'Logic.UI.Panels'

-- In a window that is wider than this, a card does not cover the buttons beside it.
local WIDE = 1400

local Cards = {
    -- The panel over the map, and the report of news while it is open. Both rise to make room for a card.
    map = nil, report = nil,
}

function Cards.IsOpen() return Panels.IsOpen 'Troop' or Panels.IsOpen 'Village' end

-- Opens a card in place of the other one.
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

-- Raises the panels above a card while one is open, and lowers them again. Called also now and then, because the width of the window may
-- have changed.
function Cards.MakeRoom()
    local map, report, isOpen = Cards.map, Cards.report, Cards.IsOpen()
    if map then raise(map, isOpen and map.View.Top.width <= WIDE) end
    if report then raise(report, isOpen) end
end

return Cards
