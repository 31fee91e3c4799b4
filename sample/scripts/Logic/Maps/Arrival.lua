-- Brings the player to a map. The loading panel covers the previous screen until everything is there that the player will see first.
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'
local World = require 'Logic.World'

-- Seconds between two checks whether everything in view is loaded.
local PAUSE = 0.1
-- Seconds after which the player sees the map in any case.
local LONGEST_WAIT = 15

local Arrival = {}

-- An arrival begins when a map is loaded, and ends when the player can see this map. This is the latest arrival, or nil if it has ended.
-- Only the latest one may close the loading panel.
local latest

-- Shows the map to the player, unless this has happened already or a later arrival has begun.
local function finish(arrival)
    if not arrival or arrival ~= latest then return end
    latest = nil
    Panels.Close 'Loading'
    Panels.CloseScreens()
end

-- Loads the scene of a map behind the loading panel. Arrival.Complete has to follow when the scene is loaded.
function Arrival.Begin(scene)
    local arrival = {}
    latest = arrival
    Panels.Open('Loading', Texts.Get 'Loading')
    LuaAssistantCommonUtil.CallDelay(function() finish(arrival) end, LONGEST_WAIT)
    SceneLoadMgr.LoadMapScene(scene)
end

-- Called when the camera stands where the player will first look. Removes the loading panel when everything in view is loaded, and then
-- calls the function, if there is one.
function Arrival.Complete(call)
    local arrival = latest
    local function checkView()
        local world = World.Shown()
        if world and not world:CompleteView() then return LuaAssistantCommonUtil.CallDelay(checkView, PAUSE) end
        finish(arrival)
        if call then call() end
    end
    -- The client requests what is in view in the next frame, so do not check before.
    LuaAssistantCommonUtil.CallDelay(checkView, PAUSE)
end

return Arrival
