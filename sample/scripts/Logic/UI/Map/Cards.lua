-- The cards of the troop or village that the player has chosen on the map. Only one card is open at a time.
local Panels = require 'Logic.UI.Panels'

-- In a window that is wider than this, a card does not cover the buttons beside it.
local WIDE = 1400

-- Seconds for which the raised panels ignore clicks after the card of a defeated troop has closed.
local MISCLICK_TIME = 0.7

local Cards = {
    -- The panel over the map. It rises to make room for a card.
    map = nil,
    -- The panel with the latest news while it is open. It rises, too.
    report = nil,
}

function Cards.IsOpen() return Panels.IsOpen 'Troop' or Panels.IsOpen 'Village' end

-- Opens a card in place of the other one.
function Cards.Open(name, troopOrVillage)
    local other = name == 'Troop' and 'Village' or 'Troop'
    Panels.Open(name, troopOrVillage)
    if Panels.IsOpen(other) then Panels.Close(other) end
    Cards.MakeRoom()
end

function Cards.Close()
    for _, name in ipairs { 'Troop', 'Village' } do
        if Panels.IsOpen(name) then Panels.Close(name) end
    end
end

-- Closes the card of a defeated troop. The raised panels then move down to its place. The player may just be clicking on the card, and
-- would hit one of their buttons, so they ignore clicks for a moment.
function Cards.CloseDefeated()
    for _, panel in pairs { Cards.map, Cards.report } do
        if panel.isRaised then panel.misclicksEnd = TimeStampUtil.GetCurrentTime() + MISCLICK_TIME end
    end
    Panels.Close 'Troop'
end

-- Calls a method of a panel above the cards when the player touches a control, but not while the panel ignores clicks.
function Cards.OnClick(panel, control, method)
    panel:OnClick(control, function()
        local ignoresClicks = panel.misclicksEnd and TimeStampUtil.GetCurrentTime() < panel.misclicksEnd
        if not ignoresClicks then method(panel) end
    end)
end

-- Raises or lowers a panel, unless it is already there.
local function setRaised(panel, isRaised)
    if panel.isRaised == isRaised then return end
    panel.isRaised = isRaised
    LuaAssistantKivuUtil.DoTween(panel.View.Foot, isRaised)
end

-- Raises the panels above a card while one is open, and lowers them again. Called also now and then, because the width of the window may
-- have changed.
function Cards.MakeRoom()
    local map, report = Cards.map, Cards.report
    local isOpen = Cards.IsOpen()
    if map then setRaised(map, isOpen and map.View.Top.width <= WIDE) end
    if report then setRaised(report, isOpen) end
end

return Cards
