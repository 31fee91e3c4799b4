-- Runs tasks one after the other, spread over several frames: a task can pause or wait, and then goes on in a later frame.

-- Seconds of each frame that the tasks may take.
local SHARE = 0.002

local Tasks = {}

-- The tasks that have not begun yet.
local waiting = {}
-- The coroutine that runs the tasks, or nil while there is nothing to do.
local worker = nil
-- The time at which the tasks have used up their share of this frame.
local shareEnd = 0
-- True if a task has taken far too long in the previous frame.
local isLate = false

-- Adds a task: the function is called later, with the values as its argument.
function Tasks.Add(call, values) waiting[#waiting + 1] = { call = call, values = values } end

-- Drops the running task and all waiting ones.
function Tasks.Clear()
    waiting = {}
    worker = nil
end

-- Lets the running task go on in the next frame if this frame has no time left. Does nothing outside of a task, and nothing in a function
-- that the client calls back during a task.
function Tasks.Pause()
    local isInTask = coroutine.isyieldable() and coroutine.running() == worker
    if isInTask and TimeStampUtil.GetCurrentTime() >= shareEnd then coroutine.yield() end
end

-- Pauses the running task, and all tasks after it, until the check returns true.
function Tasks.WaitUntil(check)
    while not check() do coroutine.yield() end
end

local function runTasks()
    while waiting[1] do
        local task = table.remove(waiting, 1)
        task.call(task.values)
        Tasks.Pause()
    end
end

-- Called once per frame. A task that took far too long often causes more work in the client during the next frame, so no task runs in that
-- frame.
function Tasks.Step()
    if isLate then
        isLate = false
        return
    end
    if not worker and not waiting[1] then return end
    shareEnd = TimeStampUtil.GetCurrentTime() + SHARE
    local current = worker or coroutine.create(runTasks)
    worker = current
    local hasSucceeded, fault = coroutine.resume(current)
    if worker == current and coroutine.status(current) == 'dead' then worker = nil end
    isLate = TimeStampUtil.GetCurrentTime() > shareEnd + SHARE
    if not hasSucceeded then error(debug.traceback(current, fault), 0) end
end

return Tasks
