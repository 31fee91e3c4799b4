-- The server's time, as this client goes on to count it.
local ServerTime = {}

-- Seconds by which it is ahead of the client's own clock.
local ahead = 0

function ServerTime.Set(seconds, milliseconds)
    TimeStampUtil.SetServerTimeStamp(seconds * 1000 + milliseconds)
    ahead = seconds + milliseconds / 1000 - TimeStampUtil.GetCurrentTime()
end

-- In whole seconds.
function ServerTime.Now() return math.floor(ahead + TimeStampUtil.GetCurrentTime()) end

return ServerTime
