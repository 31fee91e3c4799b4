-- what a map's scripts would tell: the camera that the player moves, the server's time, and when the works end
local SECONDS_OF_BUILDING = 4

local now = 1766500000
DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
TimeStampUtil.SetServerTimeStamp(now * 1000)
TimeStampUtil.SetTransModelUnixTime('works', now + SECONDS_OF_BUILDING)
