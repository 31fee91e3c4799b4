-- The way onto a map: the screen before stays in front until all that the player will first see is there.
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'
local World = require 'Logic.World'

-- Seconds between two looks, and until the player sees what there is.
local PAUSE, PATIENCE = 0.1, 15

local Arrival = {}

-- The journey that is under way.
local current

local function finish(journey)
    if not journey or journey ~= current then return end
    current = nil
    Panels.Close 'Loading'
    Panels.CloseScreens()
end

function Arrival.Begin(scene)
    local journey = {}
    current = journey
    Panels.Open('Loading', Texts.Get 'Loading')
    LuaAssistantCommonUtil.CallDelay(function() finish(journey) end, PATIENCE)
    SceneLoadMgr.LoadMapScene(scene)
end

-- The eye is where it will first look. Calls back, where anybody wants it, once the player sees that.
function Arrival.Complete(call)
    local journey = current
    local function look()
        local world = World.Shown()
        if world and not world:CompleteView() then return LuaAssistantCommonUtil.CallDelay(look, PAUSE) end
        finish(journey)
        if call then call() end
    end
    -- what is in view is asked for in the next frame
    LuaAssistantCommonUtil.CallDelay(look, PAUSE)
end

return Arrival
