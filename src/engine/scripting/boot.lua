-- Runs first in every new Lua state. It removes what scripts must not use, and stores functions in the registry, in the order of LuaSlot.
-- The host uses them to make Lua strings, tables and objects, because it never allocates Lua memory itself. Nor does it raise Lua errors: a
-- host function that fails returns FAILED, and its wrapper in this file raises the error.
-- The arguments are the value FAILED and the functions of LuaCallbacks.
local FAILED, takeError, releaseObject, describe, equals, isAlive, readScript = ...

local ffi, newTable = require 'ffi', require 'table.new'
local registry, traceback = debug.getregistry(), debug.traceback
local newproxy, getmetatable, setmetatable, rawset = newproxy, getmetatable, setmetatable, rawset
local error, type, tostring, tonumber, load = error, type, tostring, tonumber, load
local gmatch, gsub = string.gmatch, string.gsub

-- Errors ------------------------------------------------------------------------------------------

-- Raises the error of the host function that has just returned FAILED. Here and below, errors are raised by a tail call (`return
-- error(...)`), so that the message names the line in the script and not one in this file.
local function raise()
    local text, level = takeError()
    return error(text or 'not enough memory', level)
end

-- Returns all results of a host function, or raises its error.
local function passOn(first, ...)
    if first == FAILED then return raise() end
    return first, ...
end

-- Functions that make the Lua wrapper of a host function. The index is the number of its results: 0, 1, or 2 for two and more. Functions
-- without results have a wrapper of their own, because they must return nothing at all instead of nil.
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

-- The error handler of all calls from the host: adds the stack trace to the message, separated by a zero byte.
local function explain(problem)
    return tostring(problem) .. '\0' .. traceback('', 2)
end

-- Host objects and classes ------------------------------------------------------------------------

local objects = setmetatable({}, { __mode = 'v' })    -- the one value of each host object, by its index in LuaObjects
local classes = {}        -- the members of each class, by the id of the class
local classTables = {}    -- the table with the static members of each class, by the id of the class
local classIds = {}       -- the id of each class, by its table in classTables

-- Makes the value that represents a host object in scripts. Its index is the one that LuaObjects has given to the object.
local function newObject(index, classId)
    local object = newproxy(classes[classId].proto)
    objects[index] = object
    return object
end

-- Returns the table at a path such as "Hexagons.Updatable", and makes it if there is none.
local function tableAt(path)
    local current = _G
    for name in gmatch(path, '[^.]+') do
        local inner = rawget(current, name)
        if inner == nil then
            inner = {}
            rawset(current, name, inner)
        end
        current = inner
    end
    return current
end

-- Returns a member of a class or, if the class doesn't have it, of its nearest base class that does.
local function inherited(class, kind, key)
    local member
    while class and not member do
        member = class[kind][key]
        class = class.parent
    end
    return member
end

-- Registers a host class without its members. PERF: The functions of the metatables take `...` on purpose. LuaJIT never compiles such a
-- function on its own, but as a part of each caller, where the key and the member are always the same. A version compiled for all keys
-- together would make each call ten times as slow.
local function addClass(id, name, parentId)
    local parent = classes[parentId]
    local methods, getters, setters = {}, {}, {}
    local statics, staticGetters, staticSetters = tableAt(name), {}, {}
    local proto = newproxy(true)    -- all objects of the class share the metatable of this one
    classes[id] = {
        proto = proto, parent = parent, methods = methods, getters = getters, setters = setters,
        statics = statics, staticGetters = staticGetters, staticSetters = staticSetters,
    }
    classIds[statics] = id
    classTables[id] = statics

    local meta = getmetatable(proto)
    meta.__metatable = name
    meta.__gc = releaseObject
    meta.__eq = equals
    meta.__tostring = wrap[1](describe)
    function meta.__index(object, key, ...)
        local method, get = methods[key], getters[key]
        if method then return method end
        if get then
            local value = get(object)
            if value == FAILED then return raise() end
            return value
        end
        -- Copy the member from a base class to this class, and try again.
        method, get = inherited(parent, 'methods', key), inherited(parent, 'getters', key)
        if not method and not get then return error(name .. " has no member '" .. tostring(key) .. "'") end
        methods[key], getters[key] = method, get
        return object[key]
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

