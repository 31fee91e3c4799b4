-- Tells the client how near the player looks, in levels from 1 to 5. Each is left a little later than it was entered, so that nothing flickers at a border.
local Views = require 'Logic.Maps.Views'

local BORDERS, SLACK = { 30, 55, 300, 350 }, 1.5

local Zoom = {}
-- By the height of the camera, and what the client knows.
local level, told, camera = 1, nil, nil

-- Once a frame.
function Zoom.Step()
    local main = MapMgr.Instance.MainCamera
    if not main then return end
    local height = DataCacheUtil.GetCamHeight()
    while level <= #BORDERS and height > BORDERS[level] + SLACK do level = level + 1 end
    while level > 1 and height < BORDERS[level - 1] - SLACK do level = level - 1 end
    -- who looks at the world sees nobody on the island
    local seen = Views.IsIn(Views.WORLD) and #BORDERS + 1 or level
    if seen == told and main == camera then return end
    told, camera = seen, main
    DataCacheUtil.SetCurCtrlCamDatas(seen, camera)
end

return Zoom
