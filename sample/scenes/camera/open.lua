-- Does what the scripts of a map would do: sets the camera that the player moves, the time of the server, and the end of the construction.
local SECONDS_OF_BUILDING = 4

local now = 1766500000
DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
TimeStampUtil.SetServerTimeStamp(now * 1000)
TimeStampUtil.SetTransModelUnixTime('works', now + SECONDS_OF_BUILDING)