-- Scripts add a handler to an event by `object.Event = object.Event + handler`, and remove it by `object.Event = object.Event - handler`.
-- The sum or difference contains the change, and the assignment carries it out.
local eventMeta = {
    __add = function(event, handler) return { apply = event.add, handler = handler } end,
    __sub = function(event, handler) return { apply = event.remove, handler = handler } end,
}
-- Adds an event to a class as a property. Its getter returns a table with the metatable above. Its setter receives the result of
-- `object.Event + handler` or `object.Event - handler`, and adds or removes the handler.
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

-- The host registers the members of a class in two steps. First, listMembers gets a text with the kind, the number of results and the name
-- of each member. Then addMembers gets their functions in the same order, some at a time. An event is listed twice: its first function adds
-- a handler, its second removes one.
local currentClass, nextMember
local addHandler    -- the first function of an event, until the second one comes
local function listMembers(id, list)
    currentClass = classes[id]
    nextMember = gmatch(list, '(%a+)(%d*) ([^,]+)')
end
local function addMembers(...)
    for i = 1, select('#', ...) do
        local call = select(i, ...)
        local kind, resultCount, name = nextMember()
        local isStaticEvent = kind == 'staticEvents'
        if not isStaticEvent and kind ~= 'events' then
            local member = resultCount ~= '' and wrap[tonumber(resultCount)](call) or call
            rawset(currentClass[kind], name, member)
        elseif not addHandler then
            addHandler = call
        else
            addEvent(currentClass, isStaticEvent, name, addHandler, call)
            addHandler = nil
        end
    end
end

-- Makes the table of an enum from a text such as "Off=0,On=1".
local function addEnum(path, constants)
    local enum = tableAt(path)
    for name, value in gmatch(constants, '([^=,]+)=([^,]+)') do rawset(enum, name, tonumber(value)) end
end

-- Makes a delegate type available to scripts. Calling it, or its function New, returns the given function unchanged.
local function addDelegate(path)
    local delegate = tableAt(path)
    local function same(call) return call end
    rawset(delegate, 'New', same)
    setmetatable(delegate, { __call = function(_, call) return call end })
end

-- PERF: These functions run thousands of times at the start and never again, so compiling them would only cost time. The functions that
-- they make are compiled as usual.
for _, call in ipairs { wrap[0], wrap[1], wrap[2], tableAt, addClass, addEvent, listMembers, addMembers, addEnum, addDelegate } do
    jit.off(call)
end

-- Returns true for nil and for a host object that has been destroyed. `== nil` is false for such an object, because scripts still have a
-- value for it.
function IsNil(value)
    return value == nil or type(value) == 'userdata' and not isAlive(value)
end

-- References that the host holds ------------------------------------------------------------------

-- Stores a value in the registry and returns its index. registry[0] is the first free index, and the registry contains at each free index
-- the next one. The native modules store values in the same registry with Lua's own function luaL_ref, so this list of free indices has to
-- be the one that luaL_ref uses.
local function keep(value)
    local id = registry[0] or 0
    if id ~= 0 then
        registry[0] = registry[id]
    else
        id = #registry + 1
    end
    registry[id] = value
    return id
end

-- The registry index of each script function that the host uses as an event handler. A function keeps its index however often it is passed
-- to the host, so that the delegates made from it are equal.
local handlers = setmetatable({}, { __mode = 'k' })

-- Removes a value from the registry and makes its index the first free one.
local function release(id)
    local value = registry[id]
    if handlers[value] == id then handlers[value] = nil end
    registry[id] = registry[0] or 0
    registry[0] = id
end

-- Stores an event handler in the registry and returns its index. With alwaysNew, the handler gets a new index even if it has one already.
local function keepHandler(call, alwaysNew)
    local id = handlers[call]
    if not id or alwaysNew then
        id = keep(call)
        handlers[call] = id
    end
    return id
