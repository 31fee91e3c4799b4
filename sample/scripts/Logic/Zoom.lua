-- Tells the client how near the player looks, in levels from 1 to 5. Each is left a little later than it was entered, so that nothing flickers at a border.
local BORDERS, SLACK = { 30, 55, 300, 350 }, 1.5

local Zoom = {}
local level, camera

-- Once a frame.
function Zoom.Step()
    local main = MapMgr.Instance.MainCamera
    if not main then return end
    if main ~= camera then
        level, camera = 1, main
        DataCacheUtil.SetCurCtrlCamDatas(level, camera)
    end
    local height, before = DataCacheUtil.GetCamHeight(), level
    while level <= #BORDERS and height > BORDERS[level] + SLACK do level = level + 1 end
    while level > 1 and height < BORDERS[level - 1] - SLACK do level = level - 1 end
    if level ~= before then DataCacheUtil.SetCurCtrlCamDatas(level, camera) end
end

return Zoom
