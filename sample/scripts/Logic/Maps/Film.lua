-- The film that opens the game. It begins when the island is loaded, and the player's camera follows the film's camera.
local Arrival = require 'Logic.Maps.Arrival'
local Class = require 'Utils.Class'
local Eye = require 'Logic.Maps.Eye'
local Panels = require 'Logic.UI.Panels'

-- Length of the film in seconds.
local LENGTH = 12.5

local Film = Class()

function Film:OnInit()
    Eye.Follow(self.View.Eye)
    self.begin = function()
        MapMgr.Instance:CreateMapArea()
        Arrival.Complete(function() self:Begin() end)
    end
    World2D.OnWorldLoaded = World2D.OnWorldLoaded + self.begin
end

-- Starts the film, unless the player has skipped it while the island was loading.
function Film:Begin()
    if IsNil(self.View.Shots) then return end
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(self.View.Shots, true)
    LuaAssistantCommonUtil.CallDelay(function()
        if Panels.IsOpen 'Intro' then Panels.Open 'Lobby' end
    end, LENGTH)
end

function Film:OnDestroy()
    Eye.Follow(nil)
    World2D.OnWorldLoaded = World2D.OnWorldLoaded - self.begin
end

return Film
