-- Connects the events of controls with functions. The client knows a function only by a number, and passes this number to Trigger.
local types = LuaAssistantKivuUtil.EnumUIEventType

local Events = {}
-- The functions by their numbers.
local calls = {}
local lastId = 0

local function bind(control, type, call)
    if not control then error('the control for this event does not exist', 3) end
    lastId = lastId + 1
    calls[lastId] = call
    -- The function replaces the one that was bound before ("false"), instead of being called in addition to it.
    LuaAssistantKivuUtil.BindUIEvent(control, type, lastId, false)
end

function Events.OnClick(listener, call) bind(listener, types.onClick, call) end
function Events.OnInput(input, call) bind(input, types.onInputValueChange, call) end
function Events.OnSubmit(input, call) bind(input, types.onInputSubmit, call) end

function Events.Trigger(id, ...)
    local call = calls[id]
    if call then call(...) end
end

function Events.Dispose(id) calls[id] = nil end

return Events
