-- Tells the client from how far the player looks at the map, as a level from 1 (near) to 5. A level ends a little later than it has begun,
-- so that nothing flickers at the border between two levels.
local Views = require 'Logic.Maps.Views'

local BORDERS, SLACK = { 30, 55, 300, 350 }, 1.5

local Zoom = {}
-- The level that fits the camera's height, and the level and the camera that the client was told last.
local level, told, camera = 1, nil, nil

-- Called once per frame.
function Zoom.Step()
    local main = MapMgr.Instance.MainCamera
    if not main then return end
    local height = DataCacheUtil.GetCamHeight()
    while level <= #BORDERS and height > BORDERS[level] + SLACK do level = level + 1 end
    while level > 1 and height < BORDERS[level - 1] - SLACK do level = level - 1 end
    -- A player who looks at the global map does not see the armies on the island, so the client gets the farthest level.
    local seen = Views.IsIn(Views.WORLD) and #BORDERS + 1 or level
    if seen == told and main == camera then return end
    told, camera = seen, main
    DataCacheUtil.SetCurCtrlCamDatas(seen, camera)
end

return Zoom
