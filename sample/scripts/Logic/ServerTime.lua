-- The server's time. After the server has told it once, it is computed from the client's own clock.
local ServerTime = {}

-- Seconds by which the server's clock is ahead of the client's own.
local clockOffset = 0

function ServerTime.Set(seconds, milliseconds)
    TimeStampUtil.SetServerTimeStamp(seconds * 1000 + milliseconds)
    clockOffset = seconds + milliseconds / 1000 - TimeStampUtil.GetCurrentTime()
end

-- Returns the server's time in whole seconds.
function ServerTime.Now() return math.floor(clockOffset + TimeStampUtil.GetCurrentTime()) end

return ServerTime
