-- Creates a class for a panel or a part of a panel. The client calls its New for each object that the script controls.
local function new(class) return setmetatable({}, class) end

return function(base)
    local class = setmetatable({ New = new }, base)
    class.__index = class
    return class
end
