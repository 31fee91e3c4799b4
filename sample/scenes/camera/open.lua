-- Does what the scripts of a map would do: sets the camera that the player moves, the time of the server, and the end of the construction.
local SECONDS_OF_BUILDING = 4

-- The time of the server, in seconds since 1970. Any other time would do.
local now = 1766500000
local NEAR = 1    -- the level for a camera near the ground
DataCacheUtil.SetCurCtrlCamDatas(NEAR, MapMgr.Instance.MainCamera)
TimeStampUtil.SetServerTimeStamp(now * 1000)
TimeStampUtil.SetTransModelUnixTime('works', now + SECONDS_OF_BUILDING)
