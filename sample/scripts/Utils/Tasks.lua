-- What has to be done in its order, but not all in one frame: who is at work may pause or wait, and goes on in a later one.

-- So many seconds of a frame belong to it.
local SHARE = 0.002

local Tasks = {}

local waiting, worker, finish, isLate = {}, nil, 0, false

function Tasks.Add(call, values) waiting[#waiting + 1] = { call = call, values = values } end

-- All that is not done yet is given up.
function Tasks.Clear() waiting, worker = {}, nil end

-- What follows can wait for the next frame when this one has no time left. Outside of a task this does nothing, nor in what the client calls during one.
function Tasks.Pause()
    if coroutine.isyieldable() and coroutine.running() == worker and TimeStampUtil.GetCurrentTime() >= finish then coroutine.yield() end
end

-- The task, and all that come after it, go on once the check says yes.
function Tasks.WaitUntil(check)
    while not check() do coroutine.yield() end
end

local function work()
    while waiting[1] do
        local task = table.remove(waiting, 1)
        task.call(task.values)
        Tasks.Pause()
    end
end

-- Once a frame. What has taken far longer than its share often leads to more work in the next frame, which is left to that.
function Tasks.Step()
    if isLate then
        isLate = false
        return
    end
    if not worker and not waiting[1] then return end
    finish = TimeStampUtil.GetCurrentTime() + SHARE
    local current = worker or coroutine.create(work)
    worker = current
    local isFine, fault = coroutine.resume(current)
    if worker == current and coroutine.status(current) == 'dead' then worker = nil end
    isLate = TimeStampUtil.GetCurrentTime() > finish + SHARE
    if not isFine then error(debug.traceback(current, fault), 0) end
end

return Tasks
