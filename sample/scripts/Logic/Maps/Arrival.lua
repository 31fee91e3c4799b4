-- Brings the player to a map. The loading panel covers the previous screen until everything is there that the player will see first.
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'
local World = require 'Logic.World'

-- Seconds between two checks, and seconds after which the player sees the map in any case.
local PAUSE, PATIENCE = 0.1, 15

local Arrival = {}

-- The latest arrival. An earlier one that is still waiting ends nothing any more.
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

-- Called when the camera stands where the player will first look. Removes the loading panel when everything in view is loaded, and then
-- calls the function, if there is one.
function Arrival.Complete(call)
    local journey = current
    local function look()
        local world = World.Shown()
        if world and not world:CompleteView() then return LuaAssistantCommonUtil.CallDelay(look, PAUSE) end
        finish(journey)
        if call then call() end
    end
    -- The client requests what is in view in the next frame, so do not check before.
    LuaAssistantCommonUtil.CallDelay(look, PAUSE)
end

return Arrival