end

-- PERF: A version of these functions that is compiled for all keys together would be slow (see addClass). So they take `...`, which keeps
-- LuaJIT from compiling them on their own.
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

-- Makes a 64-bit integer from its two halves.
local function joinInteger(high, low, isSigned)
    local integer = isSigned and int64 or uint64
    return integer(high) * 0x100000000 + low
end

-- Returns the two halves of a 64-bit integer, and whether it is signed. Returns nothing for other values.
local function splitInteger(value)
    local isSigned = ffi.istype(int64, value)
    if not isSigned and not ffi.istype(uint64, value) then return end
    local bits = ffi.cast(uint64, value)
    return tonumber(bits / 0x100000000), tonumber(bits % 0x100000000), isSigned
end

-- Scripts -----------------------------------------------------------------------------------------

-- Compiles a script. The mode 't' allows source text only, because bytecode could reach any memory.
local function compile(text, name)
    local chunk, problem = load(text, name, 't')
    if not chunk then return error(problem, 0) end
    return chunk
end

-- Returns the text of a script and its name for error messages, or nothing if there is no such script.
local read = wrap[2](readScript)
-- Loads a script by its name and runs it.
local function run(name)
    local text, chunkName = read(name)
    if not text then return error("no script '" .. name .. "'", 0) end
    return compile(text, chunkName)()
end

-- Replace the functions that load scripts: they accept no bytecode, and `require` reads scripts through the host.
function _G.load(text, name, _, environment) return load(text, name, 't', environment) end
loadstring = _G.load
package.loaders = {
    package.loaders[1],
    function(name)
        local text, chunkName = read((gsub(name, '%.', '/')))
        return text and compile(text, chunkName) or "\n\tno script '" .. name .. "'"
    end,
}

-- Run a loop that LuaJIT compiles if it finds memory for machine code. If nothing was compiled, turn the compiler off: otherwise every call
-- into the host would search for this memory again.
do
    local x = 0
    for i = 1, 300 do x = x + i end
    if not require 'jit.util'.traceinfo(1) then jit.off() end
end

-- Does a small step of a garbage collection, and returns true when the collection is complete. Afterwards Lua would soon go on by itself,
-- in the middle of a script. The restart with -1 delays this until the used memory has doubled.
local collect = collectgarbage
local function collectStep()
    local isDone = collect('step', 0)
    collect('restart', -1)
    return isDone
end

-- Remove access to raw memory, native libraries, files and other programs, and everything that leads to them.
for _, name in ipairs { 'ffi', 'jit.util', 'jit.opt', 'jit.profile', 'string.buffer' } do
    package.loaded[name] = nil
    package.preload[name] = nil
end
package.loadlib = nil
package.searchpath = nil
package.cpath = ''
_G.loadfile = nil
_G.dofile = nil
_G.newproxy = nil
string.dump = nil
jit.attach = nil
jit.util = nil
jit.opt = nil
-- Script libraries take a reference to the io table when they load, so the table stays, but empty.
for name in pairs(io) do io[name] = nil end
os = { clock = os.clock, date = os.date, difftime = os.difftime, time = os.time }
-- Remove debug.sethook and others: a hook would see the engine's own functions while they run, and could keep them.
debug = { traceback = debug.traceback, getinfo = debug.getinfo }
package.loaded.os = os
package.loaded.debug = debug

-- The last value, ffi, is stored to keep it alive as long as the state. If it were collected earlier, lua_close would crash.
for slot, value in ipairs {
    explain, ffi.string, false, objects, newObject, classIds, classTables, addClass, listMembers, addMembers, addEnum, addDelegate,
    keep, release, keepHandler, joinInteger, splitInteger, compile, run, newTable, rawset,
    getField, setField,
    getmetatable, collect, collectStep, 'x', 'y', 'z', 'w', 'r', 'g', 'b', 'a', ffi,
} do
    registry[slot] = value
end
