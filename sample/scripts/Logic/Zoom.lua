-- Tells the client from how far the player looks at the map, as a level from 1 (near) to 5. The level changes only when the camera is a
-- little beyond the border between two levels. Otherwise objects would flicker while the camera stays near a border.
local Views = require 'Logic.Maps.Views'

-- Heights of the camera between two levels.
local BORDERS = { 30, 55, 300, 350 }
-- How far the camera has to be beyond a border until the level changes.
local SLACK = 1.5
local FARTHEST_LEVEL = #BORDERS + 1

local Zoom = {}
-- The level that fits the camera's height.
local heightLevel = 1
-- The level and the camera that the client was told last.
local toldLevel, toldCamera

-- Called once per frame.
function Zoom.Step()
    local camera = MapMgr.Instance.MainCamera
    if not camera then return end
    local height = DataCacheUtil.GetCamHeight()
    while heightLevel <= #BORDERS and height > BORDERS[heightLevel] + SLACK do heightLevel = heightLevel + 1 end
    while heightLevel > 1 and height < BORDERS[heightLevel - 1] - SLACK do heightLevel = heightLevel - 1 end
    -- A player who looks at the global map does not see the armies on the island, so the client gets the farthest level.
    local level = Views.IsIn(Views.WORLD) and FARTHEST_LEVEL or heightLevel
    if level == toldLevel and camera == toldCamera then return end
    toldLevel = level
    toldCamera = camera
    DataCacheUtil.SetCurCtrlCamDatas(level, camera)
end

return Zoom
