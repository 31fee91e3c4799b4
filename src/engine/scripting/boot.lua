-- Runs first in every new state: shuts the doors that scripts may not use, and leaves in the registry,
-- in the order of LuaSlot, the functions through which the host allocates and raises errors.
-- The host itself never does either, so a call into it is wrapped here: it returns FAILED, and the wrapper raises the error.
local FAILED, takeError, released, describe, equals, isAlive, readScript = ...

local ffi, newTable = require 'ffi', require 'table.new'
local registry, traceback = debug.getregistry(), debug.traceback
local newproxy, getmetatable, setmetatable, rawset = newproxy, getmetatable, setmetatable, rawset
local error, type, tostring, tonumber, load = error, type, tostring, tonumber, load
local gmatch, gsub = string.gmatch, string.gsub

-- Errors ------------------------------------------------------------------------------------------

-- Here and below an error is raised by a tail call: the position in the message is then the script's own line.
local function raise()
    local text, level = takeError()
    return error(text or 'not enough memory', level)
end

local function passOn(first, ...)
    if first == FAILED then return raise() end
    return first, ...
end

-- By the number of results, 2 for any; a function without any must not return nil in their place.
local wrap = {
    [0] = function(call)
        return function(...)
            if call(...) == FAILED then return raise() end
        end
    end,
    function(call)
        return function(...)
            local result = call(...)
            if result == FAILED then return raise() end
            return result
        end
    end,
    function(call)
        return function(...) return passOn(call(...)) end
    end,
}

local function explain(problem)
    return tostring(problem) .. '\0' .. traceback('', 2)
end

-- Host objects and classes ------------------------------------------------------------------------

local objects = setmetatable({}, { __mode = 'v' })  -- place in the host's table -> its one userdata
local classes, classIds, classTables = {}, {}, {}

local function newObject(place, id)
    local object = newproxy(classes[id].proto)
    objects[place] = object
    return object
end

local function tableAt(path)
    local at = _G
    for name in gmatch(path, '[^.]+') do
        local inner = rawget(at, name)
        if inner == nil then
            inner = {}
            rawset(at, name, inner)
        end
        at = inner
    end
    return at
end

-- A member of a class above. Who asks keeps it, so that there is one look-up from then on.
local function inherited(class, kind, key)
    local member
    while class and not member do member, class = class[kind][key], class.parent end
    return member
end

-- The functions of the metatables are variadic on purpose: such a function never gets a trace of its own, but is compiled into each caller,
-- where the key and the member are always the same. With a trace for all keys together a call would cost ten times as much.
local function addClass(id, name, parentId)
    local parent = classes[parentId]
    local methods, getters, setters, statics, staticGetters, staticSetters = {}, {}, {}, tableAt(name), {}, {}
    local proto = newproxy(true)
    classes[id] = {
        proto = proto, parent = parent, methods = methods, getters = getters, setters = setters,
        statics = statics, staticGetters = staticGetters, staticSetters = staticSetters,
    }
    classIds[statics], classTables[id] = id, statics

    local meta = getmetatable(proto)
    meta.__metatable, meta.__gc, meta.__eq, meta.__tostring = name, released, equals, wrap[1](describe)
    function meta.__index(object, key, ...)
        local method, get = methods[key], getters[key]
        if not method then
            if not get then
                method, get = inherited(parent, 'methods', key), inherited(parent, 'getters', key)
                if not method and not get then return error(name .. " has no member '" .. tostring(key) .. "'") end
                methods[key], getters[key] = method, get
                return object[key]
            end
            local value = get(object)
            if value == FAILED then return raise() end
            return value
        end
        return method
    end
    function meta.__newindex(object, key, value, ...)
        local set = setters[key]
        if not set then
            set = inherited(parent, 'setters', key)
            if not set then return error(name .. " has no member '" .. tostring(key) .. "' to set") end
            setters[key] = set
        end
        if set(object, value) == FAILED then return raise() end
    end

    setmetatable(statics, {
        __index = function(...)
            local _, key = ...
            local get = staticGetters[key] or inherited(parent, 'staticGetters', key)
            if get then
                local value = get()
                if value == FAILED then return raise() end
                return value
            end
            return methods[key] or parent and parent.statics[key]
        end,
        __newindex = function(...)
            local _, key, value = ...
            local set = staticSetters[key] or inherited(parent, 'staticSetters', key)
            if not set then return error(name .. " has no static member '" .. tostring(key) .. "' to set") end
            if set(value) == FAILED then return raise() end
        end,
    })
end

-- Scripts write `object.Event = object.Event + handler`, and `- handler` to leave again.
local eventMeta = {
    __add = function(event, handler) return { apply = event.add, handler = handler } end,
    __sub = function(event, handler) return { apply = event.remove, handler = handler } end,
}
local function addEvent(class, isStatic, name, add, remove)
    local event = setmetatable({ add = add, remove = remove }, eventMeta)
    local function get() return event end
    if isStatic then
        class.staticGetters[name] = get
        class.staticSetters[name] = function(change) return change.apply(change.handler) end
    else
        class.getters[name] = get
        class.setters[name] = function(object, change) return change.apply(object, change.handler) end
    end
end

-- The members of a class come as one list of their kinds, numbers of results and names; then their functions follow, some at a time.
-- An event stands twice in it: to add a handler and to remove it.
local filling, members, add
local function listMembers(id, list)
    filling, members = classes[id], gmatch(list, '(%a+)(%d*) ([^,]+)')
