-- Opens the native modules: lpeg at once, the cores of socket and mime when a script requires them. These modules tell the types of their
-- objects apart by the metatables. Scripts must not change these metatables, because an object that passes for one of another type would
-- give access to any memory.
local registry, openLpeg, openSocket, openMime = ...
local getmetatable, ipairs, pairs, setmetatable, type = getmetatable, ipairs, pairs, setmetatable, type

openLpeg()
local patterns, operators = registry['lpeg-pattern'], {}
for name, operator in pairs(patterns) do operators[name] = operator end
operators.__gc = nil
patterns.__metatable = operators    -- grammar libraries read the operators by getmetatable

package.preload['mime.core'] = openMime

package.preload['socket.core'] = function(name)
    local core = openSocket(name)
    local select, asking = core.select, {}
    for _, class in ipairs { 'tcp{master}', 'tcp{client}', 'tcp{server}', 'udp{connected}', 'udp{unconnected}' } do
        local meta = registry[class]
        local methods, getfd, dirty = meta.__index, meta.__index.getfd, meta.__index.dirty
        asking[class] = { __index = {
            getfd = function(entry) return getfd(entry.socket) end,
            dirty = function(entry) return dirty(entry.socket) end,
        } }
        -- Remove these functions. With them, a script could take over any connection of the process.
        methods.getfd, methods.setfd, methods.dirty, meta.__metatable = nil, nil, nil, class
    end

    -- The original select asks every object in its lists for the file descriptor. Sockets no longer have the function for it, so each is
    -- replaced by an entry that answers in its place.
    local function entries(sockets)
        local list = {}
        for _, socket in ipairs(sockets or list) do
            local answers = type(socket) == 'userdata' and asking[getmetatable(socket)]
            if answers then list[#list + 1] = setmetatable({ socket = socket }, answers) end
        end
        return list
    end
    local function ready(list)
        local sockets = {}
        for i, entry in ipairs(list) do
            sockets[i], sockets[entry.socket] = entry.socket, i
        end
        return sockets
    end
    function core.select(readers, writers, patience)
        local readable, writable, problem = select(entries(readers), entries(writers), patience)
        return ready(readable), ready(writable), problem
    end
    return core
end