end
local function addMembers(...)
    for i = 1, select('#', ...) do
        local call, kind, results, name = select(i, ...), members()
        if kind == 'events' or kind == 'staticEvents' then
            if add then addEvent(filling, kind == 'staticEvents', name, add, call) end
            add = not add and call or nil
        else
            rawset(filling[kind], name, results ~= '' and wrap[tonumber(results)](call) or call)
        end
    end
end

local function addEnum(path, constants)
    local enum = tableAt(path)
    for name, value in gmatch(constants, '([^=,]+)=([^,]+)') do rawset(enum, name, tonumber(value)) end
end

local function addDelegate(path)
    local delegate = tableAt(path)
    local function same(call) return call end
    rawset(delegate, 'New', same)
    setmetatable(delegate, { __call = function(_, call) return call end })
end

-- They run thousands of times at the start and never again: not worth machine code. What they make is compiled all the same.
for _, call in ipairs { wrap[0], wrap[1], wrap[2], tableAt, addClass, addEvent, listMembers, addMembers, addEnum, addDelegate } do jit.off(call) end

-- An object that a script still holds is no nil in Lua, even when it has been destroyed.
function IsNil(value)
    return value == nil or type(value) == 'userdata' and not isAlive(value)
end

-- References that the host holds ------------------------------------------------------------------

-- The same free list as luaL_ref keeps, because the native modules use that.
local function keep(value)
    local id = registry[0] or 0
    if id ~= 0 then registry[0] = registry[id] else id = #registry + 1 end
    registry[id] = value
    return id
end

-- One id for one function, however often it is handed over: delegates made from it are equal.
local handlers = setmetatable({}, { __mode = 'k' })

local function letGo(id)
    local value = registry[id]
    if handlers[value] == id then handlers[value] = nil end
    registry[id], registry[0] = registry[0] or 0, id
end

local function keepHandler(call, fresh)
    local id = handlers[call]
    if not id or fresh then
        id = keep(call)
        handlers[call] = id
    end
    return id
end

-- variadic like the functions of the metatables, and for the same reason
local function getField(...)
    local from, key = ...
    return from[key]
end
local function setField(...)
    local to, key, value = ...
    to[key] = value
end

-- Whole numbers that a double can't hold ----------------------------------------------------------

local int64, uint64 = ffi.typeof 'int64_t', ffi.typeof 'uint64_t'
local function joinInteger(high, low, signed)
    return (signed and int64 or uint64)(high) * 0x100000000 + low
end
local function splitInteger(value)
    if not ffi.istype(int64, value) and not ffi.istype(uint64, value) then return end
    local bits = ffi.cast(uint64, value)
    return tonumber(bits / 0x100000000), tonumber(bits % 0x100000000), ffi.istype(int64, value)
end

-- Scripts -----------------------------------------------------------------------------------------

-- Text only: bytecode can reach any memory.
local function compile(text, name)
    local chunk, problem = load(text, name, 't')
    if not chunk then return error(problem, 0) end
    return chunk
end

local read = wrap[2](readScript)
local function run(name)
    local text, chunkName = read(name)
    if not text then return error("no script '" .. name .. "'", 0) end
    return compile(text, chunkName)()
end

function _G.load(text, name, _, environment) return load(text, name, 't', environment) end
loadstring = _G.load
package.loaders = {
    package.loaders[1],
    function(name)
        local text, chunkName = read((gsub(name, '%.', '/')))
        return text and compile(text, chunkName) or "\n\tno script '" .. name .. "'"
    end,
}

-- Without room for machine code every host call would try again to find some.
do
    local x = 0
    for i = 1, 300 do x = x + i end
    if not require 'jit.util'.traceinfo(1) then jit.off() end
end

-- One small piece of a collection; true at its end. Lua itself then begins only when memory has doubled, not in the middle of a script.
local collect = collectgarbage
local function collectStep()
    local isDone = collect('step', 0)
    collect('restart', -1)
    return isDone
end

-- Closed doors: raw memory, native libraries, files, other programs, and what leads to them.
for _, name in ipairs { 'ffi', 'jit.util', 'jit.opt', 'jit.profile', 'string.buffer' } do
    package.loaded[name], package.preload[name] = nil, nil
end
package.loadlib, package.searchpath, package.cpath = nil, nil, ''
_G.loadfile, _G.dofile = nil, nil
_G.newproxy, string.dump, jit.attach, jit.util, jit.opt = nil, nil, nil, nil, nil
-- libraries keep the table when they load, so it stays, with nothing in it
for name in pairs(io) do io[name] = nil end
os = { clock = os.clock, date = os.date, difftime = os.difftime, time = os.time }
-- a hook would see the host's own functions at work, and could keep them
debug = { traceback = debug.traceback, getinfo = debug.getinfo }
package.loaded.os, package.loaded.debug = os, debug

-- The registry holds the ffi table for the life of the state: collected earlier, it would take lua_close down.
for slot, value in ipairs {
    explain, ffi.string, false, objects, newObject, classIds, classTables, addClass, listMembers, addMembers, addEnum, addDelegate,
    keep, letGo, keepHandler, joinInteger, splitInteger, compile, run, newTable, rawset,
    getField, setField,
    getmetatable, collect, collectStep, 'x', 'y', 'z', 'w', 'r', 'g', 'b', 'a', ffi,
} do
    registry[slot] = value
end
